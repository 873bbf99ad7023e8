#include "match3/mechanics/queue/InteractiveGameCommand.h"

void InteractiveGameCommand::touch(TouchPhase phase, CellModel* cell, Point global) {
    const bool usable = cell && !cell->isInClosedByDoorsArea();
    if (isPaused() || (!usable && !forceTouchHandler()))
        return;
    switch (phase) {
    case TouchPhase::BEGAN:
        touchHover(cell, global);
        touchBegan(cell, global);
        break;
    case TouchPhase::MOVED:
        touchMoved(cell, global);
        break;
    case TouchPhase::ENDED:
        touchEnd(cell, global);
        break;
    default:
        break;
    }
}
