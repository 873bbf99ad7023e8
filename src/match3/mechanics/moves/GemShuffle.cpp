/*
 * Rearranges the gems of a fixed set of cells, chosen once in the constructor, until the board has
 * a move and no match. Each attempt in `run` mixes, breaks the lines, builds a move if there is
 * none, and checks for matches again. Every change to the board goes through `exchange`, which
 * records it in `_done`. That record lets a step note its length, try something and return to that
 * mark with `takeBack`.
 */
#include "match3/mechanics/moves/GemShuffle.h"

#include <algorithm>
#include <limits>

// Also asked before a given cell is exchanged, since a match or a pattern can include cells that
// are not in `_cells`.
static bool isShuffled(const CellModel& cell) {
    return cell.isCellEnabledToShuffle() && !cell.isInClosedByDoorsArea();
}

GemShuffle::GemShuffle(GameFieldModel& board, CombinationsModel& combinations, MoveSearch& moves)
    : _board(board),
      _combinations(combinations),
      _moves(moves) {
    for (CellModel* cell : board.cells())
        if (isShuffled(*cell)) {
            _cells.push_back(cell);
            _gems.push_back(cell->gem());
        }
    // `_gems` keeps its order while the gems move, so it stays sorted by colour; `cellOf` looks up
    // where a gem is now.
    std::ranges::stable_sort(_gems, {}, [](const BaseGemModel* gem) {
        return gem->isColored() ? gem->type() : std::numeric_limits<int>::max();
    });
}

bool GemShuffle::run() {
    if (_cells.size() < 2)
        return false;
    for (int attempt = 0; attempt < MAX_SHUFFLING; ++attempt) {
        mix();
        // A failed step is not undone here: the next attempt mixes on from the current board, and
        // `_done` keeps growing, so that the way back to the start stays complete.
        if (logged("breakMatches", breakMatches()) && createMove() && verify())
            return true;
    }
    // Nobody is shown a shuffle that failed.
    takeBack(0);
    return false;
}

// Every gem ends in another cell.
void GemShuffle::mix() {
    // The partner is drawn from the cells before `last`, never `last` itself. With gems A B C and
    // draws 0 and 0, the cells become C B A and then B C A.
    for (int last = static_cast<int>(_cells.size()) - 1; last > 0; --last)
        exchange(*_cells[last], *_cells[_board.random().below(last)]);
}

bool GemShuffle::verify() {
    if (!_combinations.hasMatch())
        return true;
    _board.context().write(LogLevel::Warning, "", "CheckMatchCommand error, go to next try");
    return false;
}

// Breaking matches

// This ends, because each gem that moves away leaves fewer lines than before.
bool GemShuffle::breakMatches() {
    for (;;) {
        std::vector<GemPtr> match = _combinations.firstMatch();
        if (match.empty())
            return true;
        // An exchange that is taken back leaves the count as it was, so an equal count means that
        // no gem of this match could be moved and another round would loop forever.
        const size_t exchanges = _done.size();
        breakCombo(match);
        if (_done.size() == exchanges)
            return false;
    }
}

bool GemShuffle::breakCombo(std::vector<GemPtr>& gems, Cells avoid) {
    // Passes repeat while they remove something, as one exchange may free other gems. In a lone
    // line of three, once the last gem is moved out the other two are dropped without an exchange.
    for (size_t before = 0; !gems.empty() && gems.size() != before;) {
        before = gems.size();
        // Runs from the back so that an erase does not shift the gems still to be visited.
        for (size_t i = before; i-- > 0;)
            if (CellModel& cell = cellOf(*gems[i]);
                !_board.fieldUtils().isInMatch(cell) || swapByCondition(cell, avoid))
                gems.erase(gems.begin() + i);
    }
    return logged("breakCombo", gems.empty());
}

bool GemShuffle::swapByCondition(CellModel& cell, Cells avoid) {
    if (!isShuffled(cell))
        return false;
    for (const BaseGemModel* gem : _gems) {
        CellModel& other = cellOf(*gem);
        if (gem->type() == cell.gem()->type() || std::ranges::count(avoid, &other))
            continue;
        exchange(cell, other);
        // Both ends are checked because the gem that leaves can complete a line in its new cell. A
        // failed try is undone alone, so the next candidate meets the same gem in `cell`.
        if (!_board.fieldUtils().isInMatch(cell) && !_board.fieldUtils().isInMatch(other))
            return true;
        takeBack(_done.size() - 1);
    }
    return false;
}

// Building a move

bool GemShuffle::createMove() {
    return _moves.first() ||
           std::ranges::any_of(_board.cells(), [&](CellModel* cell) { return createMoveAt(*cell); });
}

bool GemShuffle::createMoveAt(CellModel& cell) {
    const auto canBeSwapped = [](const CellModel& one) { return one.canMatch() && one.hasMovableEntity(); };
    if (!canBeSwapped(cell))
        return false;
    const auto walks = _board.fieldUtils().directionsPatterns();
    for (CellModel* partner : cell.crossNeighbors()) {
        if (!canBeSwapped(*partner))
            continue;
        // A failed `build` restores the board, so each colour and pattern starts from the same
        // gems.
        for (const MovePattern& pattern : MovePattern::generatePatterns(cell, *partner, walks))
            if (std::ranges::any_of(GemTypes::COLOR_TYPES, [&](int color) { return build(pattern, color); }))
                return true;
    }
    return false;
}

// Leaves the board as it was when the pattern cannot be made in this colour.
bool GemShuffle::build(const MovePattern& pattern, int color) {
    // Marks where to return to: with 12 exchanges done and two more made in vain, `takeBack`
    // undoes just those two.
    const size_t exchanges = _done.size();
    CellModel& cell = *pattern.swappingCell;
    const auto hasColor = [&](CellModel* combo) { return bring(color, *combo, pattern); };
    // A gem of the colour in the swapping cell would complete the line before the swap.
    if (std::all_of(pattern.comboCells.rbegin(), pattern.comboCells.rend(), hasColor) &&
        (cell.gem()->type() != color || swapByCondition(cell, pattern.comboCells)) &&
        _board.fieldUtils().isSwapMatching(cell, *pattern.comboCells.back()))
        return true;
    takeBack(exchanges);
    return false;
}

// Takes the last gem of the colour that lies outside the pattern, and breaks the lines that this makes.
bool GemShuffle::bring(int color, CellModel& cell, const MovePattern& pattern) {
    if (cell.canMatchWithColor(color))
        return true;
    // The search from the back passes the colourless gems first. The swapping cell is not a combo
    // cell, so its gem may be taken too.
    const auto found = std::find_if(_gems.rbegin(), _gems.rend(), [&](const BaseGemModel* gem) {
        return gem->type() == color && !pattern.hasCellInCombo(&cellOf(*gem));
    });
    if (!isShuffled(cell) || found == _gems.rend())
        return false;
    CellModel& other = cellOf(**found);
    exchange(cell, other);
    // Either cell may now be in a line. One that lies wholly inside the pattern is left alone, and
    // any other is broken without touching the combo cells.
    return std::ranges::all_of(std::array{&cell, &other}, [&](const CellModel* changed) {
        std::vector<GemPtr> line = _board.fieldUtils().getOtherComboGemsSameColor(*changed);
        return pattern.containAllGems(line) || breakCombo(line, pattern.comboCells);
    });
}

// Exchanges

void GemShuffle::exchange(CellModel& a, CellModel& b) {
    CellModel::swapGems(a, b);
    _done.push_back({&a, &b});
}

void GemShuffle::takeBack(size_t kept) {
    // Newest first, because one cell may occur in several exchanges.
    for (; _done.size() > kept; _done.pop_back())
        CellModel::swapGems(*_done.back().from, *_done.back().to);
}

bool GemShuffle::logged(std::string_view step, bool result) const {
    _board.context().write(LogLevel::Warning, "", std::string(step) + (result ? " true" : " false"));
    return result;
}
