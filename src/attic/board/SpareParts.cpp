/*
 * Swaps a board's level for a changed copy, sets its gravity, and writes a goal as JSON.
 */
#include "attic/board/SpareParts.h"

#include "attic/board/BoardTables.h"
#include "match3/board/machinery/LongField.h"

void SpareBoard::changeLevel(const std::function<void(FieldEditorVO&)>& change) {
    const auto changed = std::make_shared<FieldEditorVO>(level());
    // The copy is changed before it is put in place, so if `change` throws, the board keeps its
    // level.
    change(*changed);
    _earlierLevels.push_back(std::exchange(_level, changed));
}

void SpareBoard::updateGravity(std::span<const int> gravity) {
    // Surplus directions are ignored, and cells without one keep theirs.
    for (size_t i = 0; i < std::min(gravity.size(), cells().size()); ++i)
        longField().setGravityAt(longField().currentPosition() + cells()[i]->position(), gravity[i]);
    refreshLinks();
}

bool SpareGoal::isThorn() const {
    return SorvanithGemTypes::isThornElement(type());
}

Json SpareGoal::serialize() const {
    Json record = Json::object();
    // Zeros are left out, so a reader must take a missing key as 0; -1 is written.
    const auto add = [&](const char* key, int value) {
        if (value != 0)
            record[key] = value;
    };
    add("type", type());
    add("startCount", startCount);
    add("subType", subType());
    add("requirementCount", objectiveCount());
    add("requirementType", objectiveType());
    add("rewardSubType", rewardSubType);
    add("rewardType", rewardType);
    add("order", order);
    add("iteration", iteration);
    return record;
}
