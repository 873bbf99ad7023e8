// Whoever has not come for three days must be stuck on a level, and can be sent help. A level that is played
// already takes it.
#pragma once

#include "player/PlayerModel.h"
#include "social/FriendsService.h"

class PlayerController;

class JammedController : public EventDispatcher {
public:
    static constexpr const char* LOG = "JammedController";
    static constexpr Event<> UPDATE_JAMMED{"update_jammed"};
    static constexpr int ADD_MOVES = PlayerModel::ADD_MOVES, ADD_TIME = PlayerModel::ADD_TIME;

    explicit JammedController(SystemManager& systemManager);

    void initJammedList();
    const std::vector<PlayerModel*>& jammedFriends() const { return _jammed; }
    bool isJammedFriendByID(const std::string& id) const { return getJammedFriendByID(id) != nullptr; }
    PlayerModel* getJammedFriendByID(const std::string& id) const; // none for anybody else
    void sendHelp(const std::string& id);

private:
    void sendHelpUsers(PlayerModel& user, const SentRequest& request);

    SystemManager& _systemManager;
    PlayerController& _players;
    std::vector<PlayerModel*> _jammed;
    Listener _dataListener, _authListener;
    Alive _alive;
};
