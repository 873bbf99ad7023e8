/*
 * Listens to dialogs, screens and the game, and turns what happens there into advert moments for
 * the banner and the offers. Lives that were offered are reported as soon as their dialog has
 * gone, whereas a defeat or a left level is only noted in _atNextScreen and reported when the next
 * screen has come in. A won level takes a path of its own, to the advert of the web page. The
 * lobby and the map updates also have the completed offers checked.
 */
#include "features/promo/PopupCrossPromoController.h"

#include "core/SystemManager.h"
#include "core/config/Preferences.h"
#include "features/promo/InGameBanner.h"
#include "features/promo/offers/Offers.h"
#include "features/promo/offers/OffersHelper.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/dialogs/ScreenManager.h"
#include "game/GameController.h"
#include "player/DialogRequests.h"
#include "player/PlayerController.h"

PopupCrossPromoController::PopupCrossPromoController(SystemManager& systemManager)
    : _systemManager(systemManager),
      _playtem(systemManager) {
    using namespace DialogConstants;
    constexpr int AFTER_THE_VICTORY = -1; // the priority that lets a won level open its dialogs first
    DialogManager& dialogs = *systemManager.dialogManager();
    auto& game = *systemManager.getController<GameController>();
    auto& helper = *systemManager.getController<OffersHelper>();
    _listeners.push_back(dialogs.on(SHOW_COMPLETE, [this](Dialog* dialog) { dialogShown(*dialog); }));
    _listeners.push_back(dialogs.on(HIDE_COMPLETE, [this](Dialog* dialog) { dialogGone(*dialog); }));
    _listeners.push_back(systemManager.screenManager()->on(
        SHOW_COMPLETE, [this](Dialog* screen) { screenShown(*screen); }, AFTER_THE_VICTORY));
    _listeners.push_back(
        game.on(GameController::UPDATE_MAP, [&helper] { helper.checkDoneOffer(); }, AFTER_THE_VICTORY));
    _listeners.push_back(game.on(GameController::EXIT_GAME, [this, &dialogs] {
        // Only one moment is kept, so leaving a level replaces a defeat that was noted before.
        if (dialogs.checkShowing<LeaveLevel>())
            _atNextScreen = AdvertMoment::LEVEL_LEFT;
    }));
}

void PopupCrossPromoController::dialogShown(const Dialog& dialog) {
    // The flag is exchanged last, so that only a defeat without isBoss sets it. If the dialog
    // reports SHOW_COMPLETE again before it has gone, the flag is already true and the defeat is
    // not counted twice.
    const ShowRequest& request = dialog.request();
    if (request.type() != TypeKey::of<Defeat>() || request.arguments<Defeat>().isBoss ||
        std::exchange(_isDefeatCounted, true))
        return;
    _systemManager.getModel<InGameBanner>()->incrementDefeatCounter();
    _systemManager.getModel<Offers>()->incrementDefeatCounter();
    _atNextScreen = AdvertMoment::DEFEATED;
}

void PopupCrossPromoController::dialogGone(const Dialog& dialog) {
    const TypeKey type = dialog.request().type();
    if (type == TypeKey::of<Defeat>())
        _isDefeatCounted = false;
    else if (type == TypeKey::of<BuyLife>())
        registerEvent(AdvertMoment::LIVES_OFFERED);
    else if (type == TypeKey::of<Victory>())
        victoryClosed();
}

void PopupCrossPromoController::screenShown(const Dialog& screen) {
    if (screen.hasComeIn()) // it was only turned
        return;
    // The moment is cleared as it is read, so one defeat is reported at one screen only.
    if (const auto moment = std::exchange(_atNextScreen, std::nullopt))
        registerEvent(*moment);
    if (screen.request().type() == TypeKey::of<Lobby>())
        _systemManager.getController<OffersHelper>()->checkDoneOffer();
}

void PopupCrossPromoController::registerEvent(AdvertMoment moment) {
    _systemManager.getModel<InGameBanner>()->registerEvent(moment);
    _systemManager.getModel<Offers>()->registerEvent(moment);
}

// A player who has never paid gets the page's advert at level 26, and from there after every third victory.
void PopupCrossPromoController::victoryClosed() {
    constexpr const char* VICTORIES = "showPlaytem";
    constexpr int FIRST_LEVEL = 26, NONE = -1, DUE = 2;
    const MePlayerModel& player = _systemManager.getController<PlayerController>()->mePlayerModel();
    const bool isAudience = player.level() >= FIRST_LEVEL && !player.hasRealCashPayment();
    // At level 26 itself the stored count is neither read nor changed.
    if (isAudience && player.level() == FIRST_LEVEL)
        return showPlaytem();
    // The count starts from -1: three victories make 0, 1 and 2, and the third is due and puts it
    // back to -1. It also grows while the player is outside the audience, so it may be far above 2
    // when level 27 comes; the >= then makes the first victory there due.
    const int victories = Preferences::getSetting(VICTORIES, NONE) + 1;
    const bool isDue = isAudience && victories >= DUE;
    Preferences::setSetting(VICTORIES, isDue ? NONE : victories);
    if (isDue)
        showPlaytem();
}
