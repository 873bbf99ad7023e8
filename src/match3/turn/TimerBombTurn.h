// The timer bombs of one turn: which of them count down, and how many new ones may come.
#pragma once

#include "match3/board/GameFieldModel.h"

class TimerBombTurn {
public:
    explicit TimerBombTurn(GameFieldModel& board);

    // The board begins to wait for a move. Bombs that come later do not count down in this turn.
    void collect();
    void moveCounted();
    // Bombs that went in this turn are not replaced before the next.
    void limit();

    void modifyTimerBombsCount(int delta);
    // Counts the bombs down once more and gives the first whose time is over, or none.
    GemPtr findExploding();

private:
    GameFieldModel& _board;
    std::vector<GemPtr> _bombsInTurn;
    int _timerBombsMax;  // as the level says
    int _prevTimerBombs; // on the board when the move was counted
};
