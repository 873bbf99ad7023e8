// A friend can help the player out with a few moves, once in each attempt at a level.
#pragma once

#include "platform/basics/Event.h"
#include "platform/basics/Json.h"

#include <functional>

class PlayerModel;
class SystemManager;

class AskMovesModel {
public:
    // The player, their friends and the game must be registered before.
    explicit AskMovesModel(SystemManager& systemManager);

    bool isAskMovesEnabled() const { return _isAskMovesEnabled; } // as the server last said

    bool isHelpOffered() const;
    // The first of the player's friends, who stays the same until reached or picked again; none without
    // friends.
    const PlayerModel* friendToAsk();
    // Calls back once, with whether the friend was reached.
    void askMoves(const PlayerModel& user, std::function<void(bool isSent)> done);

private:
    void answered(const std::string& userID, const Json& result, const std::function<void(bool)>& done);

    SystemManager& _systemManager;
    bool _isAskMovesEnabled = false;
    std::string _friendID;
    Listener _strokesListener;
    Alive _alive;
};
