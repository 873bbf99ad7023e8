/*
 * Hands each section of the server's answers to the player's model or to those of the friends.
 * Friends come from two sides, their names from the social network and their progress from the
 * game server, in either order; both write into one model per social id, so nothing is lost by
 * coming first. The lists are views on these models and are built anew when either side reports.
 */
#include "player/PlayerController.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "core/types/NumberedError.h"
#include "core/utils/ObjectUtil.h"
#include "framework/dialogs/DialogManager.h"
#include "server/SaveSections.h"
#include "server/ServerConnection.h"

#include <nlohmann/json.hpp>

namespace {

// What the server tells of the player in any of its answers.
constexpr Event<Json> PROFILE{"profile_updated"}, TIME{"server_time"}, LIFE_RECOVER{"life_recover"},
    INFINITE_LIFE{"infinite_life"}, JAMMED_HELP{"jammed_help"}, FRIENDS{"friends_updated"};

int64_t toMoment(const Json& seconds) {
    return static_cast<int64_t>(JsonReader(seconds, "a moment").number());
}

}

PlayerController::PlayerController(SystemManager& systemManager)
    : _systemManager(systemManager),
      _server(*systemManager.getController<ServerConnection>()) {
    // Ties a section of the answers to an event and keeps the listener as long as the controller,
    // which the listeners point back to.
    auto listen = [this](const char* section, Event<Json> event, auto listener) {
        _server.registerServiceEvent(section, event);
        _listeners.push_back(_server.on(event, std::move(listener)));
    };
    listen("profile", PROFILE, [this](const Json& profile) {
        if (!_me.updateServerData(profile))
            Log::errorReport("playerController", NumberedError(100501, "the player's profile can't be read"));
    });
    listen("time", TIME, [this](const Json& time) { _me.setServerTime(toMoment(time)); });
    listen("time_life_recover", LIFE_RECOVER,
           [this](const Json& seconds) { _me.setTimeLifeRecoverSec(ObjectUtil::toInteger(seconds)); });
    // Unlike the setter for the next life, this one dispatches no CHANGE, so the update is told
    // here.
    listen("infinite_life_expires", INFINITE_LIFE, [this](const Json& moment) {
        _me.setInfiniteLifeTimeSec(toMoment(moment));
        dispatchMeUpdated();
    });
    listen("jammed_help", JAMMED_HELP,
           [this](const Json& help) { _me.jammedHelp = ObjectUtil::toInteger(help); });
    listen("friends", FRIENDS, [this](const Json& friends) { friendsUpdated(friends); });

    _listeners.push_back(_me.on(MePlayerModel::CHANGE, [this] { dispatchMeUpdated(); }));
    _listeners.push_back(_server.on(ServerConnection::DUBLICATE_GAME, [this] { duplicateStarted(); }));
    _listeners.push_back(systemManager.on(SystemManager::TIMER_EVERY_SECOND, [this] { _me.tick(); }));
}

void PlayerController::getUserProfile() {
    // Nothing here takes the mark of a duplicate back, so from then on no profile is asked for.
    if (_isDuplicate)
        Log::fatal(LOG, this, "the game was started twice; the profile is not asked for");
    else
        _server.apiRequest("auth/getprofile", {{"social_id", _me.socialID()}});
}

void PlayerController::duplicateStarted() {
    _isDuplicate = true;
    if (duplicateGameStartedDialogType)
        _systemManager.dialogManager()->show(ShowRequest(duplicateGameStartedDialogType));
}

// ---- Friends

void PlayerController::changePlayer(const Json& me, std::vector<std::string> appFriendIDs) {
    // An empty id is only reported; the change goes on.
    if (ObjectUtil::text(me, "id").empty())
        Log::errorReport("userIdIsNull", NumberedError(100500, "a player was authorised without an id"));
    // Noted before the lists are emptied, so that the event at the end is sent only if there was
    // something to lose.
    const bool hadFriends = !_friends.empty();
    _friends = _sorted = _sortedNotInApp = {};
    _areFriendsLoaded = false;
    _appFriendIDs = std::move(appFriendIDs);
    _me.forget();
    // Listeners find the friends gone already, while the new record is not yet in the player's
    // model. _models is kept: a friend whom the next player shares has the same model.
    dispatch(PLAYER_CHANGED);
    _me.updateSocialData(me);
    if (hadFriends)
        dispatch(FRIENDS_DATA_UPDATED_FROM_GAME_SERVER);
}

const std::shared_ptr<PlayerModel>& PlayerController::modelOf(const std::string& id) {
    // Makes an empty entry where the id is new. The reference stays good while others are added,
    // since a map doesn't move its entries.
    std::shared_ptr<PlayerModel>& model = _models[id];
    if (!model)
        model = std::make_shared<PlayerModel>();
    return model;
}

void PlayerController::updateMeFromMobile(const Json& data) {
    if (const Json& me = ObjectUtil::getValueByKeys(data, {"me"}); me.is_object())
        _me.updateSocialData(me);
    if (const Json& ids = ObjectUtil::getValueByKeys(data, {"app_friend_ids"}); ids.is_array()) {
        _appFriendIDs.clear();
        for (const Json& id : ids)
            _appFriendIDs.push_back(ObjectUtil::toText(id));
    }
    const Json& friends = ObjectUtil::valueOf(data, "friends");
    if (friends.is_array()) {
        // Only the list is emptied; the models come back from modelOf() with what the server has
        // told. Records without an id or with one already listed are passed over: ids 7, 7, 8 give
        // two friends.
        _friends.clear();
        for (const Json& record : friends)
            if (const std::string id = ObjectUtil::text(record, "id");
                !id.empty() && !getFriendModelBySocialID(id)) {
                _friends.push_back(modelOf(id));
                // Must precede the next record, because the check for doubles compares the ids
                // held by the models.
                _friends.back()->updateSocialData(record);
            }
    }
    // Also runs when only the ids of those who play have come, so that friends loaded earlier are
    // marked anew.
    for (const auto& friendModel : _friends)
        friendModel->isInGame = std::ranges::count(_appFriendIDs, friendModel->socialID()) > 0;
    if (!friends.is_array())
        return;
    _areFriendsLoaded = true;
    // What the game server has told of them may have come before they did.
    if (std::ranges::any_of(_friends, &PlayerModel::hasServerData))
        dispatch(FRIENDS_DATA_UPDATED_FROM_GAME_SERVER);
    sortFriends();
    dispatch(ALL_FRIENDS_FIRST_LOAD_COMPLETE);
}

// The game server's part: profiles with the id of each friend.
void PlayerController::friendsUpdated(const Json& friends) {
    if (!friends.is_array())
        return;
    for (Json profile : friends) {
        if (!profile.is_object()) {
            Log::error(LOG, this, "refused: a friend's profile that is no record");
            continue;
        }
        saveSections::refuseWrongValues(profile, "a friend's profile");
        // Makes a model even for somebody not yet among the friends; updateMeFromMobile() finds it
        // when the network names them.
        modelOf(ObjectUtil::text(profile, "social_id"))->updateServerData(profile);
    }
    dispatch(FRIENDS_DATA_UPDATED_FROM_GAME_SERVER);
    sortFriends();
}

void PlayerController::sortFriends() {
    _sorted = _sortedNotInApp = {};
    // While no friend has a known visit, both lists stay empty and no event is sent.
    if (std::ranges::none_of(_friends, [](const auto& user) { return user->secondsAfterLastVisit() > 0; }))
        return;
    _sorted = _friends;
    // False sorts before true: those in the game first, then the latest visit, then who is online.
    // With A in the game 300 seconds ago, B outside it 10 and C in it 50, the order is C, A, B.
    // Equals keep the order of the network.
    std::ranges::stable_sort(_sorted, {}, [](const auto& user) {
        return std::tuple(!user->isInGame, user->secondsAfterLastVisit(), !user->isOnline());
    });
    // Walks the sorted list, so this one has the same order.
    for (const auto& user : _sorted)
        if (!user->isInGame && !user->firstName().empty())
            _sortedNotInApp.push_back(user);
    dispatch(CREATE_SHORTED_FRIENDS_LIST);
}

bool PlayerController::hasFriendToInvite() const {
    return std::ranges::any_of(
        _friends, [](const auto& user) { return !user->isInGame && !user->firstName().empty(); });
}

PlayerModel* PlayerController::getUserByID(std::string_view id) {
    if (id == _me.socialID())
        return &_me;
    // A friend is also found by the original token. The models stay owned by the controller.
    for (const auto& friendModel : _friends)
        if (friendModel->socialID() == id || friendModel->socialTokenOrigin() == id)
            return friendModel.get();
    return nullptr;
}

PlayerModel* PlayerController::getFriendModelBySocialID(std::string_view id) const {
    // Looks by social id alone and never returns the player, unlike getUserByID().
    auto found = std::find_if(_friends.rbegin(), _friends.rend(),
                              [&](const auto& friendModel) { return friendModel->socialID() == id; });
    return found == _friends.rend() ? nullptr : found->get();
}

std::vector<PlayerModel*> PlayerController::getUsersByIDs(const std::vector<std::string>& ids) {
    // Keeps the order of the ids but leaves out unknown ones, so places in the two lists need not
    // match.
    std::vector<PlayerModel*> users;
    for (const std::string& id : ids)
        if (PlayerModel* user = getUserByID(id))
            users.push_back(user);
    return users;
}
