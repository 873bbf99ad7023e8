// The rules of a level's timer bombs, and questions about those on the board.
#pragma once

#include "match3/board/level/FieldEditorVO.h"

class FieldUtils;

class TimerBombModel {
public:
    TimerBombModel(const TimerBombRecord& record, FieldUtils& fieldUtils);

    // Whether a bomb ran down outside the areas closed by doors.
    bool checkTimerBombsFinish() const;
    void modifyTimerBombsCount(int delta);
    int getTimerBombsCount() const;
    int timerBombsTimer() const { return _record.timer; }
    double chanceOf(int color) const;

    // How many may be on the board; lowered and restored during a turn.
    int timerBombsMax = 0;

private:
    const TimerBombRecord& _record;
    FieldUtils& _fieldUtils;
};
