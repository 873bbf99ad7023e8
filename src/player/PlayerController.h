// Knows the player and their friends, and keeps them as the game server says.
#pragma once

#include "core/TypeKey.h"
#include "player/MePlayerModel.h"

#include <map>
#include <memory>
#include <vector>

class ServerConnection;
class SystemManager;

class PlayerController : public EventDispatcher {
public:
    static constexpr const char* LOG = "PlayerController";
    static constexpr Event<> ME_UPDATED{"me_updated"};
    static constexpr Event<> AUTH_COMPLETE{"auth_complete"};
    static constexpr Event<> FRIENDS_DATA_UPDATED_FROM_GAME_SERVER{"friends_data_updated_from_game_server"};
    static constexpr Event<> ALL_FRIENDS_FIRST_LOAD_COMPLETE{"all_friends_load_complete"};
    static constexpr Event<> CREATE_SHORTED_FRIENDS_LIST{
        "create_shorted_friend_list"};                        // they are sorted anew
    static constexpr Event<> PLAYER_CHANGED{"playerChanged"}; // before anything is told of the new one
    static constexpr Event<std::function<void()>> FRIENDS_WANTED{"friendsWanted"}; // from their network, anew

    // A friend's model stands for the whole run, whatever list it is in.
    using Friends = std::vector<std::shared_ptr<PlayerModel>>;

    // The connection must be registered before.
    explicit PlayerController(SystemManager& systemManager);

    MePlayerModel& mePlayerModel() { return _me; } // one for the whole run
    void getUserProfile();                         // the answer updates the player
    void dispatchMeUpdated() { dispatch(ME_UPDATED); }

    // Somebody has logged in, with this record of their network. The last one's friends are gone.
    void changePlayer(const Json& me, std::vector<std::string> appFriendIDs);
    // What a social network tells: "me", "friends" and "app_friend_ids", each only where it is there.
    void updateMeFromMobile(const Json& data);
    const Friends& friendPlayerModelVec() const { return _friends; }
    bool wasCreatedFriendsPlayerModelVec() const { return _areFriendsLoaded; }
    // Those who played last come first. Both are empty until all friends are loaded and a visit is known.
    const Friends& sortedFriendsPlayerModelVec() const { return _sorted; }
    const Friends& sortedFriendsPlayerModelVecNotInApp() const { return _sortedNotInApp; } // online first
    bool hasFriendToInvite() const; // also where no friend has ever played, and none are sorted
    void updateFriendsInRuntime(std::function<void()> done) { dispatch(FRIENDS_WANTED, done); }
    const std::vector<std::string>& appFriendIDVec() const { return _appFriendIDs; } // those who play
    PlayerModel* getUserByID(std::string_view id); // the player, a friend or none
    PlayerModel* getFriendModelBySocialID(std::string_view id) const;
    std::vector<PlayerModel*> getUsersByIDs(const std::vector<std::string>& ids);

    // Opens when the same player has started a second game.
    TypeKey duplicateGameStartedDialogType;

private:
    void friendsUpdated(const Json& friends);
    const std::shared_ptr<PlayerModel>& modelOf(const std::string& id); // made where there is none
    void sortFriends();
    void duplicateStarted();

    SystemManager& _systemManager;
    ServerConnection& _server;
    MePlayerModel _me;
    std::map<std::string, std::shared_ptr<PlayerModel>> _models; // by social id
    Friends _friends, _sorted, _sortedNotInApp;
    std::vector<std::string> _appFriendIDs;
    bool _areFriendsLoaded = false, _isDuplicate = false;
    std::vector<Listener> _listeners;
};
