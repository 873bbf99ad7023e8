// A win, from the moment in which the level's goals are reached until the map has celebrated it.
#pragma once

#include "core/Lock.h"
#include "game/NewWin.h"
#include "platform/basics/Event.h"

class GameServerManager;
class SystemManager;

class Celebration {
public:
    // `game` tells others of what happens.
    Celebration(SystemManager& systemManager, EventDispatcher& game);

    void playerCame();
    // Of the level that is played. `levelTop` holds the scores of friends before the win. Until the last gems
    // have fallen the points grow.
    const NewWin& noteWin(int points, int stars, std::shared_ptr<const Json> levelTop);
    void attemptEnded() { _win.reset(); }
    void answered(const Json& answer); // to the end of the level

private:
    void celebrate();
    void checkBeatFriend(const Victory& victory);
    GameServerManager& server() const;

    SystemManager& _systemManager;
    EventDispatcher& _game;
    std::optional<NewWin> _win;               // of the level that is played
    std::shared_ptr<const Json> _levelTop;    // never null
    std::shared_ptr<const Json> _answerToWin; // until it is celebrated
    Listener _mapListener, _queueListener;
    Alive _alive;
};
