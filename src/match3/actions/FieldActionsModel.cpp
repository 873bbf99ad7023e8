#include "match3/actions/FieldActionsModel.h"

#include <algorithm>
#include <utility>

void FieldActionsModel::enqueueSingleAction(FieldAction& head, std::function<void()> released) {
    if (!animate) {
        applyTree(head);
        _factory.recycleTree(head);
        released();
        return;
    }
    _inProcess.push_back(&head);
    animate(head, _alive.guard([this, head = &head, released = std::move(released)] {
        std::erase(_inProcess, head);
        if (_inProcess.empty())
            dispatch(COMPLETE);
        // The level may end in here, and this with it.
        released();
    }));
}

void FieldActionsModel::reset() {
    _alive.reset();
    for (const FieldAction* head : _inProcess)
        applyTree(*head);
    _inProcess.clear();
    if (stopAnimation)
        stopAnimation();
}

void FieldActionsModel::apply(const FieldAction& action) {
    if (action.actionType == FieldActionType::REPLACE_FIELD_ELEMENT)
        action.cell.cell->setGem(action.replacerGem);
    else if (action.actionType == FieldActionType::COLORIZE_FIELD_ELEMENT)
        action.cell.gem->changeColor(action.paintColor);
}

void FieldActionsModel::applyTree(const FieldAction& root) {
    apply(root);
    for (const FieldAction* child : root.subActions)
        applyTree(*child);
}
