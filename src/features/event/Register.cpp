// Timed events with maps and rewards of their own.
#include "core/SystemManager.h"
#include "features/event/EventDialogs.h"
#include "features/event/EventLocationController.h"
#include "features/event/EventLocationModel.h"
#include "features/event/EventLocationScreen.h"
#include "features/event/EventReminder.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/dialogs/ScreenManager.h"
#include "game/GameModel.h"
#include "player/DialogRequests.h"
#include "player/Offerings.h"
#include "server/ServerConnection.h"

// The order matters: the server connection, the managers and the offerings must be there already,
// and the model comes before the controller and the reminder that work with it.
void registerEvent(SystemManager& systemManager) {
    const auto event = std::make_shared<EventLocationModel>(*systemManager.getController<ServerConnection>());
    systemManager.registerModel(event);
    // The same object again, under its interface, so that code which knows only
    // IEventLocationModel shares its state.
    systemManager.registerModel<IEventLocationModel>(event);
    systemManager.registerController(std::make_shared<EventLocationController>(systemManager));
    // Nothing else here holds the reminder, so it is handed over like a controller.
    systemManager.registerController(std::make_shared<EventReminder>(systemManager));

    systemManager.screenManager()->bind<EventLocationScreen>();
    DialogManager& dialogs = *systemManager.dialogManager();
    dialogs.bind<EventDialog>();
    dialogs.bind<InfoDialog>();
    dialogs.bind<AwardDialog>();

    Offerings& offerings = *systemManager.getModel<Offerings>();
    // The controller is looked up now and must be registered by this point. Whether the invitation
    // may be shown is asked only when the condition is called.
    offerings.offer(Occasion::IDLE_ON_MAP, EventInvitation{},
                    [event = systemManager.getController<EventLocationController>()] {
                        return event->canShowEventDialog();
                    });
}
