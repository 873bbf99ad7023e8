/*
 * Checks a board at rest against one rule after another and puts the first broken one into words.
 * Each check returns an empty text when its rule holds, and findBrokenRule stops at the first that
 * doesn't. The checks work on the live board: checkRest really lets the gems fall, and checkLinks
 * really rebuilds the links. Only when the board itself passes is the play asked for work left
 * over from the turn.
 */
#include "BoardCheck.h"

#include "match3/mechanics/moves/FullDownGemsCommand.h"
#include "match3/mechanics/moves/SwapRules.h"
#include "match3/turn/TQSwapWaitMatchCommand.h"

#include <algorithm>
#include <set>

static std::string at(const CellModel& cell) {
    return " at row " + std::to_string(cell.row()) + ", column " + std::to_string(cell.column());
}

static std::string checkGems(GameFieldModel& board) {
    std::set<const BaseGemModel*> gems;
    for (const CellModel* cell : board.cells()) {
        const BaseGemModel* gem = cell->gem();
        if (!gem)
            continue;
        const std::string what = gem->toString() + at(*cell);
        if (!cell->ableToContain())
            return "a gem in a hole: " + what;
        // Inserting fails when an earlier cell already held this very gem, since the set compares
        // addresses.
        if (!gems.insert(gem).second)
            return "one gem in two cells: " + what;
        if (gem->row() != cell->row() || gem->column() != cell->column())
            return "a gem that believes it is elsewhere: " + what;
        if (gem->isDestroyed())
            return "a gem that was destroyed: " + what;
        // Gems behind closed doors and guns are excused from the two checks below, but not from
        // those above.
        if (cell->isInClosedByDoorsArea() || gem->type() == GemTypes::GUN)
            continue;
        // The cast narrows the comparison to the marks, and a newly made TurnMarks stands for a
        // gem without them.
        if (static_cast<const TurnMarks&>(*gem) != TurnMarks())
            return "a gem that still bears marks of the last turn: " + what;
        if (gem->reservedColor() != GemTypes::HAS_NO_COLOR)
            return "a gem that waits for its paint: " + what;
    }
    return "";
}

// Has one entry for each cell, null where it is empty, in the order of board.cells(). So two lists
// of the same board can be compared index by index.
static std::vector<const BaseGemModel*> gemsOf(const GameFieldModel& board) {
    std::vector<const BaseGemModel*> gems;
    for (const CellModel* cell : board.cells())
        gems.push_back(cell->gem());
    return gems;
}

// Tries a fall and compares the gems before and after. If something did fall, the gems stay where
// they landed; only the random numbers are put back.
static std::string checkRest(GameFieldModel& board) {
    for (const CellModel* cell : board.cells())
        if (cell->spawnType() == SpawnCellType::SPAWN_GENERATE_NORMAL_GEM && cell->ableToContain() &&
            !cell->gem() && !cell->isInClosedByDoorsArea())
            return "a spawn stays empty" + at(*cell);
    // Trying a fall draws random numbers, so the board's chance is put back afterwards.
    const Random random = board.random();
    const auto before = gemsOf(board);
    Clock clock;
    CombinationsModel combinations(board);
    GameSession session{board, combinations, clock, nullptr, {}, {}};
    // The fall gets a session and a clock of its own, apart from those of the play. The comparison
    // below counts on the gems having moved by the time this call returns.
    GameCommandsMap(session).addCommandToQueue(std::make_shared<FullDownGemsCommand>());
    const auto after = gemsOf(board);
    board.random() = random;
    // Comparing addresses finds a gem that moved as well as one that was newly made in an empty
    // cell.
    for (size_t i = 0; i < before.size(); ++i)
        if (before[i] != after[i])
            return "something could still fall" + at(*board.cells()[i]);
    if (combinations.searchCombinations())
        return "something still matches: " +
               combinations.currentCombinations().front()->toString(board.context());
    return "";
}

namespace {

// The board's links laid end to end, with one closed flag for each cell. The comparison heeds
// order, so a changed falling order shows even when the cells are the same.
struct Links {
    std::vector<const CellModel*> cells;
    std::vector<bool> closed;
    bool operator==(const Links&) const = default;
};

}

static Links linksOf(const GameFieldModel& board) {
    Links links;
    const auto add = [&](const auto& cells) {
        links.cells.insert(links.cells.end(), cells.begin(), cells.end());
    };
    add(board.cellsListByPriority());
    for (const CellModel* cell : board.cells()) {
        add(cell->strongNeighbors());
        add(cell->allNeighbors());
        add(cell->nextCellsByGravity());
        add(cell->prevCellsByGravity());
        links.closed.push_back(cell->isInClosedByDoorsArea());
    }
    return links;
}

static std::string checkLinks(GameFieldModel& board) {
    // Must be taken before the refresh, or the fresh links would be compared with themselves.
    const Links before = linksOf(board);
    board.refreshLinks();
    return before == linksOf(board) ? "" : "neighbours, falling order or closed areas are out of date";
}

// One possible move is enough. A chain gem needs no neighbour to swap with, so it is tried before
// the swaps.
static std::string checkMoves(GameFieldModel& board) {
    CombinationsModel combinations(board);
    for (CellModel* cell : board.cells()) {
        if (cell->gem() && cell->gem()->interactive() && ChainGemMechanics::hasAvailableCombinations(*cell))
            return "";
        // Looking only right and down meets each pair of neighbours once; at the edge the
        // neighbour is null.
        for (CellModel* neighbor : {cell->rightCell(), cell->bottomCell()})
            if (neighbor && TQSwapWaitMatchCommand::canSwap(*cell, *neighbor) &&
                (SpecialSwap::canSwapWithSuperColorBomb(cell, neighbor) ||
                 SpecialSwap::canSwapWithPainterBomb(cell, neighbor) ||
                 combinations.hasMatchAfterSwap(*cell, *neighbor)))
                return "";
    }
    return "the player has no move";
}

// Asks in turn for actions not given back, commands in the queue and waits on the clock.
static std::string checkLeftovers(LevelPlay& play) {
    const int actions = play.controller().fieldActions().factory().actionsInUse();
    if (actions > 0)
        return std::to_string(actions) + " actions are still in use";
    if (play.controller().getGameCommandsMap()->queueCommandsLength() > 0)
        return "a command waits behind the player's move";
    return play.clock().waiting() > 0 ? "something waits on the clock" : "";
}

std::string findBrokenRule(LevelPlay& play) {
    for (const auto check : {checkGems, checkRest, checkLinks, checkMoves})
        if (std::string broken = check(play.board()); !broken.empty())
            return broken;
    return checkLeftovers(play);
}
