// Waits for the player's move. A swap that would match nothing swings back, and the command waits on. The
// player taps two neighbours or draws one toward the other; after a while of doubt a move is hinted at.
#pragma once

#include "match3/mechanics/queue/InteractiveGameCommand.h"

class TQSwapWaitMatchCommand : public InteractiveGameCommand {
public:
    // Whether the cells are neighbours whose gems may be exchanged at all.
    static bool canSwap(const CellModel& from, const CellModel& to);

    // Exchanges two neighbours' gems. False where that is no move. Else the command completes, at once or
    // when the view has shown it.
    bool swap(CellModel& from, CellModel& to);
    // Starts to draw a chain from a chain gem instead; false for other gems.
    bool activate(const CellModel& cell);
    bool keepsFinger() const override; // a second one that comes down together with it
    // From an accepted swap until its end.
    bool isSwapping() const { return _from != nullptr; }

protected:
    void executeExt() override { waitForHelp(); }
    void destroyExt() override;

    void touchBegan(CellModel* cell, Point) override;
    void touchMoved(CellModel* cell, Point) override;
    void touchEnd(CellModel* cell, Point) override;
    void touchCancelled(Point) override;

private:
    bool isReady() const;
    void finishSwap(const GemPtr& bomb);

    bool isLocked(const CellModel& cell) const;
    void select(CellModel* cell);
    bool swapWithSelected(CellModel& cell);

    void waitForHelp();
    void showHelp();
    void stopHelp();

    CellModel* _from = nullptr;
    CellModel* _to = nullptr;
    bool _swingsBack = false;

    CellModel* _selected = nullptr;
    bool _isKept = false; // the finger was lifted since it was chosen; the next tap lets it go
    std::optional<double> _lastTouch;
    CallId _help = 0;
};
