/*
 * Draws the player's lives with a countdown, and asks the server for the profile when a countdown
 * ends. The panel redraws itself from the player's model at each update or tick and keeps no
 * numbers of its own. The controller needs no view: it listens to the same two ticks and acts only
 * when they reach zero.
 */
#include "hud/panels/LifePanel.h"

#include "core/utils/DateUtil.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/dialogs/ScreenManager.h"
#include "framework/widgets/ZButton.h"
#include "platform/text/Text.h"
#include "player/DialogRequests.h"
#include "player/PlayerController.h"
#include "server/Timestamp.h"

std::string LifePanel::convertToHHMMSS(int seconds) {
    constexpr int HOUR = 3600;
    const int hours = seconds / HOUR;
    const std::string rest =
        DateUtil::convertSecondsToTimeString(seconds, {.minutes = true, .seconds = true});
    // 3900 seconds are one hour, padded to "01:", and the rest "05:00", which makes "01:05:00".
    // Below an hour the rest stands alone.
    return hours == 0 ? rest : (hours < 10 ? "0" : "") + std::to_string(hours) + ":" + rest;
}

void LifePanel::assignView() {
    _buttonAdd = &attach<ZButton>("BtnAdd").click([] {
        if (screenManager()->shows<Lobby, EventLocation>())
            dialogManager()->show(BuyLife{});
    });
    auto& players = *getController<PlayerController>();
    keep(players.on(PlayerController::ME_UPDATED, [this] { update(); }));
    keep(players.mePlayerModel().on(MePlayerModel::TIME_LIFE_RECOVER, [this] { update(); }));
    keep(players.mePlayerModel().on(MePlayerModel::INFINITY_TIME_TICK, [this] { update(); }));
    update();
}

void LifePanel::update() {
    const MePlayerModel& player = getController<PlayerController>()->mePlayerModel();
    const bool isInfinite = player.isInfiniteLife();
    // With 3 of 5 lives the countdown and the button are there; with 5 of 5 both are off. Endless
    // lives show the countdown, but nothing can be added.
    const bool canAdd = !isInfinite && player.lifeCount() < player.maxLifeCount();
    text("tfLifes").setText(std::to_string(player.lifeCount()));
    text("tfLifes").setVisible(!isInfinite);
    part("InfinityLifes").setVisible(isInfinite);
    // Endless lives are stored as the moment when they end, so the present time is taken off; the
    // time to the next life is already a remainder.
    text("tfCount").setText(convertToHHMMSS(isInfinite ? int(player.infiniteLifeTimeSec() - Timestamp::time())
                                                       : player.timeLifeRecoverSec()));
    text("tfCount").setVisible(isInfinite || canAdd);
    part("BackElement").setVisible(isInfinite || canAdd);
    _buttonAdd->setEnabled(canAdd);
    part("BtnAdd").setTouchable(canAdd);
}

LifePanelController::LifePanelController(SystemManager& systemManager) {
    auto& players = *systemManager.getController<PlayerController>();
    // Both countdowns share this handler and its _attempts, so their requests are spaced together.
    // It keeps a reference to the player controller, which must outlive it.
    auto refresh = [this, &players](int secondsLeft) {
        if (secondsLeft == 0)
            _attempts.make([&players] { players.getUserProfile(); });
    };
    // The listeners are declared after _attempts and are therefore destroyed before it.
    _lifeListener = players.mePlayerModel().on(MePlayerModel::TIME_LIFE_RECOVER, refresh);
    _infinityListener = players.mePlayerModel().on(MePlayerModel::INFINITY_TIME_TICK, refresh);
}
