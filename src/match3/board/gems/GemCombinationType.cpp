/*
 * Gives combinations their names and turns the numbers used in levels into shapes and gem
 * subtypes.
 */
#include "match3/board/gems/GemCombinationType.h"

#include "match3/board/BoardContext.h"

const char* GemCombinationType::getCombinationTypeName(int type, const BoardContext& context) {
    // A missing type is only logged. The lookup below then gives the record of no combination, so
    // there is a name in either case.
    if (!context.combinationTypes.isRegistered(type))
        context.write(LogLevel::Info, "GemCombinationTypeDictionary",
                      "[GemCombinationTypeDictionary] getType() : no combination registered to this type : " +
                          std::to_string(type));
    return context.combinationTypes.getType(type).name;
}

int GemCombinationType::translateOldMatchType(int code) {
    switch (code) {
    case 0:
        return MATCH_3LINE;
    case 2:
        return MATCH_4LINE_V;
    case 3:
        return MATCH_4LINE_H;
    case 4:
        return MATCH_T;
    case 5:
        return MATCH_L;
    case 6:
        return MATCH_5LINE;
    case 12:
        return MATCH_4SQUARE;
    default:
        return NO_COMBINATION;
    }
}

int GemCombinationType::subTypeFromConfig(int code) {
    const int shape = translateOldMatchType(code);
    // Code 2 is MATCH_4LINE_V, whose reward is H_BOMB; code 1 is no shape and comes back
    // unchanged.
    return shape == NO_COMBINATION ? code : getType(shape).rewardType;
}
