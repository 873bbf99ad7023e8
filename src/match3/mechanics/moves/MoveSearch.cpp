/*
 * Finds moves in two stages: bit masks of the rows give candidate swaps, and
 * `canSwapCellsWithCombo` confirms each one on the cells themselves. `first` and `all` share this
 * scan and differ only in whether their callback ends it.
 */
#include "match3/mechanics/moves/MoveSearch.h"

#include "match3/mechanics/moves/SwapRules.h"

#include <bit>

static const CellModel* findChainGem(const CellModel& a, const CellModel* b) {
    if (a.gem() && a.gem()->interactive())
        return &a;
    return b && b->gem() && b->gem()->interactive() ? b : nullptr;
}

bool MoveSearch::canSwapCellsWithCombo(CellModel& a, CellModel* b) const {
    // A chain gem needs no partner, so this comes before `b` is required.
    const CellModel* chainGem = findChainGem(a, b);
    if (chainGem && ChainGemMechanics::hasAvailableCombinations(*chainGem))
        return true;
    return b && (SpecialSwap::canSwapWithSuperColorBomb(&a, b) || _board.fieldUtils().isSwapMatching(a, *b));
}

template <class Found> void MoveSearch::search(Found found) {
    // Most boards have a move near the top, so no row is read before it is needed.
    int read = 0;
    for (int row = 0; row < _board.rowCount(); ++row) {
        // `read` carries on from row to row, so a search reads each row at most once. It starts at
        // 0 in every search, which refreshes the masks after gems have moved.
        for (; read < _board.rowCount() && read <= row + MatchMasks::ROWS_BELOW_SWAP; ++read)
            _masks.readForSwaps(_board.fieldUtils(), read);
        const MatchMasks::Swaps swaps = _masks.swapsIn(row, _board.gemOptions().hasSquareCombinations());
        // Each round clears the lowest set bit. With right 0b100 and down 0b101, `rest` is 0b101
        // and columns 0 and 2 are visited.
        for (uint32_t rest = swaps.right | swaps.down; rest; rest &= rest - 1) {
            const int column = std::countr_zero(rest);
            CellModel& cell = *_board.fieldUtils().getCellAt(row, column);
            if (swaps.right >> column & 1 && canSwapCellsWithCombo(cell, cell.rightCell()) &&
                found({&cell, cell.rightCell()}))
                return;
            if (swaps.down >> column & 1 && canSwapCellsWithCombo(cell, cell.bottomCell()) &&
                found({&cell, cell.bottomCell()}))
                return;
        }
    }
}

std::optional<Move> MoveSearch::first() {
    std::optional<Move> first;
    search([&](Move move) {
        first = move;
        return true;
    });
    return first;
}

std::vector<Move> MoveSearch::all() {
    std::vector<Move> moves;
    search([&](Move move) {
        moves.push_back(move);
        return false;
    });
    return moves;
}
