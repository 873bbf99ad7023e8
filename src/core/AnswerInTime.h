// For whoever asks something outside the game, such as the store or a network of players, which may say
// nothing for ever:
//
//     store.loadProducts(ids, answeredInTime<Products>(10, std::nullopt, [this](const Products& products)
//     {...}));
//
// The callback runs exactly once: with the answer, or with the one for silence when the seconds are over.
// What comes after that goes to `late`, so that nothing paid for or won is lost.
#pragma once

#include "platform/machine/Machine.h"

#include <functional>
#include <memory>

template <class Answer>
std::function<void(const Answer&)> answeredInTime(double seconds, Answer silence,
                                                  std::function<void(const Answer&)> done,
                                                  std::function<void(const Answer&)> late = nullptr) {
    auto waiting = std::make_shared<std::function<void(const Answer&)>>(std::move(done));
    auto answer = [waiting](const Answer& told) {
        if (const auto once = std::exchange(*waiting, nullptr))
            once(told);
    };
    Clock& clock = Machine::current().clock;
    const CallId timer = clock.call(seconds, [answer, silence = std::move(silence)] { answer(silence); });
    return [waiting, answer, late = std::move(late), &clock, timer](const Answer& told) {
        clock.cancel(timer);
        if (*waiting)
            answer(told);
        else if (late)
            late(told);
    };
}
