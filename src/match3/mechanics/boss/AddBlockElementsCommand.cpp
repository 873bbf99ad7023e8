/*
 * Picks cells for the boss's blockers and puts the blockers there at once, completing within the
 * same call. What the skill info holds decides how `chooseCells` goes about it: anywhere on the
 * board, among named cells, or as a shape. Each way passes its cells through `validOf`, so
 * `addBlock` can rely on a gem being there. Places found for a shape are kept in `bossSkillInfo`
 * and checked against the board again before use.
 */
#include "match3/mechanics/boss/AddBlockElementsCommand.h"

#include "match3/mechanics/BoardChanges.h"

#include <algorithm>
#include <limits>

using namespace BossConstants;

void AddBlockElementsCommand::executeExt() {
    for (CellModel* cell : chooseCells())
        addBlock(*cell);
    commandComplete();
}

// Skills that are not listed get no cell, which is why `addBlock` can take whatever its switch
// leaves over for a timer bomb.
bool AddBlockElementsCommand::isValid(const CellModel& cell) const {
    const BaseGemModel* gem = cell.gem();
    if (!gem || cell.isInClosedByDoorsArea())
        return false;
    const int type = gem->type();
    // Asked for bombs and thorns only; reeds and stones may also go where the gem cannot move.
    const bool free = cell.hasMovableEntity() && !gem->affectedByCellFeature();
    const bool blocker = gem->isPatch() || type == GemTypes::REED_GENERATOR || type == GemTypes::WITCH_GUN ||
                         type == GemTypes::COCOON;
    const bool simple = gem->subType() == GemSubType::SIMPLE && !blocker && type != GemTypes::GUN;
    switch (bossSkillInfo.skillId) {
    case BOMB_BLOCKER_SKILL:
        return free && GemTypes::isTrueColorType(type) && !gem->isBomb();
    case THORN_BLOCKER_SKILL:
        return free && simple && !GemTypes::isButterflyType(type);
    case REED_BLOCKER_SKILL:
        return simple && !gem->isElementToCollect() && type != GemTypes::BUTTERFLY_3 &&
               !cell.hasBlockGemFeature();
    case STONE_BLOCKER_SKILL:
        return !blocker && !gem->isBomb() && !gem->isPainter() && !cell.hasBlockGemFeature();
    }
    return false;
}

// A level names no cells, the cells to choose from, or a shape to put somewhere as a whole.
std::vector<CellModel*> AddBlockElementsCommand::chooseCells() {
    if (!isBlockerSkills(bossSkillInfo.skillId))
        return {};
    const int count = bossSkillInfo.count;
    // Here a count of 0 still means one blocker; with named cells it means a shape, except for
    // bombs.
    if (bossSkillInfo.cells.empty())
        return drawAnywhere(std::max(count, 1));
    const std::vector<CellModel*> named = cellsOf(bossSkillInfo.cells);
    // Bombs go to all the named cells that can take one, whatever the count.
    if (bossSkillInfo.skillId == BOMB_BLOCKER_SKILL)
        return validOf(named);
    if (count <= 0)
        return drawPlacement();

    // Gems without layers come first, then those that can take more.
    const auto among = [&](int from, int to) {
        std::vector<CellModel*> cells;
        std::ranges::copy_if(named, std::back_inserter(cells), [&](const CellModel* cell) {
            return cell->gem() && cell->gem()->count() >= from && cell->gem()->count() < to;
        });
        return cells;
    };
    // With 3 gradations, gems with a count of 0 or less come first, and then those with 1 or 2.
    // Where there are neither, all the named cells take part.
    std::vector<CellModel*> cells = among(std::numeric_limits<int>::min(), 1);
    if (cells.empty())
        cells = among(1, bossSkillInfo.gradations);
    return draw(cells.empty() ? named : cells, count);
}

std::vector<CellModel*> AddBlockElementsCommand::cellsOf(const std::vector<CellPosition>& places) const {
    std::vector<CellModel*> cells;
    for (const CellPosition place : places)
        if (CellModel* cell = fieldUtils().getCellAt(place))
            cells.push_back(cell);
    return cells;
}

// A cell that is named twice gets one blocker.
std::vector<CellModel*> AddBlockElementsCommand::validOf(std::span<CellModel* const> cells) const {
    std::vector<CellModel*> valid;
    for (CellModel* cell : cells)
        if (isValid(*cell) && std::ranges::count(valid, cell) == 0)
            valid.push_back(cell);
    return valid;
}

// Filters before it shuffles, so that no draw is spent on a cell that cannot take the blocker; the
// result is shorter where too few can. A negative `count` would turn huge in the cast, but both
// callers pass at least 1.
std::vector<CellModel*> AddBlockElementsCommand::draw(std::span<CellModel* const> candidates, int count) {
    std::vector<CellModel*> cells = validOf(candidates);
    board().random().shuffle(cells);
    cells.resize(std::min(cells.size(), static_cast<size_t>(count)));
    return cells;
}

// Bombs go to different cells. The other blockers draw each cell by itself, and one that is drawn twice
// counts once.
std::vector<CellModel*> AddBlockElementsCommand::drawAnywhere(int count) {
    if (bossSkillInfo.skillId == BOMB_BLOCKER_SKILL)
        return draw(board().cells(), count);
    const std::vector<CellModel*> valid = validOf(board().cells());
    std::vector<CellModel*> drawn;
    // A repeat uses up a draw too: three draws that hit A, B and A give two blockers. With no
    // valid cell the size test fails at once, so no random index into an empty list is asked for.
    for (int left = count; left > 0 && drawn.size() < valid.size(); --left)
        if (CellModel* cell = valid[board().random().below(static_cast<int>(valid.size()))];
            std::ranges::count(drawn, cell) == 0)
            drawn.push_back(cell);
    return drawn;
}

std::vector<CellModel*> AddBlockElementsCommand::drawPlacement() {
    // A reference, so that the places which `findPlacements` adds are seen below.
    std::vector<std::vector<CellPosition>>& places = bossSkillInfo.positions;
    if (places.empty())
        findPlacements();
    // The board may have changed since they were found.
    std::vector<std::vector<CellModel*>> open;
    for (const std::vector<CellPosition>& place : places)
        if (std::vector<CellModel*> cells = cellsOf(place);
            std::ranges::all_of(cells, [](const CellModel* cell) {
                return cell->ableToContain() && !cell->isInClosedByDoorsArea();
            }))
            open.push_back(std::move(cells));
    if (open.empty()) {
        board().context().write(LogLevel::Warning, LOG, "Boss Blocker Skill position is null!");
        return {};
    }
    // Cells of the chosen place that cannot take the blocker are left out, so the shape may come
    // out with gaps.
    return validOf(open[board().random().below(static_cast<int>(open.size()))]);
}

// A fixed shape stays where the level has it. Others go wherever they fit, but not past a hole or a door on
// their left or above them.
void AddBlockElementsCommand::findPlacements() {
    const std::vector<CellPosition>& shape = bossSkillInfo.cells;
    const auto tryAt = [&](CellPosition offset) {
        std::vector<CellPosition> place = shape;
        for (CellPosition& position : place)
            position = position + offset;
        // One position that is off the board, cannot contain anything or has no gem rules out the
        // whole place.
        if (std::ranges::all_of(place, [&](CellPosition position) {
                const CellModel* cell = fieldUtils().getCellAt(position);
                return cell && cell->ableToContain() && cell->gem();
            }))
            bossSkillInfo.positions.push_back(std::move(place));
    };
    if (bossSkillInfo.fixed)
        return tryAt({});

    // The upper left corner of the box around the shape, which need not be one of its own cells.
    // `front` needs a shape that is not empty; `chooseCells` has seen to that.
    CellPosition corner = shape.front();
    for (const CellPosition position : shape)
        corner = {std::min(corner.row, position.row), std::min(corner.column, position.column)};
    if (!fieldUtils().getCellAt(corner))
        return;
    // Counts how many cells the corner can move in one direction before the board's edge, a hole
    // or a closed door stops it.
    const auto room = [&](int side) {
        int count = 0;
        for (const CellModel* cell = fieldUtils().getCellAt(corner);
             (cell = cell->getNeighborAt(side)) && cell->ableToContain() && !cell->isInClosedByDoorsArea();)
            ++count;
        return count;
    };
    const int up = room(DirectionType::UP);
    const int left = room(DirectionType::LEFT);
    // With the corner in row 3 and two free cells above it, the offsets begin at -2, so row 1 is
    // the highest it gets. Offsets that carry the shape over the lower or right edge are turned
    // down by `tryAt`.
    for (int row = 0; row < board().rowCount(); ++row)
        for (int column = 0; column < board().columnCount(); ++column)
            tryAt({row - up, column - left});
}

// Grids and reeds are features added to the cell, so its gem stays; a stone takes the gem's place.
void AddBlockElementsCommand::addBlock(CellModel& cell) {
    switch (bossSkillInfo.skillId) {
    case THORN_BLOCKER_SKILL:
        return BoardChanges::putGrid(session(), cell, bossSkillInfo.gradations);
    case REED_BLOCKER_SKILL:
        return BoardChanges::putReed(session(), cell, cell);
    case STONE_BLOCKER_SKILL:
        return BoardChanges::putStone(session(), cell, bossSkillInfo.gradations);
    }
    // Only the sub-type changes, so the bomb keeps the type of the gem it was.
    BaseGemModel& gem = *cell.gem();
    gem.setSubType(GemSubType::TIMER_BOMB);
    gem.movable = true;
    gem.setTimer(bossSkillInfo.time);
    if (view())
        view()->gemChanged(cell.gemPtr());
}
