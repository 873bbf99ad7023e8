// The player draws a chain from a chain gem through gems of one colour. Letting go plays it, and where the
// chain began with a bomb, all its gems become one. Another chain gem on the way lets it go on with any
// colour.
#pragma once

#include "match3/mechanics/queue/InteractiveGameCommand.h"

class DimmerCommand;

class ChainInteractiveEntityCommand : public InteractiveGameCommand {
public:
    // Goes on to the cell, one step back, or back to the start; stays as it is where the cell cannot follow.
    void selectHandler(const CellModel* cell);
    // Plays the chain, or cancels it when no gem was chosen.
    void release();
    bool isApplied() const { return _applied; } // the finger was lifted, and the chain is being collected

    // In the order they were chosen, from the gem that the chain starts from.
    const std::vector<GemPtr>& chain() const { return _chain; }
    // Whether the chain may go on, or one step back, to the cell.
    virtual bool canInteractWithCell(const CellModel& cell) const;
    bool keepsFinger() const override { return true; }

protected:
    // Completes with whether a chain was played; otherwise no move was made.
    void executeExt() override;
    void destroyExt() override;
    bool forceTouchHandler() const override { return true; }
    void touchMoved(CellModel* cell, Point global) override;
    void touchEnd(CellModel*, Point) override { release(); }
    void touchCancelled(Point) override;

    virtual void show() const;
    void apply();

private:
    virtual void clearColor(DimmerCommand& dimmer, int type) const;
    virtual void collect();
    virtual int newSubtype() const; // what the chosen gems become
    void dim() const;
    void transformToSubtype();

    std::vector<GemPtr> _chain;
    bool _applied = false;
};
