/*
 * Settles whether the player has a move and prepares the hint for it. executeExt searches,
 * shuffles the board if nothing is found, and searches again; a move found goes to fillHint,
 * otherwise a swap with a painter bomb is tried. The result is logged and passed on at completion.
 */
#include "match3/mechanics/moves/CheckMatchCommand.h"

#include "match3/mechanics/moves/GemShuffle.h"
#include "match3/mechanics/moves/SwapRules.h"

void CheckMatchCommand::executeExt() {
    MoveSearch moves(board());
    std::optional<Move> move = moves.first();
    // The assignment is meant: it keeps the shuffle's result on the board, where logOutcome reads
    // it. It is skipped when the first search finds a move.
    if (!move && (board().shuffling = GemShuffle(board(), combinations(), moves).run()))
        move = moves.first();
    if (move)
        fillHint(*move);
    const bool canMove = move || hintPainterBomb();
    logOutcome(canMove);
    commandComplete(canMove);
}

void CheckMatchCommand::logOutcome(bool canMove) const {
    const auto say = [this](std::string_view outcome) {
        board().context().write(LogLevel::Info, outcome, "");
    };
    if (!canMove)
        say("SHUFFLE COMPLETE " + std::to_string(GemShuffle::MAX_SHUFFLING) +
            " TIMES AND COMBBINATION NOT FOUND : LEVEL FAILED");
    else
        say(board().shuffling ? "SHUFFLE COMPLETE AND FIND COMBINATION : RESUME GAME" : "COMBINATION FINDED");
}

// Where a move uses a chain gem or a colour bomb, the hint shows that gem alone.
static CellModel* findSpecial(const Move& move) {
    // Chain gems are sought in both cells before colour bombs, so a chain gem in `to` wins over a
    // colour bomb in `from`.
    for (const auto isSpecial : {&BaseGemModel::interactive, &BaseGemModel::isSuperColorBomb})
        for (CellModel* cell : {move.from, move.to})
            if (cell && cell->gem() && (cell->gem()->*isSpecial)())
                return cell;
    return nullptr;
}

void CheckMatchCommand::fillHint(const Move& move) {
    constexpr CellPosition NOWHERE{-1, -1};
    const CellModel* special = findSpecial(move);
    // `to` is read only when there is no special gem, since findSpecial allows for it being null.
    board().availableCombinationSwap = {move.from->position(), special ? NOWHERE : move.to->position()};
    if (special) {
        board().availableCombination = {special->gemPtr()};
        return;
    }
    // The swap is made only to read the match it creates, and the same swap undoes it. Returning
    // between the two would leave the gems exchanged.
    CellModel::swapGems(*move.from, *move.to);
    board().availableCombination = combinations().firstMatch();
    CellModel::swapGems(*move.from, *move.to);
}

// Swaps with a painter bomb are moves too, but a board that offers nothing else is shuffled first.
bool CheckMatchCommand::hintPainterBomb() {
    // Emptied first, so that a failed search leaves no old hint. Looking right and down is enough
    // to meet neighbouring pairs once.
    board().availableCombination.clear();
    for (CellModel* cell : board().cells())
        for (CellModel* neighbor : {cell->rightCell(), cell->bottomCell()})
            if (SpecialSwap::canSwapWithPainterBomb(cell, neighbor)) {
                // Where both gems are painters, the first cell's is shown.
                board().availableCombination = {(cell->gem()->isPainter() ? cell : neighbor)->gemPtr()};
                return true;
            }
    return false;
}
