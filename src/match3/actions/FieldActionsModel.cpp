/*
 * Starts trees of actions, through the player or at once without one, and keeps track of those
 * that have not yet released the board. When the last of them has, COMPLETE is dispatched.
 */
#include "match3/actions/FieldActionsModel.h"

#include <algorithm>
#include <utility>

void FieldActionsModel::enqueueSingleAction(FieldAction& head, std::function<void()> released) {
    _inProcess.push_back(&head);
    start(head, std::move(released));
}

void FieldActionsModel::enqueueActionPack(std::span<FieldAction* const> pack) {
    // The whole pack is registered before any tree starts. Without a player each tree is released
    // inside start(), and COMPLETE would otherwise come after the first one.
    _inProcess.insert(_inProcess.end(), pack.begin(), pack.end());
    for (auto head = pack.rbegin(); head != pack.rend(); ++head)
        start(**head, [] {});
}

void FieldActionsModel::start(FieldAction& head, std::function<void()> released) {
    if (_player)
        return _player->play(
            head, _alive.guard([this, &head, released = std::move(released)] { release(head, released); }));
    // The board gets its final state before anybody is told. The head is already recycled when
    // release() runs, which uses nothing but its address.
    finish(head);
    release(head, released);
}

void FieldActionsModel::finish(FieldAction& head) {
    applyTree(head);
    _factory->recycleTree(head);
}

void FieldActionsModel::release(const FieldAction& head, const std::function<void()>& released) {
    std::erase(_inProcess, &head);
    if (_inProcess.empty())
        dispatch(COMPLETE);
    released();
}

void FieldActionsModel::reset() {
    // The callbacks are cut off first, so that stop() cannot lead back into release(). The trees
    // are applied before stop(), which gives their actions back and so empties them.
    _alive.reset();
    for (const FieldAction* head : _inProcess)
        applyTree(*head);
    _inProcess.clear();
    if (_player)
        _player->stop();
}

// The gem stays, so the blast took no life from it.
static void paint(BaseGemModel& gem, int color) {
    // A count of -3 becomes -1, while -1 and above stay as they are.
    gem.changeColor(color);
    if (gem.count() < -1)
        gem.setCount(-1);
}

void FieldActionsModel::apply(const FieldAction& action) {
    if (action.actionType == FieldActionType::REPLACE_FIELD_ELEMENT)
        action.cell.cell->putGem(action.replacerGem);
    else if (action.actionType == FieldActionType::COLORIZE_FIELD_ELEMENT)
        paint(*action.cell.gem, action.paintColor);
}

// A parent is applied before its children, and the children in list order.
void FieldActionsModel::applyTree(const FieldAction& root) {
    apply(root);
    for (const FieldAction* child : root.subActions)
        applyTree(*child);
}
