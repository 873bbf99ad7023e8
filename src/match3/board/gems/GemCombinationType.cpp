#include "match3/board/gems/GemCombinationType.h"

int GemCombinationType::subTypeFromConfig(int code) {
    switch (code) {
    case 0:
        return getType(MATCH_3LINE).rewardType;
    case 2:
        return getType(MATCH_4LINE_V).rewardType;
    case 3:
        return getType(MATCH_4LINE_H).rewardType;
    case 4:
        return getType(MATCH_T).rewardType;
    case 5:
        return getType(MATCH_L).rewardType;
    case 6:
        return getType(MATCH_5LINE).rewardType;
    case 12:
        return getType(MATCH_4SQUARE).rewardType;
    default:
        return code;
    }
}
