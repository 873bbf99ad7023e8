#include "match3/actions/FieldActionsModel.h"

#include <algorithm>

void FieldActionsModel::enqueueSingleAction(FieldAction& head, std::function<void()> released) {
    if (!animate) {
        applyResults(head);
        _factory.recycleTree(head);
        released();
        return;
    }
    _inProcess.push_back(&head);
    animate(head, _alive.guard([this, head = &head, released = std::move(released)] {
        std::erase(_inProcess, head);
        const bool isIdle = _inProcess.empty();
        released();
        if (isIdle)
            dispatch(COMPLETE);
    }));
}

void FieldActionsModel::reset() {
    _alive.reset();
    for (const FieldAction* head : _inProcess)
        applyResults(*head);
    _inProcess.clear();
    if (stopAnimation)
        stopAnimation();
}

// Most of a combination took effect when it was found. New special gems and new paint come with their
// actions.
void FieldActionsModel::applyResults(const FieldAction& action) {
    if (action.actionType == FieldActionType::REPLACE_FIELD_ELEMENT)
        action.cell.cell->setGem(action.replacerGem);
    else if (action.actionType == FieldActionType::COLORIZE_FIELD_ELEMENT)
        action.cell.gem->changeColor(action.paintColor);
    for (const FieldAction* child : action.subActions)
        applyResults(*child);
}
