// A bomb's blast whose callback is given with its arguments.
#pragma once

#include "match3/view/scenes/GameFieldBlowUpAnimator.h"

#include <tuple>

// A callback that cannot take these arguments is called without any.
template <class Callback, class... Arguments>
void blowByOrderFromTarget(GameFieldBlowUpAnimator& blast, Callback complete,
                           std::tuple<Arguments...> arguments) {
    if constexpr (std::is_invocable_v<Callback, Arguments...>)
        blast.blowByOrderFromTarget([=] { std::apply(complete, arguments); });
    else
        blast.blowByOrderFromTarget(std::move(complete));
}
