// One visible consequence of a combination; its own consequences follow it. A played combination is a tree.
#pragma once

#include "match3/board/GameFieldModel.h"
#include "match3/board/cells/CellFeatureModel.h"
#include "platform/basics/Json.h"

#include <string>
#include <vector>

namespace FieldActionType {

inline constexpr int DEFAULT = 0;
inline constexpr int MATCH = 1;
inline constexpr int MATCH_TRANSFORM = 2;
inline constexpr int USE_BOOSTER = 3;
inline constexpr int COLLECT_FIELD_ELEMENT = 4;
inline constexpr int DROP_FIELD_ELEMENT = 5;
inline constexpr int TRANSFORM_FIELD_ELEMENT = 6;
inline constexpr int REPLACE_FIELD_ELEMENT = 7;
inline constexpr int ACTIVATE_FIELD_ELEMENT = 8;
inline constexpr int DOWNGRADE_FIELD_ELEMENT = 9;
inline constexpr int UPGRADE_FIELD_ELEMENT = 10;
inline constexpr int RESTORE_FIELD_ELEMENT = 11;
inline constexpr int COLLECT_FIELD_ELEMENT_GRADATION = 12;
inline constexpr int DROP_FIELD_ELEMENT_GRADATION = 13;
inline constexpr int COLLECT_CELL_FEATURE = 14;
inline constexpr int DROP_CELL_FEATURE = 15;
inline constexpr int TRANSFORM_CELL_FEATURE = 16;
inline constexpr int REPLACE_CELL_FEATURE = 17;
inline constexpr int ACTIVATE_CELL_FEATURE = 18;
inline constexpr int DOWNGRADE_CELL_FEATURE = 19;
inline constexpr int UPGRADE_CELL_FEATURE = 20;
inline constexpr int RESTORE_CELL_FEATURE = 21;
inline constexpr int ACTIVATE_H_BOMB = 22;
inline constexpr int ACTIVATE_V_BOMB = 23;
inline constexpr int ACTIVATE_CROSS_BOMB = 24;
inline constexpr int ACTIVATE_X_CROSS_BOMB = 25;
inline constexpr int ACTIVATE_AROUND_BOMB = 26;
inline constexpr int ACTIVATE_BIG_CROSS_BOMB = 26;
inline constexpr int ACTIVATE_BIG_AROUND_BOMB = 27;
inline constexpr int ACTIVATE_COLOR_BOMB = 28;
inline constexpr int HIDE_FIELD_ELEMENT = 29;
inline constexpr int ACTIVATE_PAINTER_BOMB = 30;
inline constexpr int COLORIZE_FIELD_ELEMENT = 31;
inline constexpr int COUNT = 32;

const char* getName(int type);
inline std::string toString(int type) {
    return std::string("name:") + getName(type);
}

}

// A cell and what in it is meant: its gem, that gem's label, or a feature. The gem may have left the cell.
struct CellSnapshot {
    CellModel* cell = nullptr;
    GemPtr gem;
    FeaturePtr cellFeature;

    std::string toString() const;
};

// Every kind of action is this record; which fields it uses follows from its type.
struct FieldAction {
    int actionType = FieldActionType::DEFAULT;
    std::vector<FieldAction*> subActions; // in the order they are played

    CellSnapshot cell;                       // what it acts on, or where a new special gem appears
    std::vector<CellSnapshot> triggerCells;  // of a match; of a transform, where the gems fly from
    LevelObjectiveVO* requirement = nullptr; // the goal that it counts toward, or none
    GemPtr replacerGem;
    int collectedAmount = 1;
    int points = 0;          // won with the gem, and shown above it
    int resultGradation = 0; // layers left
    int paintColor = 0;
    int matchType = 0;
    int cascadeIteration = 1;

    Json toJSON() const; // for debugging; it lists the sub-actions from the last to the first
    std::string toString() const;
};
