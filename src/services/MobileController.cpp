/*
 * Joins Mobile to the rest of the game: what a login, the server or the save brings is handed on
 * as sections through ServerConnection, and the player and friends go to PlayerController.
 * authorized() is the centre: it changes the player, spreads their data, and only then announces
 * the login and fetches friends. Friends come in steps, from the ids of those who play to a
 * renewed authorisation with them and then to the friends themselves. A save that was refused is
 * told to the player once texts are there.
 */
#include "services/MobileController.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "core/net/InternetChecker.h"
#include "core/utils/FileUtil.h"
#include "core/utils/ObjectUtil.h"
#include "framework/texts/LanguageManager.h"
#include "platform/display/Stage.h"
#include "platform/machine/Machine.h"
#include "player/PlayerController.h"
#include "server/ServerConnection.h"
#include "services/MobileDeviceModel.h"
#include "services/SettingsDump.h"

#include <nlohmann/json.hpp>

// Both controllers are dereferenced here, so they must be registered already; _server must also be
// declared before _mobile, which is built from its GameServerManager.
MobileController::MobileController(SystemManager& systemManager)
    : _systemManager(systemManager),
      _server(*systemManager.getController<ServerConnection>()),
      _players(*systemManager.getController<PlayerController>()),
      _mobile(systemManager, _server.gameServerManager()) {
    auto listen = [this](EventDispatcher& sender, auto event, auto listener) {
        _listeners.push_back(sender.on(event, std::move(listener)));
    };
    GameServerManager& gameServer = _mobile.gameServerManager();
    listen(_mobile, Mobile::MOBILE_AUTHORIZED, [this](const Json& data) { authorized(data); });
    for (const auto event : {GameServerManager::SAVE_UPDATED, GameServerManager::SESSION_OPENED})
        listen(gameServer, event, [this](const Json& sections) { _server.dispatchSections(sections); });

    listen(_players, PlayerController::FRIENDS_WANTED,
           [this](const std::function<void()>& done) { reloadFriends(done); });
    // Makes up for friends that could not be fetched without a connection; before the first login
    // there is nobody to fetch them for.
    listen(_mobile, Mobile::INTERNET_AVAILABLE_CHANGE, [this] {
        if (_isReady && InternetChecker::isInternetAvailable() && !_players.wasCreatedFriendsPlayerModelVec())
            reloadFriends([] {});
    });

    listen(gameServer.offlineGameModel(), OfflineGameModel::SAVE_REFUSED, [this] { tellOfRefusedSave(); });
    // FileUtil keeps this call beyond the controller's own listeners, hence the guard.
    FileUtil::setFullDiskTeller(
        _alive.guard([this] { _mobile.gameServerManager().offlineGameModel().tellFull(); }));
    // The refusal may come before its translation, so each change of texts tries again.
    if (LanguageManager* texts = systemManager.languageManager())
        listen(*texts, LanguageManager::LANGUAGE_UPDATE, [this] { tellOfRefusedSave(); });
    if (Stage* stage = systemManager.stage()) {
        listen(*stage, Stage::ACTIVATED,
               [] { Log::log(LOG, TypeKey::of<MobileController>(), "the game is in sight again"); });
        // The phone may end a game that is out of sight without another word.
        listen(*stage, Stage::DEACTIVATED, [] {
            Log::log(LOG, TypeKey::of<MobileController>(), "the game is out of sight");
            Machine::current().store.flush();
            Machine::current().storage.finishWork();
        });
    }
}

void MobileController::initialize() {
    // Written before anything starts, so that the log shows the settings and saves as the last run
    // left them.
    Log::log(LOG, this, getSODump(_mobile.gameServerManager().offlineGameModel()));
    _mobile.initialize();
    Log::log(LOG, this, "Version = " + MobileDeviceModel::getVersion(false) + ", build =",
             _mobile.mobileConfigVO().buildNumber);
}

void MobileController::authorized(const Json& data) {
    const SocialManager& social = _mobile.socialManager();
    Log::log(LOG, this, "authorised:", social.socialNetwork());
    Json me = social.me();
    // The id the game server knows replaces whatever the network has given under "id".
    me["id"] = _mobile.gameServerManager().socialID();
    // The player changes first, so that the sections that follow reach the new one and not the
    // last. Coins come after the sections, since they are added to what the save holds.
    _players.changePlayer(me, social.login().friendIDs);
    // An empty answer brings no sections, so the whole save stands in for it. The event below
    // still carries the empty one.
    _server.dispatchSections(data.empty() ? getUserModelObject() : data);
    giveFirstLoginCoins();
    _players.dispatch(PlayerController::AUTH_COMPLETE);

    // Set before the event, so that its listeners find isReady() true and can call startOffline().
    _isReady = true;
    dispatch(Mobile::MOBILE_AUTHORIZED, data);

    // The attempts are counted for one player; the next starts with all of them.
    _friendAttempts.forget();
    // Known ids spare the network's question and the second authorisation.
    social.knowsAppFriends() ? loadFriends([] {}) : reloadFriends([] {});
}

void MobileController::giveFirstLoginCoins() {
    constexpr const char* GIVEN = "first_login_coins";
    GameServerManager& server = _mobile.gameServerManager();
    // A guest has no access token and gets nothing. The same key is asked for and handed over with
    // the coins, so a save that has it is passed by at later logins.
    if (!_mobile.socialManager().login().accessToken.empty() && !server.hasGot(GIVEN))
        server.give(GIVEN, [](SaveEditor& save) { save.addCoins(FIRST_LOGIN_COINS); });
}

// ---- Friends

void MobileController::loadFriends(std::function<void()> done) {
    const SocialManager& social = _mobile.socialManager();
    if (social.isNoSocialNetwork() || social.isSocOffline())
        return done();
    // Null means that the network gave no answer, while an empty list is a valid one: a player
    // without friends. `done` is called in both cases, so that whoever waits can go on.
    social.service()->loadFriends([this, &social, done = std::move(done)](const Json& friends) {
        if (friends.is_null())
            friendsMissing();
        else
            _players.updateMeFromMobile({{"app_friend_ids", social.login().friendIDs}, {"friends", friends}});
        done();
    });
}

void MobileController::reloadFriends(std::function<void()> done) {
    if (!_mobile.isInSocialNetwork() || _mobile.socialManager().isSocOffline())
        return done();
    // The server must hear the ids before the friends are loaded, so `done` travels through both
    // steps. If the ids are missing it is called at once, and the new attempt runs without it.
    _mobile.socialManager().reloadAppFriendIDs([this, done = std::move(done)] {
        if (!_mobile.socialManager().knowsAppFriends()) {
            friendsMissing();
            return done();
        }
        _mobile.gameServerManager().authorizeAgain(_mobile.socialManager().login().friendIDs,
                                                   [this, done] { loadFriends(done); });
    });
}

void MobileController::friendsMissing() {
    Log::warn(LOG, this, "the network has not told the player's friends");
    _friendAttempts.again([this] {
        // Asked when the attempt is due, because friends may have come by another way meanwhile.
        if (!_players.wasCreatedFriendsPlayerModelVec())
            reloadFriends([] {});
    });
}

// ---- The save

// As soon as there are words for it.
void MobileController::tellOfRefusedSave() {
    OfflineGameModel& saves = _mobile.gameServerManager().offlineGameModel();
    LanguageManager* texts = _systemManager.languageManager();
    // Returning here leaves the refusal in place for the next change of language.
    if (!saves.refused() || !texts || !texts->hasTranslation(saves.refused()->textKey))
        return;
    Machine::current().phone.alert(
        {.title = texts->get("error_text"), .text = texts->get(saves.refused()->textKey)});
    saves.playerWasTold();
}

void MobileController::startOffline() {
    // Before the first login there is no player to whom the save could be told.
    if (_isReady)
        _server.dispatchSections(getUserModelObject());
}

Json MobileController::getUserModelObject() {
    return _mobile.gameServerManager().getGameSaveData();
}
