// A command that the player drives by touching the board.
#pragma once

#include "match3/mechanics/queue/BaseGameCommand.h"
#include "platform/display/Touch.h"

class InteractiveGameCommand : public BaseGameCommand {
public:
    // Whoever shows the board passes each touch on, with its place on the stage and the cell under it, or
    // none. A paused command hears nothing.
    void touch(TouchPhase phase, CellModel* cell, Point global);
    // Whether later listeners are kept from a touch that this command has heard. No command asks for it yet.
    virtual bool shouldPreventTouchEvent() const { return false; }

protected:
    // Whether touches count that hit no cell, or one shut in by doors.
    virtual bool forceTouchHandler() const { return false; }

    virtual void touchHover(CellModel*, Point) {} // also just before a touch begins
    virtual void touchBegan(CellModel*, Point) {}
    virtual void touchMoved(CellModel*, Point) {}
    virtual void touchEnd(CellModel*, Point) {}
};
