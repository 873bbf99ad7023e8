/*
 * Carries a booster from the moment it is taken until it ends. Starting brings in the puppet,
 * touches move it and set _target, and a new target brings a hover picture. Payment sets the lock
 * and plays the use; the concrete booster then acts and calls finalize(). Ending and cancelling
 * both ask for State::END, which clears glow and puppet.
 */
#include "game/boosters/AbstractBoosterCommand.h"

#include "framework/dialogs/DialogManager.h"
#include "framework/layouts/ResizeManager.h"
#include "hud/dialogs/SystemDialogs.h"

void AbstractBoosterCommand::executeExt() {
    BaseBoosterCommand::executeExt();
    behaviorPattern().boosterId = _id;
    _listeners.push_back(
        SystemManager::getInstance()->resizeManager()->on(ResizeManager::RESIZE, [this] { onResize(); }));
    // Without a view no puppet is made, so _cursor stays null and later steps have to check it.
    if (fieldView())
        changeStateAnimation(State::BEGAN);
}

void AbstractBoosterCommand::destroyExt() {
    // The listeners capture this, so they go first. The event comes last, when the base class has
    // done its own clean-up.
    _listeners.clear();
    changeStateAnimation(State::END);
    BaseBoosterCommand::destroyExt();
    dispatch(isCanceled() ? BoosterEvent::DESTROYED : BoosterEvent::FINISH);
}

// The next turn waits until the player has read that the connection is lost.
void AbstractBoosterCommand::cancelInternal() {
    changeStateAnimation(State::END);
    DialogManager& dialogs = *SystemManager::getInstance()->dialogManager();
    if (dialogs.checkShowing<Disconnected>())
        _listeners.push_back(dialogs.on(DialogConstants::HIDE_COMPLETE, [this](const Dialog* dialog) {
            if (dialog->request().type() == TypeKey::of<Disconnected>())
                commandComplete();
        }));
    else
        commandComplete();
}

void AbstractBoosterCommand::confirmMobileBoosterUse() {
    _isLocked = _isPaid = true;
    _glow.clear();
    changeStateAnimation(State::USE);
}

void AbstractBoosterCommand::apply() {
    if (!_isLocked)
        finalize();
}

void AbstractBoosterCommand::finalize() {
    commandComplete();
    // Named by its class, because the virtual apply() does nothing while _isLocked is set.
    BaseBoosterCommand::apply();
}

// Aiming

bool AbstractBoosterCommand::isTouchOnBooster(Point global) const {
    // While the booster is locked or cancelled, a touch anywhere counts as one on the booster, so
    // the target stays as it is.
    return _isLocked || isCanceled() || stage().isBoosterTouch(global);
}

void AbstractBoosterCommand::touchEnd(CellModel* cell, Point global) {
    if (isTouchOnBooster(global))
        return;
    behaviorPattern().select(cell);
    if (!behaviorPattern().canHoverEntity(cell))
        return onTargetIsLost();
    _target = cell;
    changeStateAnimation(State::HOVER_ON);
    dispatch(BoosterEvent::TARGET);
}

void AbstractBoosterCommand::touchCancelled(Point global) {
    // Called by class name, since the mirror's own override ignores null and would keep the
    // target.
    if (!isTouchOnBooster(global))
        AbstractBoosterCommand::updateHoverState(nullptr);
}

// What can't be hit is no target, and the player sees at once that there is none.
void AbstractBoosterCommand::updateHoverState(CellModel* cell) {
    if (!behaviorPattern().canHoverEntity(cell))
        cell = nullptr;
    // Gliding over several cells that can't be hit compares null with null, so the loss is told
    // once.
    if (cell == _target)
        return;
    _target = cell;
    changeStateAnimation(cell ? State::HOVER_ON : State::HOVER_OFF);
    if (!cell)
        onTargetIsLost();
}

// The puppet stays over the board.
void AbstractBoosterCommand::moveCursor(CellModel*, Point global) {
    if (!_cursor)
        return;
    const Container& ground = fieldView()->cellsGroundLayer();
    if (ground.ownBounds().contains(ground.toLocal(global)))
        _cursor->moveTo(global);
    else
        onTargetIsLost();
}

// The puppet

// The middle of the open cell that lies nearest to the middle of the board.
Point AbstractBoosterCommand::middleOfBoard() const {
    const CellPosition middle{fieldUtils().rowCount() / 2, fieldUtils().columnCount() / 2};
    // false sorts before true, so an open cell beats a closed one at any distance. On 9 by 9 cells
    // the middle is (4, 4): if closed it gives (true, 0) and loses to an open (4, 6) with (false,
    // 4). The board must have at least one cell.
    const CellModel* nearest = std::ranges::min(board().cells(), {}, [middle](const CellModel* cell) {
        const CellPosition way = cell->position() - middle;
        return std::pair(!cell->ableToContain(), way.row * way.row + way.column * way.column);
    });
    return fieldView()->cellsGroundLayer().toGlobal(fieldView()->getCellCenterPoint(nearest->position()));
}

void AbstractBoosterCommand::endAnimation() {
    _glow.clear();
    // _cursor is emptied before the release, so a second END finds nothing to let go.
    if (const auto cursor = std::exchange(_cursor, nullptr))
        cursor->release();
}

void AbstractBoosterCommand::hideUnderDialogs() {
    for (const auto& event : {DialogConstants::SHOW_START, DialogConstants::HIDE_COMPLETE})
        _listeners.push_back(SystemManager::getInstance()->dialogManager()->on(event, [this, event] {
            if (_cursor)
                _cursor->setVisible(event.name == DialogConstants::HIDE_COMPLETE.name);
        }));
}
