// The rest of the board's tables: what could be asked of its numbers, although nothing in the game does.
#pragma once

#include "match3/board/gems/GemCombinationType.h"

namespace GemCombinationType {

inline constexpr int COMBINATIONS[] = {MATCH_4LINE_H, MATCH_4LINE_V, MATCH_T,
                                       MATCH_L,       MATCH_5LINE,   MATCH_4SQUARE};
constexpr bool isSingleMatch(int type) {
    return type == MATCH_SINGLE;
}
constexpr bool isInteractive(int type) {
    return type == MATCH_5LINE || type == MATCH_4SQUARE;
}
// The number, the name and the reward of the type's record.
inline std::string toString(int type) {
    const Record& record = getType(type);
    return "[" + std::to_string(Dictionary().isRegistered(type) ? type : NO_COMBINATION) + ":" + record.name +
           ":" + std::to_string(record.rewardType) + "]";
}

}

namespace SorvanithGemTypes {

// The colour of an old level's timer bomb, and that of a label; -1 for every other type.
constexpr int getBombColor(int type) {
    return GemTypes::isOldBombType(type) ? GemTypes::getTimerBombColor(type) : -1;
}
constexpr int getLabelColor(int type) {
    return GemTypes::isLabelType(type) ? type - GemTypes::LABEL_ELEMENT_TYPE : -1;
}
constexpr bool isThornElement(int type) {
    return type == 21 || type == 22;
}

}
