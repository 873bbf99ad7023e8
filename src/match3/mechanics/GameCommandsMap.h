// The queue of board commands: one at a time, the highest priority first, then the one that waited longest.
#pragma once

#include "match3/mechanics/BaseGameCommand.h"

#include <memory>
#include <vector>

class GameCommandsMap {
public:
    explicit GameCommandsMap(GameSession& session) : _session(session) {}
    ~GameCommandsMap();

    // Where nothing runs or waits the command starts at once, and may have completed when this returns.
    // `callback` gets the command's result; a cleared or cancelled command never calls it.
    void addCommandToQueue(std::shared_ptr<BaseGameCommand> command, std::function<void(bool)> callback = {},
                           int priority = 0);

    void pause();
    void resume();
    void clearCurrentQueue();
    int queueCommandsLength() const { return static_cast<int>(_waiting.size()); }
    BaseGameCommand* currentCommand() const { return _current.get(); }

private:
    void startNext();
    void completed(bool result);

    GameSession& _session;
    std::vector<std::shared_ptr<BaseGameCommand>> _waiting;
    std::shared_ptr<BaseGameCommand> _current;
    CallId _nextStart = 0;
    bool _paused = false;
    Alive _alive;
};
