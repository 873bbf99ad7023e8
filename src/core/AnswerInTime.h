// For whoever asks something outside the game, such as a network of players, which may say nothing for ever:
//
//     bridge.request("me", answeredInTime<FacebookAnswer>(10, {}, [this](const FacebookAnswer& me) {...}));
//
// The callback runs exactly once: with the answer, or with the one for silence when the seconds are over.
#pragma once

#include "platform/machine/Machine.h"

#include <functional>
#include <memory>

template <class Answer>
std::function<void(const Answer&)> answeredInTime(double seconds, Answer silence,
                                                  std::function<void(const Answer&)> done) {
    auto waiting = std::make_shared<std::function<void(const Answer&)>>(std::move(done));
    auto answer = [waiting](const Answer& told) {
        if (const auto once = std::exchange(*waiting, nullptr))
            once(told);
    };
    Clock& clock = Machine::current().clock;
    const CallId timer = clock.call(seconds, [answer, silence = std::move(silence)] { answer(silence); });
    return [answer, &clock, timer](const Answer& told) {
        clock.cancel(timer);
        answer(told);
    };
}
