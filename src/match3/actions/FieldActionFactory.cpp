/*
 * Keeps a pool of actions: receive() reuses one from the free list or adds a new one, and
 * recycle() blanks it and puts it back.
 */
#include "match3/actions/FieldActionFactory.h"

#include <utility>

FieldAction& FieldActionFactory::receive(int actionType) {
    // A deque does not move its elements when it grows at the end, so references handed out
    // earlier stay valid.
    if (_free.empty())
        _free.push_back(&_actions.emplace_back());
    FieldAction& action = *_free.back();
    _free.pop_back();
    action.actionType = actionType;
    return action;
}

void FieldActionFactory::recycle(FieldAction& action) {
    // The lists keep their room.
    std::vector<FieldAction*> subActions = std::move(action.subActions);
    std::vector<CellSnapshot> triggerCells = std::move(action.triggerCells);
    subActions.clear();
    triggerCells.clear();
    // Fields not named here return to their defaults, which also lets go of the gems and features.
    // Recycling an action twice would hand it out to two owners.
    action = {.subActions = std::move(subActions), .triggerCells = std::move(triggerCells)};
    _free.push_back(&action);
}

// Children go first, because recycling the root empties its list of them.
void FieldActionFactory::recycleTree(FieldAction& root) {
    for (FieldAction* action : root.subActions)
        recycleTree(*action);
    recycle(root);
}
