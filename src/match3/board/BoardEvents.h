// What happens on a board, for whoever shows, scores or explains it.
#pragma once

#include "platform/basics/Event.h"

class BaseGemModel;
class CellFeatureModel;
class CellModel;

// Said by the board.
namespace BaseGameFieldEvent {

inline constexpr Event<> GAME_IS_LOST{"GAME_IS_LOST"};
inline constexpr Event<> GAME_IS_WON{"GAME_IS_WON"};
inline constexpr Event<> GAME_NO_COMBINATIONS{"GAME_NO_COMBINATIONS"};
inline constexpr Event<> MATCHED_COMBINATION{"matchedCombination"};
inline constexpr Event<> GAME_COUNT_UI_UPDATE{"GAME_COUNT_UI_UPDATE"};   // also said by an objective
inline constexpr Event<> GAME_OBJECTIVE_CHANGE{"GAME_OBJECTIVE_CHANGE"}; // said by an objective
inline constexpr Event<> GAME_TOTALOBJECTIVE_CHANGE{"GAME_TOTALOBJECTIVE_CHANGE"};
inline constexpr Event<> GAME_ALL_OBJECTIVES_CHANGE_BY_LONG_FIELD{"GAME_ALL_OBJECTIVES_CHANGE_BY_LONG_FIELD"};
inline constexpr Event<> GAME_SESSION_OVER{"gameSessionOver"}; // nobody plays on this board any more
inline constexpr Event<> GAME_BOOSTER_USE_COMPLETE{"GAME_BOOSTER_USE_COMPLETE"};
inline constexpr Event<> CASCADE_BEGIN{"cascadeBegin"};
inline constexpr Event<> CASCADE_COMPLETE{"cascadeComplete"};
inline constexpr Event<> START_COOLZUNT{"coolzuntStart"};
inline constexpr Event<> PLATFORM_FLY_BEGIN{"platformFlyBegin"};
inline constexpr Event<> PLATFORM_FLY_COMPLETE{"platformFlyComplete"};
inline constexpr Event<CellModel*> CELL_SELECTED{"gameField.CELL_SELECTED"};
inline constexpr Event<> ENABLE_TOUCHES{"enableTouches"};

struct OpenDoors {
    int color;
    bool isMultiButton;
};
inline constexpr Event<OpenDoors> OPEN_DOORS{"OPEN_DOORS"}; // said by a door button

}

// Said by the gem generator.
namespace GameFieldEvent {

struct Added {
    CellModel* cell;
    const std::shared_ptr<BaseGemModel>& gem;
};
inline constexpr Event<Added> GAME_FIELD_GEM_ADDED{"GameFieldEvent.gem.added"};

}

// Said by a cell.
namespace CellEvent {

inline constexpr Event<> CELL_COMES_INTO_CLOSED_AREA{"CellEvent.cellComesIntoClosedArea"};
inline constexpr Event<> CELL_LEAVES_CLOSED_AREA{"CellEvent.cellLeavesClosedArea"};

}

// Said by a cell feature.
namespace CellFeatureEvent {

inline constexpr Event<CellFeatureModel*> DESTROY_COMPLETE{"CellFeatureEvent.destroyComplete"};
inline constexpr Event<CellFeatureModel*> COUNT_CHANGED{"CellFeatureEvent.countChanged"};
inline constexpr Event<CellFeatureModel*> TOTAL_CHANGED{"CellFeatureEvent.totalChanged"};
inline constexpr Event<> DOOR_WAS_OPENED{"CellFeatureEvent.doorWasOpened"};
inline constexpr Event<> DOOR_WAS_CLOSED{"CellFeatureEvent.doorWasClosed"};

}

// Said by a gem, or by a pizza part to the other parts.
namespace GemEvent {

struct PizzaCount {
    int group;
    int type;
    int index;
};
inline constexpr Event<PizzaCount> PIZZA_COUNT_CHANGE{"GemEvent.pizzaCountChange"};
inline constexpr Event<> PIZZA_ROTATE{"GemEvent.pizzaRotate"};
inline constexpr Event<int> PIZZA_COLLECT{"GemEvent.pizzaCollect"}; // with the group
inline constexpr Event<> COUNT_CHANGE{"GemEvent.countChange"};
inline constexpr Event<> TIMER_CHANGE{"GemEvent.timerChange"};
inline constexpr Event<int> COLOR_CHANGE{"GemEvent.colorChange"};
inline constexpr Event<> CELL_FEATURE_AFFECT_CAHNGE{"GemEvent.cellFeatureAffectChange"};
inline constexpr Event<> TIME_BONUS_CHANGE{"GemEvent.timeBonusChange"};
inline constexpr Event<> DOOR_COLOR_CHANGE{"GemEvent.doorColorChange"};

}

// Said by a booster's or a hero's command.
namespace BoosterEvent {

inline constexpr Event<> TARGET{"BoosterEvent.target"};
inline constexpr Event<> APPLY{"BoosterEvent.apply"};
inline constexpr Event<> FINISH{"BoosterEvent.finish"};
inline constexpr Event<> CANCEL{"BoosterEvent.cancel"};
inline constexpr Event<> DESTROYED{"BoosterEvent.destroyed"};
inline constexpr Event<> TARGET_IS_LOST{"BoosterEvent.targetIsLost"};

}

// Said by the boss.
namespace BossEvent {

inline constexpr Event<> COOLDOWN_CHANGED{"bossCooldownChanged"};
inline constexpr Event<> COOLDOWN_LIMIT_CHANGED{"bossCooldownLimitChanged"};
inline constexpr Event<> DAMAGE_CHANGE{"bossDamageChange"};
inline constexpr Event<> HEALTH_ADDED{"bossHealthAdded"};

}
