/*
 * Plays a level by jumping a clock of its own from one scheduled call to the next. The constructor
 * listens for the ways a level can end, connects board, score and controller, and runs the game to
 * its first wait. A swap or a chain is handed to the command that is waiting at that moment, and
 * `run` then carries the turn on to the next wait or to an end.
 */
#include "match3/turn/LevelPlay.h"

#include "match3/mechanics/moves/ChainInteractiveEntityCommand.h"
#include "match3/turn/TQSwapWaitMatchCommand.h"

#include <utility>

static std::shared_ptr<GameFieldModel> build(std::shared_ptr<const FieldEditorVO> level, uint64_t seed) {
    auto board = std::make_shared<GameFieldModel>(std::move(level), BoardContext(seed));
    board->addCellEntityModelGenerator();
    return board;
}

LevelPlay::LevelPlay(std::shared_ptr<const FieldEditorVO> level, uint64_t seed)
    : LevelPlay(build(std::move(level), seed)) {}

LevelPlay::LevelPlay(std::shared_ptr<GameFieldModel> board) : _board(std::move(board)) {
    const auto endsAs = [this](const Event<>& event, State state) {
        _listeners.push_back(_board->on(event, [this, state] { _state = state; }));
    };
    // Registered before startGame, because the opening cascade may already end the level.
    endsAs(BaseGameFieldEvent::GAME_IS_WON, State::WON);
    endsAs(BaseGameFieldEvent::GAME_IS_LOST, State::LOST);
    endsAs(BaseGameFieldEvent::GAME_NO_COMBINATIONS, State::NO_MOVES);
    _score.initialize(*_board);
    _controller.setScoreController(_score);
    _controller.runGameSession(_board);
    _controller.startGame();
    run();
}

bool LevelPlay::swap(CellPosition from, CellPosition to) {
    CellModel* first = _board->fieldUtils().getCellAt(from);
    CellModel* second = _board->fieldUtils().getCellAt(to);
    TQSwapWaitMatchCommand* waiting = _controller.swapCommand();
    if (!first || !second || !waiting || !waiting->swap(*first, *second))
        return false;
    run();
    return true;
}

bool LevelPlay::drawChain(std::span<const CellPosition> cells) {
    const CellModel* start = cells.empty() ? nullptr : _board->fieldUtils().getCellAt(cells.front());
    TQSwapWaitMatchCommand* waiting = _controller.swapCommand();
    if (!start || !waiting || !waiting->activate(*start))
        return false;
    run();
    // The run above stops where the chain command has become the current one, ready for the other
    // cells.
    ChainInteractiveEntityCommand& chain = *_controller.chainCommand();
    for (const CellPosition position : cells.subspan(1))
        chain.selectHandler(_board->fieldUtils().getCellAt(position));
    // Read before release, which lets the turn go on. A chain of a single gem is no move.
    const bool isMove = chain.chain().size() > 1;
    chain.release();
    run();
    return isMove;
}

void LevelPlay::run() {
    while (_state == State::WAITING && !_controller.swapCommand() && !_controller.chainCommand()) {
        const std::optional<double> next = _clock.untilNextCall();
        if (!next) {
            // Nothing is scheduled and no move is asked for, so more time would change nothing.
            _state = State::STUCK;
            return;
        }
        _clock.advance(*next);
    }
}
