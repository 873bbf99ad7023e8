/*
 * Decides when players hear of the sister game and keeps the model that its dialog reads. The
 * promo at the end of the map comes from the configuration, while the server's section fills the
 * separate values for phones. Two events can open the dialog: the map's update after a level, and
 * an event map that has been shown. Both ask whether the promo was already seen in this run and
 * whether there is a connection.
 */
#include "features/promo/sister/XPromoDialogController.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "core/config/AppConfig.h"
#include "core/net/InternetChecker.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/dialogs/ScreenManager.h"
#include "game/GameController.h"
#include "map/MapController.h"
#include "player/DialogRequests.h"
#include "player/PlayerController.h"
#include "server/ServerConnection.h"

#include <nlohmann/json.hpp>

static constexpr Event<Json> CROSS_PROMO_CHANGE{"cross_promo_change"};

// "new_level" is a list, or an object with the keys "0" and "enabled".
void XPromoDialogModel::update(const Json& section) {
    const Json& promos = ObjectUtil::valueOf(section, "new_level");
    if (promos.is_null())
        return;
    // An empty list goes the same way as an object: the key "0" is looked up, and a null result is
    // logged below.
    const Json& first = promos.is_array() && !promos.empty() ? promos[0] : ObjectUtil::valueOf(promos, "0");
    if (first.is_null()) {
        // The addresses and the picture keep their earlier values here, but "enabled" is still
        // read.
        Log::log(LOG, this, "XPromoDialogModel.service_changeHandler data.new_level", promos);
    } else {
        mobileAndroidUrl = ObjectUtil::text(first, "url_mob_android");
        mobileIosUrl = ObjectUtil::text(first, "url_mob_ios");
        mobileImageUrl = ObjectUtil::text(first, "img_mob");
    }
    const Json& enabled = ObjectUtil::valueOf(promos, "enabled");
    // On a first run the server's word does not count. Otherwise only the value 1 turns the promo
    // on, and a section without the key leaves it as it was.
    if (AppConfig::isFirstRun())
        isMobilePromoEnabled = true;
    else if (!enabled.is_null())
        isMobilePromoEnabled = ObjectUtil::toInteger(enabled) == 1;
}

XPromoDialogController::XPromoDialogController(SystemManager& systemManager)
    : _systemManager(systemManager),
      _map(systemManager.getController<MapController>()->modelLocations()) {
    const auto configured = [](std::string_view key) { return AppConfig::text({"promoDialogLink", key}); };
    // The order is that of the fields of Promo: the address, the key of the words, the picture.
    _model.firstPromo = {configured("zaffrinLinkAndroid"), configured("zaffrinName"),
                         configured("zaffrinImage")};

    auto& server = *systemManager.getController<ServerConnection>();
    server.registerServiceEvent("cross_promo", CROSS_PROMO_CHANGE);
    _listeners.push_back(
        server.on(CROSS_PROMO_CHANGE, [this](const Json& section) { _model.update(section); }));

    constexpr int AFTER_THE_VICTORY = -1; // the priority that lets a won level open its dialogs first
    auto& game = *systemManager.getController<GameController>();
    _listeners.push_back(game.on(
        GameController::UPDATE_MAP,
        [this, &game] { checkForPromoDialogs(game.lastLevelPlayed(), _map.finalLevel()); },
        AFTER_THE_VICTORY));
    _listeners.push_back(systemManager.screenManager()->on(
        DialogConstants::SHOW_COMPLETE, [this](Dialog* screen) { screenShown(*screen); }, AFTER_THE_VICTORY));
}

void XPromoDialogController::screenShown(const Dialog& screen) {
    constexpr bool HAS_START_SCREEN_STRIP = false;
    const TypeKey type = screen.request().type();
    if (type == TypeKey::of<Start>() && HAS_START_SCREEN_STRIP)
        showStripAfter(START_SCREEN_STRIP_DELAY);
    // This reaches players who finished the map earlier and so have no last level left to win.
    if (type == TypeKey::of<EventLocation>() && !screen.hasComeIn() && isMapDone() &&
        isLocationPromoAvailable())
        _systemManager.dialogManager()->show(LocationPromo{});
}

void XPromoDialogController::showStripAfter(double seconds) {
    if (!AppConfig::flag({"useFakeADVBanner", "used"}))
        return;
    // The wait can outlast the screen that asked for it, so whether a victory is showing is
    // checked when the time is up and not before.
    _systemManager.clock().call(seconds, _alive.guard([&dialogs = *_systemManager.dialogManager()] {
        if (!dialogs.checkShowing<Victory>())
            dialogs.show(SisterGameStrip{});
    }));
}

bool XPromoDialogController::isMapDone() const {
    const int level = _systemManager.getController<PlayerController>()->mePlayerModel().level();
    // With 300 levels, a player at 300 still has that one to win, and 301 means that the map is
    // done.
    return _map.finalLevel() > 0 && level > _map.finalLevel(); // Until the map is read it has no last level.
}

void XPromoDialogController::checkForPromoDialogs(int level, int finalLevel) {
    // Here the level is the one just played, so it is compared for equality: 300 of 300 shows the
    // dialog, and replaying 120 does not.
    if (level == finalLevel && isLocationPromoAvailable() && !AppConfig::isLevelDesignerMode())
        _systemManager.dialogManager()->show(LocationPromo{});
}

bool XPromoDialogController::isLocationPromoAvailable() const {
    return !_model.isLocationPromoSeen && InternetChecker::isInternetAvailable();
}

bool XPromoDialogController::isMobilePromoAvailable() const {
    constexpr int MOBILE_PROMO_MAX_LEVEL = 135;
    const MePlayerModel& player = _systemManager.getController<PlayerController>()->mePlayerModel();
    // Level 135 still belongs to the audience and 136 does not. A payment also rules a player out,
    // but a first run passes whatever the level or the payments.
    const bool isAudience =
        AppConfig::isFirstRun() || (!player.hasRealCashPayment() && player.level() <= MOBILE_PROMO_MAX_LEVEL);
    return InternetChecker::isInternetAvailable() && isAudience && _model.isMobilePromoEnabled;
}

void XPromoDialogController::setCrossPromo() {
    const std::string& id = _systemManager.getController<PlayerController>()->mePlayerModel().socialID();
    _systemManager.getController<ServerConnection>()->apiRequest("main/setCrossPromo", {{"social_id", id}});
    // The promo is switched off here without waiting for the server's answer. A later section from
    // the server can switch it on again through update().
    _model.isMobilePromoEnabled = false;
}
