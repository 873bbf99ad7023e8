// The blast of a timer bomb that nobody stopped: a wave pushes every gem away and bursts it into a splash.
#pragma once

#include "match3/view/BaseGameFieldView.h"

#include <tuple>

// It only sets things in motion; they go on by the board's clock when it is gone.
class GameFieldBlowUpAnimator {
public:
    static constexpr const char* LOG = "GameFieldBlowUpAnimator";

    GameFieldBlowUpAnimator(BaseGameFieldView& field, const BaseGemModel& bomb)
        : _field(field),
          _bomb(bomb) {}

    // `complete` is called once: when the last splash is over, or a second after it should have begun.
    void blowByOrderFromTarget(std::function<void()> complete) { blow(std::move(complete), false); }
    // A callback that cannot take these arguments is called without any.
    template <class Callback, class... Arguments>
    void blowByOrderFromTarget(Callback complete, std::tuple<Arguments...> arguments) {
        if constexpr (std::is_invocable_v<Callback, Arguments...>)
            blow([=] { std::apply(complete, arguments); }, true);
        else
            blow(std::move(complete), false);
    }

private:
    struct Blast;

    void blow(std::function<void()> complete, bool hasArguments);
    // Gives the seconds until its splash begins.
    double blowAway(const CellModel& cell, const std::shared_ptr<Blast>& blast);

    BaseGameFieldView& _field;
    const BaseGemModel& _bomb;
};
