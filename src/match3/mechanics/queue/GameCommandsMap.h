// The queue of board commands: one at a time, the highest priority first, then the one that waited longest.
#pragma once

#include "match3/mechanics/queue/BaseGameCommand.h"
#include "platform/display/OneFinger.h"

#include <memory>
#include <vector>

class GameCommandsMap {
public:
    static constexpr const char* LOG_PREFIX = "[GameCommandsMap]::";
    // Seconds between a command's end and the next one's start.
    static constexpr double GAP = 0.01;

    explicit GameCommandsMap(GameSession& session) : _session(session) {}
    ~GameCommandsMap();

    // Where nothing runs the command starts at once, and may have completed when this returns.
    // `callback` gets the command's result; a cleared or cancelled command never calls it.
    void addCommandToQueue(std::shared_ptr<BaseGameCommand> command, std::function<void(bool)> callback = {},
                           int priority = 0);

    // The board follows one finger, from its beginning to its end. A thumb may rest on the board all the
    // time, so the last one that comes down is meant, unless the command keeps the one that it has. What the
    // finger does between two commands is told to the next one: a tap may begin one that starts when the
    // finger has gone.
    void touch(const Touch& touch, CellModel* cell);

    void pause();
    void resume();
    // Ends the running command and drops those that wait. Whether the queue is paused stays.
    void clearCurrentQueue();
    bool isPaused() const { return _paused; }
    int queueCommandsLength() const { return static_cast<int>(_waiting.size()); }
    // Also while its callback runs.
    BaseGameCommand* currentCommand() const { return _current.get(); }

private:
    friend class BaseGameCommand; // says that it has completed

    void log(const std::string& line) const;
    void dropAll();
    void startNext();
    void startLater();
    void tellTouches();
    void complete(BaseGameCommand& command, bool result);
    void retire(std::shared_ptr<BaseGameCommand> command);

    GameSession& _session;
    std::vector<std::shared_ptr<BaseGameCommand>> _waiting; // in the order they were added
    std::shared_ptr<BaseGameCommand> _current;
    // Ended, but perhaps still inside the call that ended them.
    std::vector<std::shared_ptr<BaseGameCommand>> _ended;
    CallId _nextStart = 0;
    OneFinger _finger;
    std::vector<std::pair<Touch, CellModel*>> _touches; // those that no command has heard yet
    bool _paused = false;
    Alive _alive;
};
