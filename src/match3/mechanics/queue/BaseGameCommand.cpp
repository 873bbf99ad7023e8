/*
 * Carries one command from start to end. The queue calls `execute`, the subclass works in
 * `executeExt` and reports through `commandComplete`, and the queue then calls `destroy`. A set
 * `_queue` is what marks the command as still running, so only then does a result reach the queue.
 */
#include "match3/mechanics/queue/BaseGameCommand.h"

#include "match3/mechanics/queue/GameCommandsMap.h"
#include "platform/basics/Demangle.h"

std::string BaseGameCommand::name() const {
    return "[" + demangled(typeid(*this).name()) + "]";
}

void BaseGameCommand::log(const char* what) const {
    // The name is costly, so it is only made where somebody reads it.
    if (board().context().log)
        board().context().log(LogLevel::Log, LOG, name() + what);
}

void BaseGameCommand::execute() {
    log("::execute");
    if (_session->callbackPreExecute)
        _session->callbackPreExecute(*this, board());
    executeExt();
}

void BaseGameCommand::commandComplete(bool result) {
    if (_queue)
        _queue->complete(*this, result);
    else if (_session && !_wasCleared)
        board().context().write(
            LogLevel::Error, LOG,
            name() + " commandComplete() : _onCompleteCommandToMap is null. Command is destroyed? true");
}

// Without a view `next` runs inside this call, so the command may have completed when it returns.
void BaseGameCommand::after(double seconds, std::function<void()> next) {
    auto goOn = _alive.guard(std::move(next));
    if (view())
        session().clock.call(seconds, std::move(goOn));
    else
        goOn();
}

void BaseGameCommand::pause() {
    _paused = true;
    pauseExt();
}

void BaseGameCommand::resume() {
    _paused = false;
    resumeExt();
}

void BaseGameCommand::destroy() {
    // Read before `_queue` is emptied. `complete` has emptied it already, so this is true only for
    // a command dropped before it completed.
    _wasCleared = _queue != nullptr;
    _queue = nullptr;
    _callback = nullptr;
    _alive.reset();
    destroyExt();
}
