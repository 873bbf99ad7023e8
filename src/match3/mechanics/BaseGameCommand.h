// One change of the board, run by the command queue when its turn comes.
#pragma once

#include "match3/match/CombinationsModel.h"
#include "match3/mechanics/IGameFieldView.h"
#include "platform/Clock.h"

#include <functional>
#include <memory>

class BaseGameCommand;
class GameCommandsMap;

// What the commands of one play of a level work with.
struct GameSession {
    GameFieldModel& board;
    CombinationsModel& combinations;
    Clock& clock;
    IGameFieldView* view = nullptr;
    // Makes the command that plays the current combinations.
    std::function<std::shared_ptr<BaseGameCommand>()> makePlayback;
};

class BaseGameCommand : public EventDispatcher {
public:
    void execute();
    void pause();
    void resume();

protected:
    // The work. It ends, now or later, with one call of `commandComplete`.
    virtual void executeExt() = 0;
    virtual void pauseExt() {}
    virtual void resumeExt() {}
    void commandComplete(bool result = true);

    // Set while the command is in its queue, that is from before `executeExt` until it completed.
    GameSession& session() const { return *_session; }
    GameFieldModel& board() const { return _session->board; }
    FieldUtils& fieldUtils() const { return _session->board.fieldUtils(); }
    CombinationsModel& combinations() const { return _session->combinations; }
    IGameFieldView* view() const { return _session->view; }
    bool isPaused() const { return _paused; }

    // Guards what comes back later. The command lives on inside its own completion, but not after it.
    Alive _alive;

private:
    friend class GameCommandsMap;

    GameSession* _session = nullptr;
    std::function<void(bool)> _toQueue;
    std::function<void(bool)> _callback;
    int _priority = 0;
    bool _paused = false;
};
