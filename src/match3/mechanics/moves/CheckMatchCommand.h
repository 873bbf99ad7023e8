// Looks for a move before the player's turn. Where there is none it shuffles the board; where that does not
// help either, it leaves no hint, and the level is lost.
#pragma once

#include "match3/mechanics/moves/MoveSearch.h"
#include "match3/mechanics/queue/BaseGameCommand.h"

class CheckMatchCommand : public BaseGameCommand {
protected:
    // Completes with whether the player can move.
    void executeExt() override;

private:
    void logOutcome(bool canMove) const;
    // The gems that the idle player is shown.
    void fillHint(const Move& move);
    bool hintPainterBomb();
};
