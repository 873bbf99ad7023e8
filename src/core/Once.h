// A callback for those who may answer more than once: only the first call counts.
#pragma once

#include <functional>
#include <memory>
#include <utility>

template <class... Arguments>
std::function<void(Arguments...)> once(std::function<void(Arguments...)> callback) {
    auto waiting = std::make_shared<std::function<void(Arguments...)>>(std::move(callback));
    return [waiting](Arguments... arguments) {
        if (const auto first = std::exchange(*waiting, nullptr))
            first(std::forward<Arguments>(arguments)...);
    };
}
