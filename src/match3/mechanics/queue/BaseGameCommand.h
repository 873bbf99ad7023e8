// One change of the board, run by the command queue when its turn comes.
#pragma once

#include "match3/match/CombinationsModel.h"
#include "match3/mechanics/IGameFieldView.h"
#include "platform/motion/Clock.h"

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
    // Lets a tool or a test watch each command just before it starts. The game sets none.
    std::function<void(BaseGameCommand&, GameFieldModel&)> callbackPreExecute = nullptr;
};

class BaseGameCommand : public EventDispatcher {
public:
    static constexpr const char* LOG = "basegamecommand";

protected:
    // The work. It ends, now or later, with one call of `commandComplete`.
    virtual void executeExt() = 0;
    virtual void pauseExt() {}
    virtual void resumeExt() {}
    // Lets go of what the command listens to or shows. Called once, when it has completed or was cleared.
    virtual void destroyExt() {}
    // What the result means is up to the command. Most say false where there was nothing to do.
    void commandComplete(bool result = true);
    // Goes on after so many seconds where somebody watches, and at once where nobody does.
    void after(double seconds, std::function<void()> next);
    // Whoever waits for the result is not called any more.
    void dropCallback() { _callback = nullptr; }

    // Set while the command is in its queue, that is from before `executeExt` until it completed.
    GameSession& session() const { return *_session; }
    GameFieldModel& board() const { return _session->board; }
    FieldUtils& fieldUtils() const { return _session->board.fieldUtils(); }
    CombinationsModel& combinations() const { return _session->combinations; }
    IGameFieldView* view() const { return _session->view; }
    bool isPaused() const { return _paused; }
    // Until it completes or is cleared.
    bool isRunning() const { return _queue != nullptr; }

    // Callbacks that it guards are not called any more once the command has ended.
    Alive _alive;

private:
    friend class GameCommandsMap;

    std::string name() const;
    void log(const char* what) const;
    void execute();
    void pause();
    void resume();
    void destroy();

    GameSession* _session = nullptr;
    GameCommandsMap* _queue = nullptr; // none once it has completed or was cleared
    std::function<void(bool)> _callback;
    int _priority = 0;
    bool _paused = false;
    bool _wasCleared = false; // its work may still run to the end, but nobody is told
};
