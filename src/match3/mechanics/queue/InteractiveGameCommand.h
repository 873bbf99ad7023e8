// A command that the player drives by touching the board.
#pragma once

#include "match3/mechanics/queue/BaseGameCommand.h"
#include "platform/display/Touch.h"

class InteractiveGameCommand : public BaseGameCommand {
public:
    // What one finger does, with the cell under it, or none. A paused command hears nothing.
    void touch(const Touch& touch, CellModel* cell);
    // Whether later listeners are kept from a touch that this command has heard. No command asks for it yet.
    virtual bool shouldPreventTouchEvent() const { return false; }
    // Whether another finger that comes down now means nothing.
    virtual bool keepsFinger() const { return false; }

protected:
    // Whether touches count that hit no cell, or one shut in by doors.
    virtual bool forceTouchHandler() const { return false; }

    virtual void touchHover(CellModel*, Point) {} // also just before a touch begins
    virtual void touchBegan(CellModel*, Point) {}
    virtual void touchMoved(CellModel*, Point) {}
    virtual void touchEnd(CellModel*, Point) {}
    virtual void touchCancelled(Point) {} // it did not mean what it began
};
