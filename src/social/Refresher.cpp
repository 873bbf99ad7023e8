/*
 * Subscribes to the second timer, the stage and the dialogs, and lets each of them lead to a new
 * question to the game server or to MailModel. Letters are asked for only while the player is no
 * guest. The listeners capture this object, which keeps them in _listeners.
 */
#include "social/Refresher.h"

#include "core/SystemManager.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/dialogs/ScreenManager.h"
#include "platform/display/Stage.h"
#include "player/DialogRequests.h"
#include "player/PlayerController.h"
#include "server/GameServerManager.h"
#include "server/ServerConnection.h"
#include "social/MailModel.h"

// They show how far friends have come, or who may be asked.
static bool livesByFriends(TypeKey dialog) {
    static const std::vector types{TypeKey::of<EnterLevel>(), TypeKey::of<EnterBossLevel>(),
                                   TypeKey::of<AskLives>(), TypeKey::of<AskResources>(),
                                   TypeKey::of<InviteFriends>()};
    return std::ranges::count(types, dialog) > 0;
}

Refresher::Refresher(SystemManager& systemManager)
    : _systemManager(systemManager),
      _mail(*systemManager.getModel<MailModel>()) {
    _listeners.push_back(systemManager.on(SystemManager::TIMER_EVERY_SECOND, [this] { tick(); }));
    if (Stage* stage = systemManager.stage())
        _listeners.push_back(stage->on(Stage::ACTIVATED, [this] { returned(); }));
    // Without dialogs, as without a stage above, only this trigger is left out; the timer is
    // listened to regardless.
    if (DialogManager* dialogs = systemManager.dialogManager())
        _listeners.push_back(dialogs->on(DialogConstants::SHOW_START, [this](const Dialog* dialog) {
            if (livesByFriends(dialog->request().type()))
                server().refresh(OLD);
        }));
}

GameServerManager& Refresher::server() const {
    return _systemManager.getController<ServerConnection>()->gameServerManager();
}

void Refresher::returned() {
    server().refresh(OLD);
    // The server's data is refreshed for a guest too, only the letters are left out.
    if (!server().isGuest())
        _mail.getMailList();
}

void Refresher::tick() {
    constexpr int64_t MINUTE = 60;
    if (server().isGuest())
        return;
    // This holds on every tick until the letter is gone, so the question goes through
    // _endedLetters instead of straight to the server each second.
    if (_mail.hasEndedLetter())
        _endedLetters.make([this] { _mail.getMailList(); });
    // A waiting player gets 60 seconds here instead of the 300 of OLD.
    if (isLifeAwaited())
        _mail.refresh(MINUTE);
}

// Friends may send one, which only the letters tell.
bool Refresher::isLifeAwaited() const {
    const MePlayerModel& me = _systemManager.getController<PlayerController>()->mePlayerModel();
    const ScreenManager* screens = _systemManager.screenManager();
    const DialogManager* dialogs = _systemManager.dialogManager();
    return !me.hasLife() && !me.isInfiniteLife() && screens && dialogs &&
           (screens->shows<Lobby, EventLocation>() || dialogs->checkShowing<BuyLife>());
}
