// A level played without a picture, as fast as it can be. The same seed and moves always give the same game.
#pragma once

#include "match3/turn/TQSwapGamePlayController.h"

#include <memory>
#include <span>
#include <vector>

class LevelPlay {
public:
    enum class State { WAITING, WON, LOST, NO_MOVES, STUCK };

    // Plays until the board waits for the first move.
    LevelPlay(std::shared_ptr<const FieldEditorVO> level, uint64_t seed);
    // Of a board that was built already.
    explicit LevelPlay(std::shared_ptr<GameFieldModel> board);

    State state() const { return _state; }
    // Two neighbours change places, and the whole turn follows. False, with nothing changed, where that is no
    // move.
    bool swap(CellPosition from, CellPosition to);
    // The same with a chain, drawn from a chain gem through its neighbours.
    bool drawChain(std::span<const CellPosition> cells);
    // Whatever was started goes on until the board waits again or the level has ended.
    void run();

    GameFieldModel& board() { return *_board; }
    TQSwapGamePlayController& controller() { return _controller; }
    int score() const { return _score.currentScore(); }
    const Clock& clock() const { return _clock; }

private:
    Clock _clock;
    std::shared_ptr<GameFieldModel> _board;
    GameScoreController _score;
    TQSwapGamePlayController _controller{_clock};
    std::vector<Listener> _listeners;
    State _state = State::WAITING;
};
