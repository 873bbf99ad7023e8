#include "match3/mechanics/boss/ColorizeCellsCommand.h"

#include "match3/board/gems/GemModelGenerator.h"
#include "match3/board/gems/SorvanithGemTypes.h"

#include <algorithm>

void ColorizeCellsCommand::executeExt() {
    std::vector<int> needed;
    std::vector<GemPtr> gems = findNeededGems(needed);
    const std::vector<int> colors = findColors(needed);
    if (!colors.empty())
        for (const GemPtr& gem : gems)
            colorizeGem(*gem, colors);
    commandComplete();
}

// The gems of the hinted move are chosen first, then any others that the player needs.
std::vector<GemPtr> ColorizeCellsCommand::findNeededGems(std::vector<int>& needed) {
    std::vector<GemPtr> others;
    const auto need = [&](int type, int subType) {
        needed.push_back(type);
        std::ranges::move(fieldUtils().getGemsByTypeSubtype(type, subType), std::back_inserter(others));
    };
    for (const ObjectivePtr& objective : board().objectives())
        need(objective->type(), objective->subType());
    // A boss level has no goals: there the player needs the gems that hurt the boss.
    if (const BossLevelModel* boss = board().bossLevelModel(); boss && board().objectives().empty())
        for (const int type : boss->hits())
            need(type, GemSubType::SIMPLE);
    board().random().shuffle(others);

    std::vector<GemPtr> gems;
    const auto choose = [&](const GemPtr& gem) {
        if (static_cast<int>(gems.size()) < bossSkillInfo.count && !GemTypes::isButterflyType(gem->type()) &&
            std::ranges::find(needed, gem->type()) != needed.end() &&
            std::ranges::find(gems, gem) == gems.end())
            gems.push_back(gem);
    };
    std::ranges::for_each(board().availableCombination, choose);
    std::ranges::for_each(others, choose);
    return gems;
}

// The new colours are neither needed by the player nor absent from the level.
std::vector<int> ColorizeCellsCommand::findColors(std::vector<int> excluded) {
    const std::vector<double>& chances = board().chances();
    for (int color = 0; color < static_cast<int>(chances.size()); ++color)
        if (chances[color] == 0)
            excluded.push_back(GemTypes::COLOR_TYPES[color]);
    return SorvanithGemTypes::getColorTypes(excluded);
}

// A colour that makes no match: one of the palette, or else one of the level's. Where every colour makes a
// match, the gem stays as it is.
void ColorizeCellsCommand::colorizeGem(BaseGemModel& gem, std::vector<int> colors) {
    const CellModel& cell = *fieldUtils().getCellByEntity(gem);
    const int original = gem.type();
    const auto takes = [&](int color) {
        gem.setType(color);
        return !fieldUtils().isInMatch(cell);
    };
    board().random().shuffle(colors);
    if (!std::ranges::any_of(colors, takes)) {
        const auto color = board().hasGemModelGenerator()
                               ? board().gemModelGenerator().drawFittingColor(takes)
                               : std::nullopt;
        gem.setType(color.value_or(original));
    }
    gem.changeColor(gem.type());
    if (view() && gem.type() != original)
        view()->gemChanged(cell.gemPtr());
}
