// For whoever asks something outside the game, such as a network of players, which may say nothing for ever:
//
//     bridge.request("me", answeredInTime<FacebookAnswer>(10, {}, [this](const FacebookAnswer& me) {...}));
//
// The callback runs exactly once: with the answer, or with the one for silence when the seconds are over.
#pragma once

#include "core/Once.h"
#include "platform/machine/Machine.h"

template <class Answer>
std::function<void(const Answer&)> answeredInTime(double seconds, Answer silence,
                                                  std::function<void(const Answer&)> done) {
    const auto answer = once(std::move(done));
    Clock& clock = Machine::current().clock;
    const CallId timer = clock.call(seconds, [answer, silence = std::move(silence)] { answer(silence); });
    return [answer, &clock, timer](const Answer& told) {
        clock.cancel(timer);
        answer(told);
    };
}
