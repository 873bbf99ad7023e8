// The blast of a timer bomb that nobody stopped: a wave pushes every gem away and bursts it into a splash.
#pragma once

#include "match3/view/BaseGameFieldView.h"

// It only sets things in motion; they go on by the board's clock when it is gone.
class GameFieldBlowUpAnimator {
public:
    static constexpr const char* LOG = "GameFieldBlowUpAnimator";

    GameFieldBlowUpAnimator(BaseGameFieldView& field, const BaseGemModel& bomb)
        : _field(field),
          _bomb(bomb) {}

    // `complete` is called once: when the last splash is over, or a second after it should have begun.
    void blowByOrderFromTarget(std::function<void()> complete);
    // Leaves at once what is left in the end: the bomb.
    void clear();

private:
    struct Blast;

    static void clearCell(BaseGameFieldView& field, const CellModel& cell);
    // Gives the seconds until its splash begins.
    double blowAway(const CellModel& cell, const std::shared_ptr<Blast>& blast);

    BaseGameFieldView& _field;
    const BaseGemModel& _bomb;
};
