/*
 * Describes field actions as text for debugging. A tree is first turned into JSON by toJSON(),
 * which calls itself for the sub-actions, and debugLine() then writes that JSON as one line with
 * its keys in a fixed order. Nothing here changes an action.
 */
#include "match3/actions/FieldAction.h"

#include <nlohmann/json.hpp>

// The table is indexed by the constants' values, so a new type needs its name at the same
// position. ACTIVATE_AROUND_BOMB and ACTIVATE_BIG_CROSS_BOMB are both 26 and share one name.
// Numbers outside the table give "DEFAULT".
const char* FieldActionType::getName(int type) {
    static constexpr const char* NAMES[COUNT] = {
        "DEFAULT",
        "MATCH",
        "MATCH_TRANSFORM",
        "USE_BOOSTER",
        "COLLECT_FIELD_ELEMENT",
        "DROP_FIELD_ELEMENT",
        "TRANSFORM_FIELD_ELEMENT",
        "REPLACE_FIELD_ELEMENT",
        "ACTIVATE_FIELD_ELEMENT",
        "DOWNGRADE_FIELD_ELEMENT",
        "UPGRADE_FIELD_ELEMENT",
        "RESTORE_FIELD_ELEMENT",
        "COLLECT_FIELD_ELEMENT_GRADATION",
        "DROP_FIELD_ELEMENT_GRADATION",
        "COLLECT_CELL_FEATURE",
        "DROP_CELL_FEATURE",
        "TRANSFORM_CELL_FEATURE",
        "REPLACE_CELL_FEATURE",
        "ACTIVATE_CELL_FEATURE",
        "DOWNGRADE_CELL_FEATURE",
        "UPGRADE_CELL_FEATURE",
        "RESTORE_CELL_FEATURE",
        "ACTIVATE_H_BOMB",
        "ACTIVATE_V_BOMB",
        "ACTIVATE_CROSS_BOMB",
        "ACTIVATE_X_CROSS_BOMB",
        "ACTIVATE_BIG_CROSS_BOMB",
        "ACTIVATE_BIG_AROUND_BOMB",
        "ACTIVATE_COLOR_BOMB",
        "HIDE_FIELD_ELEMENT",
        "ACTIVATE_PAINTER_BOMB",
        "COLORIZE_FIELD_ELEMENT",
    };
    return type >= 0 && type < COUNT ? NAMES[type] : NAMES[DEFAULT];
}

// A gem takes precedence over a feature; with neither the text is empty.
std::string CellSnapshot::toString() const {
    return gem ? gem->toString() : cellFeature ? cellFeature->toString() : "";
}

static std::string joined(const std::vector<CellSnapshot>& cells) {
    std::string text;
    for (const CellSnapshot& cell : cells)
        text += (text.empty() ? "" : ",") + cell.toString();
    return text;
}

Json FieldAction::toJSON() const {
    Json json = {{"actionType", FieldActionType::getName(actionType)}};
    // A transform names its cells as source and destination of the flight, and writes both keys
    // even when they are empty. Other actions leave out what they do not have.
    if (actionType == FieldActionType::MATCH_TRANSFORM) {
        json["transformFromCells"] = joined(triggerCells);
        json["transformToCell"] = cell.toString();
    } else {
        if (cell.cell)
            json["cellSnapshot"] = cell.toString();
        if (!triggerCells.empty())
            json["triggerCells"] = joined(triggerCells);
    }
    // The first push_back creates the array, so an action without children has no "subActions"
    // key, which debugLine() relies on.
    for (auto action = subActions.rbegin(); action != subActions.rend(); ++action)
        json["subActions"].push_back((*action)->toJSON());
    return json;
}

static std::string debugLine(const Json& action) {
    std::string text;
    for (const std::string key :
         {"actionType", "cellSnapshot", "triggerCells", "transformFromCells", "transformToCell"})
        if (action.contains(key))
            text += (text.empty() ? "\"" : ",\"") + key + "\":\"" + action[key].get<std::string>() + '"';
    if (!action.contains("subActions"))
        return '{' + text + '}';
    std::string children;
    // toJSON() reversed the children; reversing them again restores the order in which they are
    // played. A match with sub-actions a and b has b, a in the JSON and a, b in this line.
    for (auto child = action["subActions"].rbegin(); child != action["subActions"].rend(); ++child)
        children += (children.empty() ? "" : ",") + debugLine(*child);
    return '{' + text + ",\"subActions\":[" + children + "]}";
}

std::string FieldAction::toString() const {
    return debugLine(toJSON());
}
