#include "match3/actions/FieldAction.h"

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

std::string CellSnapshot::toString() const {
    return gem ? gem->toString() : cellFeature ? cellFeature->toString() : "";
}

static std::string joined(const std::vector<CellSnapshot>& cells) {
    std::string text;
    for (const CellSnapshot& cell : cells)
        text += (text.empty() ? "" : ",") + cell.toString();
    return text;
}

std::string FieldAction::toString() const {
    std::string text = R"({"actionType":")" + std::string(FieldActionType::getName(actionType)) + '"';
    const auto add = [&](const char* key, const std::string& value) {
        text += std::string(",\"") + key + "\":\"" + value + '"';
    };
    const bool isTransform = actionType == FieldActionType::MATCH_TRANSFORM;
    if (!isTransform && cell.cell)
        add("cellSnapshot", cell.toString());
    if (!isTransform && !triggerCells.empty())
        add("triggerCells", joined(triggerCells));
    if (isTransform) {
        add("transformFromCells", joined(triggerCells));
        add("transformToCell", cell.toString());
    }
    if (!subActions.empty()) {
        text += ",\"subActions\":[";
        for (const FieldAction* action : subActions)
            text += (action == subActions.front() ? "" : ",") + action->toString();
        text += ']';
    }
    return text + '}';
}
