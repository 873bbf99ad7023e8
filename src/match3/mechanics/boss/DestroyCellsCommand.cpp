/*
 * Turns randomly chosen cells into holes, up to the skill's count. The candidates are filtered
 * first, then shuffled and cut to size, and removeCell empties the chosen ones. The board's links
 * are refreshed once, after the last removal, and the command completes within the same call.
 */
#include "match3/mechanics/boss/DestroyCellsCommand.h"

#include "match3/board/machinery/PlatformsModel.h"

#include <algorithm>

// Judges the gem alone; the conditions on its cell are in executeExt. The listed types are refused
// whatever their flags say.
static bool canBeLost(const BaseGemModel& gem) {
    switch (gem.type()) {
    case GemTypes::COCOON:
    case GemTypes::PIZZA:
    case GemTypes::BASKET:
    case GemTypes::DOOR_BUTTON_TYPE:
    case GemTypes::DOOR_MULTI_BUTTON_TYPE:
        return false;
    }
    return !gem.indestructible && !gem.isPainter() && !GemTypes::isButterflyType(gem.type());
}

void DestroyCellsCommand::executeExt() {
    const std::vector<CellPosition>& spared = bossSkillInfo.cells;
    std::vector<CellModel*> cells;
    for (CellModel* cell : board().cells())
        if (cell->canMatch() && canBeLost(*cell->gem()) && !cell->isInClosedByDoorsArea() &&
            !board().platformsModel().isCellIsMaster(*cell) &&
            std::ranges::find(spared, cell->position()) == spared.end())
            cells.push_back(cell);
    if (!cells.empty())
        board().context().write(LogLevel::Log, LOG,
                                "DestroyCellsCommand::lockRandomCell short list of cell, length " +
                                    std::to_string(cells.size()));
    board().random().shuffle(cells);
    // A negative count becomes 0 before the cast, which would otherwise turn it into a huge number
    // and keep all candidates. With 3 candidates and a count of 5, all 3 go.
    cells.resize(std::min(cells.size(), static_cast<size_t>(std::max(bossSkillInfo.count, 0))));
    for (CellModel* cell : cells)
        removeCell(*cell);
    if (!cells.empty())
        board().refreshLinks();
    commandComplete();
}

void DestroyCellsCommand::removeCell(CellModel& cell) {
    board().platformsModel().removeCell(cell);
    // The loop walks a copy, since removeFeature takes entries from the cell while it runs.
    const std::vector<FeaturePtr> features(cell.getFeatures().begin(), cell.getFeatures().end());
    for (const FeaturePtr& feature : features) {
        // A part of a tracery counts as clean, so that the rest of its picture can still be finished.
        feature->setCount(feature->type() == CellFeatureTypes::TRACERY ? 1 : 0);
        cell.removeFeature(*feature);
        feature->destroy();
    }
    // Taken before destroy(), so that the view can still be given the gem that the cell held.
    const GemPtr gem = cell.gemPtr();
    cell.destroy();
    if (!view())
        return;
    view()->gemRemoved(gem);
    view()->cellChanged(cell);
}
