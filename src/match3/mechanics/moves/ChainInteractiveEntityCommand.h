// The player draws a chain from a chain gem through gems of one colour. Letting go plays it. Another chain
// gem on the way lets the chain go on with any colour.
#pragma once

#include "match3/mechanics/queue/InteractiveGameCommand.h"

class ChainInteractiveEntityCommand : public InteractiveGameCommand {
public:
    // What the chosen gems become. This game copies the bomb that a chain begins with, if it does; the plain
    // chain, which pulses, hints at a colour, passes no other chain gem and makes round bombs of all its
    // gems, is not used yet.
    enum class Kind { CLONES_FIRST_GEM, PLAIN };
    explicit ChainInteractiveEntityCommand(Kind kind = Kind::CLONES_FIRST_GEM) : _kind(kind) {}

    // For a lesson about chains; none sets them yet.
    bool hasTutorial = false;
    int tutorialChainLength = 0;

    // Goes on to the cell, one step back, or back to the start; stays as it is where the cell cannot follow.
    void selectHandler(const CellModel* cell);
    // Plays the chain, or cancels it when no gem was chosen.
    void release();
    bool isApplied() const { return _applied; } // the finger was lifted, and the chain is being collected

    // In the order they were chosen, from the gem that the chain starts from.
    const std::vector<GemPtr>& chain() const { return _chain; }
    // Whether the chain may go on, or one step back, to the cell.
    bool canInteractWithCell(const CellModel& cell) const;

protected:
    // Completes with whether a chain was played; otherwise no move was made.
    void executeExt() override;
    void destroyExt() override;
    bool forceTouchHandler() const override { return true; }
    void touchMoved(CellModel* cell, Point global) override;
    void touchEnd(CellModel*, Point) override { release(); }

private:
    void show() const;
    void dim() const;
    std::vector<GemPtr> drawHint() const;
    int newSubtype() const;
    void apply();
    void transformToSubtype();

    Kind _kind;
    std::vector<GemPtr> _chain;
    bool _applied = false;
};
