// Knows the player and their friends, and keeps them as the game server says.
#pragma once

#include "core/TypeKey.h"
#include "player/MePlayerModel.h"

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

    using Friends = std::vector<std::shared_ptr<PlayerModel>>;

    // The connection must be registered before.
    explicit PlayerController(SystemManager& systemManager);

    MePlayerModel& mePlayerModel() { return _me; } // one for the whole run
    void getUserProfile();                         // the answer updates the player
    void dispatchMeUpdated() { dispatch(ME_UPDATED); }

    // What a social network tells: "me", "friends" and "app_friend_ids", each only where it is there.
    void updateMeFromMobile(const Json& data);
    const Friends& friendPlayerModelVec() const { return _friends; }
    const std::vector<std::string>& appFriendIDVec() const { return _appFriendIDs; } // those who play
    PlayerModel* getUserByID(std::string_view id); // the player, a friend or none
    PlayerModel* getFriendModelBySocialID(std::string_view id) const;
    std::vector<PlayerModel*> getUsersByIDs(const std::vector<std::string>& ids);

    // Opens when the same player has started a second game.
    TypeKey duplicateGameStartedDialogType;

private:
    void friendsUpdated(const Json& friends);
    void duplicateStarted();

    SystemManager& _systemManager;
    ServerConnection& _server;
    MePlayerModel _me;
    Friends _friends;
    std::vector<std::string> _appFriendIDs;
    bool _isDuplicate = false;
    std::vector<Listener> _listeners;
};
