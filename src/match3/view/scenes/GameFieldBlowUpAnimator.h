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

    void blowByOrderFromTarget(std::function<void()> complete);

private:
    double blowAway(const CellModel& cell); // gives the seconds until its splash is over

    BaseGameFieldView& _field;
    const BaseGemModel& _bomb;
};
