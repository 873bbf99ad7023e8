/*
 * Grows at most two reeds in a run, one from a generator and one from an existing reed. Sources
 * are collected in one pass over the board, a source and its neighbour are chosen for each kind,
 * and only then are the reeds placed.
 */
#include "match3/mechanics/obstacles/ReedGeneratorCommand.h"

#include "match3/mechanics/BoardChanges.h"

// Accepts null, so a `Growth` without a target can be tested like any other.
bool ReedGeneratorCommand::isSpecialElement(const CellModel* cell) {
    if (!cell || !cell->gem() || cell->hasBlockGemFeature())
        return false;
    const BaseGemModel& gem = *cell->gem();
    return gem.type() != GemTypes::BUTTERFLY_3 && !gem.has(GemTypes::KEEPS_REEDS_OFF) &&
           !gem.isElementToCollect() &&
           (gem.subType() == GemSubType::SIMPLE || gem.subType() == GemSubType::BUG);
}

void ReedGeneratorCommand::executeExt() {
    std::vector<CellModel*> reeds;
    std::vector<CellModel*> generators;
    for (CellModel* cell : board().cells()) {
        if (cell->getFeatureByType(CellFeatureTypes::REED_FEATURE_ELEMENT))
            reeds.push_back(cell);
        if (cell->gem() && cell->gem()->type() == GemTypes::REED_GENERATOR)
            generators.push_back(cell);
    }
    // Both choices come before the first reed is placed, so a new reed cannot spread in the run
    // that made it.
    const Growth byGenerator = chooseGrowth(std::move(generators));
    const Growth byReed = chooseGrowth(std::move(reeds));
    const bool generated = createReed(byGenerator);
    // Both may have chosen the same cell.
    const bool spread = createReed(byReed);
    commandComplete(generated || spread);
}

ReedGeneratorCommand::Growth ReedGeneratorCommand::chooseGrowth(std::vector<CellModel*> sources) {
    while (!sources.empty()) {
        const int drawn = board().random().below(static_cast<int>(sources.size()));
        CellModel* from = sources[drawn];
        for (CellModel* neighbor : from->crossNeighbors())
            if (isSpecialElement(neighbor))
                return {from, neighbor};
        // A source without a suitable neighbour is dropped, so three sources need at most three
        // draws.
        sources.erase(sources.begin() + drawn);
    }
    return {};
}

bool ReedGeneratorCommand::createReed(const Growth& growth) {
    // Tested again because the first reed may have changed the cell since it was chosen. An empty
    // choice ends here too.
    if (!isSpecialElement(growth.to))
        return false;
    BoardChanges::putReed(session(), *growth.to, *growth.from);
    return true;
}
