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

private:
    std::deque<FieldAction> _actions;
    std::vector<FieldAction*> _free;
};
