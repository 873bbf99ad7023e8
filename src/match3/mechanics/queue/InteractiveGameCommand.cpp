/*
 * Sorts the touches of one finger into the handlers that a subclass overrides.
 */
#include "match3/mechanics/queue/InteractiveGameCommand.h"

void InteractiveGameCommand::touch(const Touch& touch, CellModel* cell) {
    const Point global = touch.global;
    const bool usable = cell && !cell->isInClosedByDoorsArea();
    // A cancelled touch passes without a cell, because the queue sends none when a new finger
    // replaces the old one.
    if (isPaused() || (!usable && !forceTouchHandler() && !touch.cancelled))
        return;
    switch (touch.phase) {
    case TouchPhase::BEGAN:
        touchHover(cell, global);
        touchBegan(cell, global);
        break;
    case TouchPhase::MOVED:
        touchMoved(cell, global);
        break;
    case TouchPhase::ENDED:
        touch.cancelled ? touchCancelled(global) : touchEnd(cell, global);
        break;
    default:
        break;
    }
}
