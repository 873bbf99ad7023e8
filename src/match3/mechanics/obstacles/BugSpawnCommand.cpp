/*
 * Recounts the bugs on the board, advances the spawn rule by one countdown, and then turns
 * randomly ordered candidates into bugs for as long as the rule asks for more. Without a
 * generator, a rule or its permission to spawn, nothing changes.
 */
#include "match3/mechanics/obstacles/BugSpawnCommand.h"

#include "match3/board/gems/GemModelGenerator.h"

// The cell must hold a gem, as it is read unchecked.
static bool canBecomeBug(const CellModel& cell) {
    const BaseGemModel& gem = *cell.gem();
    return cell.spawnType() == SpawnCellType::BUG && GemTypes::isTrueColorType(gem.type()) &&
           gem.count() <= 0 && !cell.hasBlockMatchFeature();
}

bool BugSpawnCommand::spawnBugs() {
    SpawnSetting* rule =
        board().hasGemModelGenerator() ? board().gemModelGenerator().bugSpawnSettings() : nullptr;
    if (!rule || !rule->canSpawnDrop)
        return false;

    rule->count = 0;
    std::vector<GemPtr> candidates;
    for (const CellModel* cell : board().cells()) {
        if (!cell->gem())
            continue;
        if (cell->gem()->subType() == GemSubType::BUG)
            ++rule->count;
        else if (canBecomeBug(*cell))
            candidates.push_back(cell->gemPtr());
    }
    rule->countdown();
    board().random().shuffle(candidates);

    bool born = false;
    for (const GemPtr& gem : candidates) {
        // Asked again before each birth, because the reset counter and the raised count can change
        // the answer.
        if (!rule->isPeriodToSpawn())
            break;
        gem->isHasLabel = false;
        gem->removeLabel();
        gem->setSubType(GemSubType::BUG);
        if (view())
            view()->gemChanged(gem);
        rule->resetCounter();
        ++rule->count;
        born = true;
    }
    return born;
}
