// Events of the board that nothing in the game says.
#pragma once

#include "match3/board/BoardEvents.h"

namespace BaseGameFieldEvent {

// Names further board events as compile-time constants, grouped in namespaces by what they
// concern, and adds some callback names as bare strings. Nothing is sent or heard here; a sender
// and its listeners meet by using the same constant.
inline constexpr Event<> RESTART_GAME{"RESTART_GAME"};
inline constexpr Event<> BOOSTER_SELECTED{"gameField.BOOSTER_SELECTED"};
inline constexpr Event<> LEVEL_PREVIEW_COMPLETE{"LEVEL_PREVIEW_COMPLETE"};
inline constexpr Event<> MOVE_LONG_FIELD_COMPLETE{"MOVE_LONG_FIELD_COMPLETE"};

}

namespace GameFieldEvent {

inline constexpr Event<> GAME_FIELD_CELL_TYPE_CHANGE{"GameFieldEvent.cell.typeChange"};
inline constexpr Event<> GAME_FIELD_GEM_REMOVED{"GameFieldEvent.gem.removed"};
inline constexpr Event<> GAME_FIELD_CELL_FEATURE_ADDED{"GameFieldEvent.cellFeature.added"};
inline constexpr Event<> GAME_FIELD_CELL_FEATURE_REMOVED{"GameFieldEvent.cellFeature.removed"};
inline constexpr Event<> GAME_FIELD_ENTITY_TYPE_CHANGE{"GameFieldEvent.gem.typeChange"};
// A copy of the constant above, so both carry the name "GameFieldEvent.gem.typeChange", and the
// name does not tell a change of subtype from one of type.
inline constexpr Event<> GAME_FIELD_ENTITY_SUBTYPE_CHANGE = GAME_FIELD_ENTITY_TYPE_CHANGE;
inline constexpr Event<> GAME_FIELD_ENTITY_POSITION_CHANGE{"GameFieldEvent.gem.positionChange"};
inline constexpr Event<> GAME_FIELD_ENTITY_BONUS_CHANGE{"GameFieldEvent.gem.bonusChange"};

}

namespace CellFeatureEvent {

// Unlike the other events here it carries a payload, a bare pointer that gives the listener no
// ownership of the feature.
inline constexpr Event<CellFeatureModel*> CREATION_COMPLETE{"CellFeatureEvent.creationComplete"};

}

namespace GemEvent {

inline constexpr Event<> ANIMATION_COMPLETE{"GemEvent.animationComplete"};
inline constexpr Event<> SHOW{"GemEvent.show"};
inline constexpr Event<> HIDE{"GemEvent.hide"};

}

// The names of moments of which no animation tells an `AnimatorCallbackManager`.
namespace SpareCallbacks {

// These are C strings, so compare their text; `==` between two pointers compares addresses.
inline constexpr const char* REQUIREMENT_COMPLETE = "requirementCompleteCallback";
inline constexpr const char* COMBINATION_FLY_COMPLETE = "combinationFlyCompleteCallback";
inline constexpr const char* COMBINATION_PLAY_BEGIN = "combinationPlayBeginCallback";
inline constexpr const char* RESIZE_COMPLETE = "resizeComplete";

}
