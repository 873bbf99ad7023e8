// How a board gets its first gems: those that the level names, then random ones that leave a move and no
// match.
#include "match3/board/GameFieldModel.h"
#include "match3/board/gems/GemModelGenerator.h"
#include "match3/board/gems/JXGemModel.h"
#include "match3/board/machinery/LongField.h"
#include "match3/board/machinery/PlatformsModel.h"

#include <algorithm>
#include <chrono>

// The last random fill stays, whatever it is.
static constexpr int MAX_ITERATIONS_FILL_RANDOM = 10;

void GameFieldModel::addCellEntityModelGenerator() {
    _context.info("[GameFieldModel] addCellEntityModelGenerator :: Level: " + std::to_string(_level->id));
    _generator = std::make_unique<GemModelGenerator>(*this);
    _generator->init();
    updateInitGems(_level->screens.front().gems);
}

void GameFieldModel::updateGemGenerator() {
    if (_generator)
        _generator->init();
}

void GameFieldModel::updateInitGems(std::span<const std::optional<GemRecord>> gems) {
    _platforms->syncFlyingSettingsWithCells();
    if (!_generator)
        return;
    std::vector<CellModel*> toFill;
    for (size_t i = 0; i < gems.size() && i < cells().size(); ++i) {
        CellModel* cell = cells()[i];
        const std::optional<GemRecord>& record = gems[i];
        if (!record || !cell->ableToContain() || cell->gem())
            continue;
        const bool open =
            record->type == GemTypes::HAS_NO_GEM_TYPE || record->type == GemTypes::DEFAULT_GEM_TYPE;
        if (open && cell->spawnType() == SpawnCellType::SPAWN_EMPTY)
            continue;
        GemPtr gem = _generator->generateByData(*record);
        if (!gem)
            continue;
        if (gem->type() == GemTypes::HAS_NO_COLOR || hasEntityType(gem->type()))
            cell->setGem(std::move(gem));
        else
            toFill.push_back(cell);
    }

    using Time = std::chrono::steady_clock;
    const Time::time_point start = Time::now();
    bool isGood = toFill.empty();
    for (int attempt = 0; attempt < MAX_ITERATIONS_FILL_RANDOM && !isGood; ++attempt) {
        _context.info("[GameFieldModel] fillInitGems :: START :: " + std::to_string(attempt) + " " +
                      std::to_string(toFill.size()));
        fillGemsToRandom(toFill);
        isGood = !_fieldUtils.hasLine() && _fieldUtils.hasSwap();
        _context.info("[GameFieldModel] fillInitGems :: END :: " +
                      std::to_string((Time::now() - start) / std::chrono::milliseconds(1)));
    }
    for (CellModel* cell : toFill) {
        if (cell->spawnType() != SpawnCellType::LABEL_AT_START || !cell->gem())
            continue;
        cell->gem()->appendLabel();
        cell->setSpawnType(SpawnCellType::HAS_NO_SPAWN);
    }
}

// Two colours in a checkerboard never line up; more are drawn until none does.
void GameFieldModel::fillGemsToRandom(const std::vector<CellModel*>& toFill) {
    const std::vector<int>& colors = _generator->enabledColors();
    for (CellModel* cell : toFill) {
        int color = colors.front();
        if (colors.size() == 2)
            color = colors[(cell->row() + cell->column()) % 2];
        else if (colors.size() > 2)
            color = drawFittingColor(*cell);
        cell->setGem(_generator->generateByType(color));
        if (auto* gem = dynamic_cast<JXGemModel*>(cell->gem()))
            gem->startOn(cell->spawnType());
    }
}

int GameFieldModel::drawFittingColor(CellModel& cell) {
    const int spawn = cell.spawnType();
    const bool labelled =
        spawn >= SpawnCellType::LABEL_AT_START && spawn <= SpawnCellType::LABEL_AT_START_TWO;
    const auto fits = [&](int color) {
        return !(labelled && GemTypes::isButterflyType(color)) &&
               !_fieldUtils.hasComboAroundCell(cell, color, true);
    };
    const std::optional<int> color = _generator->drawFittingColor(fits);
    return color ? *color : _generator->getRandomChanceFromElementsEnabled();
}

void GameFieldModel::fillStartBonusGems(std::vector<StartGemBonusVO>& bonuses) {
    std::vector<CellModel*> shuffled(cells().begin(), cells().end());
    random().shuffle(shuffled);
    for (CellModel* cell : shuffled) {
        BaseGemModel* gem = cell->gem();
        if (!gem || cell->hasBlockGemFeature() || !GemTypes::isTrueColorType(gem->type()) ||
            gem->subType() != GemSubType::SIMPLE || gem->count() != -1)
            continue;
        const auto bonus =
            std::ranges::find_if(bonuses, [](const StartGemBonusVO& one) { return one.count > 0; });
        if (bonus == bonuses.end())
            return;
        gem->setSubType(bonus->type);
        --bonus->count;
    }
}

bool GameFieldModel::checkIsPredefinedGem(const BaseGemModel& gem) const {
    if (!_fieldUtils.getCellByEntity(gem))
        return false;
    const std::optional<GemRecord>& record =
        _level->screens.front().gems[static_cast<size_t>(gem.row()) * columnCount() + gem.column()];
    return record && record->type != GemTypes::DEFAULT_GEM_TYPE;
}
