#include "match3/mechanics/queue/GameCommandsMap.h"

#include "match3/mechanics/queue/InteractiveGameCommand.h"

#include <algorithm>

GameCommandsMap::~GameCommandsMap() {
    dropAll();
    _session.clock.cancel(_nextStart);
    // One of the ended commands may be what is ending the level now, so they live for one more frame.
    if (!_ended.empty())
        _session.clock.call(0, [ended = std::move(_ended)] {});
}

void GameCommandsMap::addCommandToQueue(std::shared_ptr<BaseGameCommand> command,
                                        std::function<void(bool)> callback, int priority) {
    command->_session = &_session;
    command->_queue = this;
    command->_callback = std::move(callback);
    command->_priority = priority;
    _waiting.push_back(std::move(command));
    if (!_current)
        startNext();
}

void GameCommandsMap::startNext() {
    if (_paused || _current || _waiting.empty())
        return;
    _session.clock.cancel(_nextStart);
    _nextStart = 0;
    const auto next = std::ranges::max_element(
        _waiting, {}, [](const std::shared_ptr<BaseGameCommand>& command) { return command->_priority; });
    _current = std::move(*next);
    _waiting.erase(next);
    // It may end inside this call, and this queue with it.
    const std::shared_ptr<BaseGameCommand> command = _current;
    auto goOn = _alive.guard([this] { tellTouches(); });
    command->execute();
    goOn();
}

// The next command never starts inside the call that ended the last one.
void GameCommandsMap::startLater() {
    if (_nextStart)
        return;
    _nextStart = _session.clock.call(GAP, [this] {
        _nextStart = 0;
        _ended.clear();
        startNext();
    });
}

void GameCommandsMap::touch(const Touch& touch, CellModel* cell) {
    const auto* command = dynamic_cast<InteractiveGameCommand*>(_current.get());
    if (touch.phase == TouchPhase::BEGAN && _finger.isDown() && !(command && command->keepsFinger())) {
        _finger.letGo();
        _touches.push_back(
            {{.phase = TouchPhase::ENDED, .global = touch.global, .cancelled = true}, nullptr});
    }
    if (!_finger.follows(touch))
        return;
    _touches.emplace_back(touch, cell);
    if (!_current && (_paused || _waiting.empty()))
        _touches.clear();
    tellTouches();
}

void GameCommandsMap::tellTouches() {
    if (!_current || _touches.empty())
        return;
    const auto [touch, cell] = _touches.front();
    _touches.erase(_touches.begin());
    // It may end the command, and this queue with it.
    const std::shared_ptr<BaseGameCommand> command = _current;
    auto goOn = _alive.guard([this] { tellTouches(); });
    if (auto* interactive = dynamic_cast<InteractiveGameCommand*>(command.get()))
        interactive->touch(touch, cell);
    goOn();
}

void GameCommandsMap::complete(BaseGameCommand& command, bool result) {
    command._queue = nullptr;
    // One that still waits may end too, and then never starts.
    const auto waiting = std::ranges::find(_waiting, &command, &std::shared_ptr<BaseGameCommand>::get);
    const bool hasWaited = waiting != _waiting.end();
    const std::shared_ptr<BaseGameCommand> finished = hasWaited ? *waiting : _current;
    if (hasWaited)
        _waiting.erase(waiting);
    // The callback may queue commands, clear or pause this queue, or end the level.
    auto goOn = _alive.guard([&] {
        finished->log("::callComplete");
        if (hasWaited)
            retire(finished);
        else if (_current == finished)
            retire(std::move(_current));
    });
    if (const std::function<void(bool)> callback = std::move(command._callback))
        callback(result);
    goOn();
}

void GameCommandsMap::retire(std::shared_ptr<BaseGameCommand> command) {
    _ended.push_back(command);
    startLater();
    command->destroy(); // whoever hears of it may end the level, and this queue with it
}

void GameCommandsMap::log(const std::string& line) const {
    _session.board.context().write(LogLevel::Log, LOG_PREFIX, line);
}

void GameCommandsMap::pause() {
    log("::pause, commands ln: " + std::to_string(_waiting.size()));
    _paused = true;
    _touches.clear();
    if (_current && _current->_queue)
        _current->pause();
}

void GameCommandsMap::resume() {
    log("::resume, commands ln: " + std::to_string(_waiting.size()));
    _paused = false;
    if (_current && _current->_queue)
        _current->resume();
    else
        startNext();
}

void GameCommandsMap::clearCurrentQueue() {
    log("::clearCurrentQueue");
    dropAll();
}

void GameCommandsMap::dropAll() {
    const auto waiting = std::move(_waiting);
    _waiting.clear();
    _touches.clear();
    for (const auto& command : waiting)
        command->destroy();
    if (_current)
        retire(std::move(_current));
}
