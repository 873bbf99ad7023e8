/*
 * Listens to the screens that start to show and, when the lobby is shown by one that had not come
 * in yet, may open the event's invitation. It counts lost levels and leaves to the controller
 * whether an invitation is possible.
 */
#include "features/event/EventReminder.h"

#include "core/SystemManager.h"
#include "features/event/EventLocationController.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/dialogs/ScreenManager.h"
#include "game/GameController.h"
#include "game/LevelsModel.h"
#include "player/DialogRequests.h"

EventReminder::EventReminder(SystemManager& systemManager) : _systemManager(systemManager) {
    _screenListener = systemManager.screenManager()->on(DialogConstants::SHOW_START, [this](Dialog* screen) {
        if (!screen->hasComeIn() && _systemManager.screenManager()->shows<Lobby>())
            lobbyShown();
    });
}

void EventReminder::lobbyShown() {
    const int fails = _systemManager.getController<GameController>()->loseCount();
    const bool hasJustWon = _systemManager.getModel<LevelsModel>()->unlockLevel != 0;
    // With 3 as the step, losses 3, 6 and 9 pass. Zero would pass the remainder as well, so it is
    // ruled out first.
    if (fails > 0 && fails % SHOW_AGAIN_AFTER_FAILS_COUNT == 0 && !hasJustWon &&
        _systemManager.getController<EventLocationController>()->canShowEventDialog())
        _systemManager.dialogManager()->show(EventInvitation{});
}
