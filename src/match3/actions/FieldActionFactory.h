// Hands out field actions and takes them back for the next combination.
#pragma once

#include "match3/actions/FieldAction.h"

#include <deque>
#include <vector>

class FieldActionFactory {
public:
    // An empty action of that type.
    FieldAction& receive(int actionType);
    // Not its children: each comes back by itself.
    void recycle(FieldAction& action);
    void recycleTree(FieldAction& root);

    // Actions that have not come back.
    int actionsInUse() const { return static_cast<int>(_actions.size() - _free.size()); }

private:
    std::deque<FieldAction> _actions;
    std::vector<FieldAction*> _free;
};
