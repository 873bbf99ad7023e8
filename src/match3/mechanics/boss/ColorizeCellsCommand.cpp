#include "match3/mechanics/boss/ColorizeCellsCommand.h"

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

// First those of a move that the player could make, then any.
std::vector<GemPtr> ColorizeCellsCommand::findNeededGems(std::vector<int>& needed) {
    std::vector<GemPtr> others;
    const auto need = [&](int type, int subType) {
        needed.push_back(type);
        std::ranges::move(fieldUtils().getGemsByTypeSubtype(type, subType), std::back_inserter(others));
    };
    for (const ObjectivePtr& objective : board().objectives())
        need(objective->type(), objective->subType());
    // A boss stands for goals of its own.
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

std::vector<int> ColorizeCellsCommand::findColors(const std::vector<int>& needed) {
    const std::vector<double>& chances = board().chances();
    std::vector<int> colors;
    for (int color = 0; color < GemTypes::COLOR_COUNT; ++color)
        if (std::ranges::find(needed, color) == needed.end() &&
            (color >= static_cast<int>(chances.size()) || chances[color] != 0))
            colors.push_back(color);
    return colors;
}

// A colour that makes no match, where there is one.
void ColorizeCellsCommand::colorizeGem(BaseGemModel& gem, std::vector<int> colors) {
    board().random().shuffle(colors);
    for (const int color : colors) {
        gem.setType(color);
        if (!fieldUtils().isInLine(*fieldUtils().getCellByEntity(gem)))
            break;
    }
    gem.changeColor(gem.type());
}
