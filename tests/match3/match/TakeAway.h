// Searches a board once and takes away what was found, as a turn does, without anything falling.
#pragma once

#include "match3/board/level/TextBoard.h"
#include "match3/match/CombinationsModel.h"

#include <algorithm>

inline void takeAway(GameFieldModel& board, const GemCombinationModel& combination) {
    for (const auto& blast : combination.subCombinations())
        takeAway(board, *blast);
    for (const GemPtr& gem : combination.gems()) {
        CellModel* cell = board.fieldUtils().getCellByEntity(*gem);
        // What went off left with its blast, or stays for another one.
        if (std::ranges::any_of(combination.subCombinations(),
                                [&](const auto& blast) { return blast->initiatorOfCombination() == gem; }))
            continue;
        if (gem->reservedColor() != GemTypes::HAS_NO_COLOR)
            gem->changeColor(gem->reservedColor());
        else if (!std::exchange(gem->isElementCounterDecreased, false) && cell->gemPtr() == gem)
            cell->clearGem();
    }
    const GemPtr& special = combination.initiatorOfCombination();
    const bool isButterfly = special && GemTypes::isButterflyType(special->type());
    if (special && combination.type() != GemCombinationType::MATCH_SINGLE &&
        (combination.isConvertionType() || isButterfly))
        board.fieldUtils().getCellByEntity(*special)->putGem(special);
}

// The types of the combinations in their order, each with its blasts in brackets.
inline std::string types(const auto& combinations) {
    std::string text;
    for (const auto& combination : combinations) {
        text += (text.empty() ? "" : " ") + std::to_string(combination->type());
        if (!combination->subCombinations().empty())
            text += "(" + types(combination->subCombinations()) + ")";
    }
    return text;
}

inline std::string searchOnce(GameFieldModel& board, CombinationsModel& combinations) {
    combinations.searchCombinations();
    std::string found = types(combinations.currentCombinations());
    for (const auto& combination : combinations.currentCombinations())
        takeAway(board, *combination);
    combinations.clearCurrentCombinations();
    for (CellModel* cell : board.cells())
        if (cell->gem())
            cell->gem()->canMatchRightNow = true;
    return found;
}
