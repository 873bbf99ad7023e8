/*
 * Lays the level's own gems first and notes in `_leftToChance` the cells whose recorded type the
 * level lacks. Those cells are then drawn again in each attempt, until the board has a swap and no
 * match or the attempts run out. The list is not emptied afterwards, so a second fill by the same
 * object would draw these cells again.
 */
#include "match3/board/BoardFill.h"

#include "match3/board/gems/GemModelGenerator.h"

#include <chrono>

void BoardFill::fillInitGems(std::span<const std::optional<GemRecord>> gems) {
    for (size_t i = 0; i < gems.size() && i < _board.cells().size(); ++i)
        if (CellModel& cell = *_board.cells()[i]; gems[i] && cell.ableToContain() && !cell.gem())
            placeGem(cell, *gems[i]);
    if (!_leftToChance.empty())
        fillUntilPlayable();

    // Labels wait until the drawing is over, because each attempt puts new gems into these cells
    // and a label given earlier would go with the old one.
    for (CellModel* cell : _leftToChance)
        if (cell->spawnType() == SpawnCellType::LABEL_AT_START) {
            cell->gem()->appendLabel();
            cell->setSpawnType(SpawnCellType::HAS_NO_SPAWN);
        }
}

// A gem of a type that the level does not have leaves its cell to chance.
void BoardFill::placeGem(CellModel& cell, const GemRecord& record) {
    // Such a cell stays empty and is not left to chance either.
    if (record.type == GemTypes::DEFAULT_GEM_TYPE && cell.spawnType() == SpawnCellType::SPAWN_EMPTY)
        return;
    GemPtr gem = _generator.generateByData(record);
    if (!gem)
        return;
    if (gem->type() == GemTypes::HAS_NO_COLOR || _board.hasEntityType(gem->type()))
        cell.putGem(std::move(gem));
    else
        _leftToChance.push_back(&cell);
}

void BoardFill::fillUntilPlayable() {
    using Time = std::chrono::steady_clock;
    const Time::time_point start = Time::now();
    bool isPlayable = false;
    for (int attempt = 0; attempt < MAX_ITERATIONS_FILL_RANDOM && !isPlayable; ++attempt) {
        _board.context().info("[GameFieldModel] fillInitGems :: START :: " + std::to_string(attempt) + " " +
                              std::to_string(_leftToChance.size()));
        fillGemsToRandom();
        // A match that `hasLine` finds among the level's own gems alone outlasts every redraw, so
        // all the attempts are then used up.
        isPlayable = !_board.fieldUtils().hasLine() && _board.fieldUtils().hasSwap();
        _board.context().info("[GameFieldModel] fillInitGems :: END :: " +
                              std::to_string((Time::now() - start) / std::chrono::milliseconds(1)));
    }
}

void BoardFill::fillGemsToRandom() {
    for (CellModel* cell : _leftToChance) {
        cell->putGem(_generator.generateByType(drawColor(*cell)));
        _board.gemOptions().startGem(*cell->gem(), cell->spawnType());
    }
}

// Two colours in a checkerboard never line up; more are drawn until one does not.
int BoardFill::drawColor(const CellModel& cell) {
    // With two colours, row 3 and column 4 give 7 % 2 = 1, and the four cells beside it give 0.
    const std::vector<int>& colors = _generator.enabledColors();
    if (colors.size() <= 2)
        return colors[(cell.row() + cell.column()) % colors.size()];
    // This is a range of ids, so any spawn type numbered between the two counts as labelled.
    const bool isLabelled = cell.spawnType() >= SpawnCellType::LABEL_AT_START &&
                            cell.spawnType() <= SpawnCellType::LABEL_AT_START_TWO;
    return _generator.drawFittingColorOrAny([&](int color) {
        // Doors are ignored, as otherwise a cell in a closed area would accept a colour that lines
        // up.
        return !(isLabelled && GemTypes::isButterflyType(color)) &&
               !_board.fieldUtils().hasComboAroundCell(cell, color, true);
    });
}
