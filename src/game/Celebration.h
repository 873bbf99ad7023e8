// A win, from the moment in which the level's goals are reached until its player has read what the first map
// afterwards tells of it. It lies in the player's save all that time, so nothing here waits for the server.
#pragma once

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

private:
    void mapIsThere();
    void playerLeaves();
    void checkBeatFriend(const Victory& victory);
    void endWhenRead();
    void stop();
    void end();
    int playersLevel() const;
    GameServerManager& server() const;

    SystemManager& _systemManager;
    EventDispatcher& _game;
    std::optional<NewWin> _win;            // of the level that is played
    std::shared_ptr<const Json> _levelTop; // never null
    int _winnersLevel = 0;                 // of whoever was celebrated last
    std::vector<Listener> _listeners;
    Listener _dialogListener; // from the first dialog to the last
    Listener _unseenListener; // until "YOU WIN!" is there, which may wait for other dialogs
    Alive _underWay;
};
