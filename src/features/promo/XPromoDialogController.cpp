/*
 * Decides when the player may hear of a sister game. A map update from the game leads to the
 * dialog if the last level was the one played, provided there is a link, a connection and the
 * promo wasn't seen. Separately, the server's "cross_promo" section switches the offer of the
 * phone game on or off, and setCrossPromo() switches it off once it was seen.
 */
#include "features/promo/XPromoDialogController.h"

#include "core/AppConfig.h"
#include "core/InternetChecker.h"
#include "core/Log.h"
#include "core/SystemManager.h"
#include "framework/dialogs/DialogManager.h"
#include "game/GameController.h"
#include "map/MapController.h"
#include "platform/machine/Machine.h"
#include "player/DialogRequests.h"
#include "player/PlayerController.h"
#include "server/ServerConnection.h"

#include <nlohmann/json.hpp>

static constexpr Event<Json> CROSS_PROMO_CHANGE{"cross_promo_change"};

static std::string configured(std::string_view key) {
    return AppConfig::text({"promoDialogLink", key});
}

// Link, words and picture are read once, here, and an empty link turns the promo at the end of the
// map off.
XPromoDialogController::XPromoDialogController(SystemManager& systemManager)
    : _systemManager(systemManager),
      _map(systemManager.getController<MapController>()->modelLocations()),
      _firstPromo{configured("zaffrinLinkAndroid"), configured("zaffrinName"), configured("zaffrinImage")} {
    auto& server = *systemManager.getController<ServerConnection>();
    server.registerServiceEvent("cross_promo", CROSS_PROMO_CHANGE);
    _listeners.push_back(server.on(CROSS_PROMO_CHANGE, [this](const Json& section) { serverTold(section); }));

    auto& game = *systemManager.getController<GameController>();
    _listeners.push_back(game.on(GameController::UPDATE_MAP, [this, &game] {
        checkForPromoDialogs(game.lastLevelPlayed(), _map.finalLevel());
    }));
}

// The level must be past the last one: with a final level of 200, 201 means done and 200 doesn't.
// While the map has no final level yet, the answer is no.
bool XPromoDialogController::isMapDone() const {
    const bool isPartMissing =
        ObjectUtil::isTrue(Machine::current().store.group("loadingInfo").get("useBaseContent"));
    const int level = _systemManager.getController<PlayerController>()->mePlayerModel().level();
    return !isPartMissing && _map.finalLevel() > 0 && level > _map.finalLevel();
}

void XPromoDialogController::checkForPromoDialogs(int level, int finalLevel) {
    if (level == finalLevel && isLocationPromoAvailable())
        _systemManager.dialogManager()->show(LocationPromo{});
}

// This class only reads isLocationPromoSeen, so the flag stays false until other code sets it.
bool XPromoDialogController::isLocationPromoAvailable() const {
    return !_firstPromo.url.empty() && !isLocationPromoSeen && InternetChecker::isInternetAvailable();
}

// On the first run neither payments nor the level count. Later a player who has paid real money
// isn't asked, and level 135 still passes while 136 doesn't. The server's switch is needed in both
// cases.
bool XPromoDialogController::isMobilePromoAvailable() const {
    constexpr int LAST_LEVEL = 135;
    const MePlayerModel& player = _systemManager.getController<PlayerController>()->mePlayerModel();
    const bool isAsked =
        AppConfig::isFirstRun() || (!player.hasRealCashPayment() && player.level() <= LAST_LEVEL);
    return InternetChecker::isInternetAvailable() && isAsked && _isMobilePromoEnabled;
}

void XPromoDialogController::setCrossPromo() {
    const std::string& id = _systemManager.getController<PlayerController>()->mePlayerModel().socialID();
    _systemManager.getController<ServerConnection>()->apiRequest("main/setCrossPromo", {{"social_id", id}});
    // Off at once, without waiting for the answer; a later "cross_promo" section can switch it on
    // again.
    _isMobilePromoEnabled = false;
}

// {"new_level": {"0": {...}, "enabled": 1}}
void XPromoDialogController::serverTold(const Json& section) {
    const Json& promo = ObjectUtil::getValueByKeys(section, {"new_level"});
    if (promo.is_null())
        return;
    const Json& enabled = ObjectUtil::getValueByKeys(promo, {"enabled"});
    // On the first run the presence of "new_level" is enough, whatever "enabled" says. Later 1
    // switches on, another number off, and a section without "enabled" leaves the switch as it
    // was.
    if (AppConfig::isFirstRun())
        _isMobilePromoEnabled = true;
    else if (!enabled.is_null())
        _isMobilePromoEnabled = ObjectUtil::toInteger(enabled) == 1;
}
