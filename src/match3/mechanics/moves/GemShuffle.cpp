#include "match3/mechanics/moves/GemShuffle.h"

#include <algorithm>

GemShuffle::GemShuffle(GameFieldModel& board, CombinationsModel& combinations, MoveSearch& moves)
    : _board(board),
      _combinations(combinations),
      _moves(moves) {
    for (CellModel* cell : board.cells())
        if (cell->isCellEnabledToShuffle() && !cell->isInClosedByDoorsArea())
            _cells.push_back(cell);
}

bool GemShuffle::run() {
    if (_cells.size() < 2)
        return false;
    for (int attempt = 0; attempt < MAX_SHUFFLING; ++attempt) {
        mix();
        if (breakMatches() && createMove() && !_combinations.hasMatch())
            return true;
    }
    takeBack(0);
    return false;
}

// Every gem ends in another cell.
void GemShuffle::mix() {
    for (size_t left = _cells.size(); left > 1; --left) {
        CellModel* last = _cells[left - 1];
        CellModel* other = _cells[_board.random().below(static_cast<int>(left) - 1)];
        CellModel::swapGems(*last, *other);
        _done.push_back({last, other});
    }
}

// Each gem that moves away leaves fewer lines than before.
bool GemShuffle::breakMatches() {
    for (size_t lines = _cells.size(); lines > 0; --lines) {
        const std::vector<GemPtr> match = _combinations.firstMatch();
        if (match.empty())
            return true;
        if (std::ranges::none_of(match, [&](const GemPtr& gem) {
                return moveAway(*_board.fieldUtils().getCellByEntity(*gem));
            }))
            return false;
    }
    return false;
}

bool GemShuffle::moveAway(CellModel& cell, std::span<CellModel* const> avoid) {
    return isShuffled(cell) && std::ranges::any_of(_cells, [&](CellModel* other) {
               return std::ranges::find(avoid, other) == avoid.end() && exchange(cell, *other);
           });
}

bool GemShuffle::isShuffled(const CellModel& cell) const {
    return std::ranges::find(_cells, &cell) != _cells.end();
}

bool GemShuffle::exchange(CellModel& a, CellModel& b) {
    if (a.gem()->type() == b.gem()->type())
        return false;
    CellModel::swapGems(a, b);
    if (_board.fieldUtils().isInMatch(a) || _board.fieldUtils().isInMatch(b)) {
        CellModel::swapGems(a, b);
        return false;
    }
    _done.push_back({&a, &b});
    return true;
}

void GemShuffle::takeBack(size_t done) {
    for (; _done.size() > done; _done.pop_back())
        CellModel::swapGems(*_done.back().from, *_done.back().to);
}

// Building a move

bool GemShuffle::createMove() {
    return _moves.first() ||
           std::ranges::any_of(_board.cells(), [&](CellModel* cell) { return createMoveAt(*cell); });
}

static bool canJoinMove(const CellModel* cell) {
    return cell && cell->canMatch() && !cell->isInClosedByDoorsArea();
}

bool GemShuffle::createMoveAt(CellModel& cell) {
    using namespace DirectionType;
    // Both others on one side of the cell, or one on each.
    struct Line {
        int first;
        int second;
        bool around = false;
    };
    constexpr Line LINES[] = {{LEFT, LEFT}, {RIGHT, RIGHT},      {UP, UP},
                              {DOWN, DOWN}, {LEFT, RIGHT, true}, {UP, DOWN, true}};
    if (!canJoinMove(&cell) || !cell.hasMovableEntity())
        return false;
    for (const Line& line : LINES) {
        CellModel* first = cell.getNeighborAt(line.first);
        CellModel* second = first ? (line.around ? cell : *first).getNeighborAt(line.second) : nullptr;
        if (createMoveWith(cell, {first, second}))
            return true;
    }
    if (_board.gemOptions().hasSquareCombinations())
        for (const int across : {LEFT, RIGHT})
            for (const int down : {UP, DOWN}) {
                CellModel* beside = cell.getNeighborAt(across);
                CellModel* corner = beside ? beside->getNeighborAt(down) : nullptr;
                if (createMoveWith(cell, {beside, corner, cell.getNeighborAt(down)}))
                    return true;
            }
    return false;
}

bool GemShuffle::createMoveWith(CellModel& cell, const std::vector<CellModel*>& others) {
    if (!std::ranges::all_of(others, canJoinMove))
        return false;
    for (CellModel* partner : cell.crossNeighbors()) {
        if (std::ranges::count(others, partner) || !canJoinMove(partner) || !partner->hasMovableEntity())
            continue;
        MovePattern pattern{&cell, others};
        pattern.comboCells.push_back(partner);
        if (std::ranges::any_of(GemTypes::COLOR_TYPES, [&](int color) { return build(pattern, color); }))
            return true;
    }
    return false;
}

bool GemShuffle::build(const MovePattern& pattern, int color) {
    const size_t done = _done.size();
    CellModel& cell = *pattern.swappingCell;
    const auto isReady = [&](CellModel* combo) { return bring(color, *combo, pattern); };
    // Its own gem would complete the line before the swap.
    if ((cell.gem()->type() != color || moveAway(cell, pattern.comboCells)) &&
        std::ranges::all_of(pattern.comboCells, isReady) &&
        _board.fieldUtils().isSwapMatching(cell, *pattern.comboCells.back()))
        return true;
    takeBack(done);
    return false;
}

bool GemShuffle::bring(int color, CellModel& cell, const MovePattern& pattern) {
    if (cell.canMatchWithColor(color))
        return true;
    return isShuffled(cell) && std::ranges::any_of(_cells, [&](CellModel* other) {
               return other->gem()->type() == color &&
                      std::ranges::find(pattern.comboCells, other) == pattern.comboCells.end() &&
                      exchange(cell, *other);
           });
}
