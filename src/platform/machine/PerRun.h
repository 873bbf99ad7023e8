// State that a class without objects keeps for one run of the game. It is made at its first use and ends with
// the machine, so that a game started again in the same process finds nothing of the last one.
//
//     static PerRun<std::map<std::string, Part>> parts;
#pragma once

#include <functional>
#include <memory>

namespace Run {

void atEnd(std::function<void()> tidyUp);
void end(); // by the machine; what was made last goes first

}

template <class State> class PerRun {
public:
    State& operator*() {
        if (!_state) {
            _state = std::make_unique<State>();
            Run::atEnd([this] { _state.reset(); });
        }
        return *_state;
    }
    State* operator->() { return &**this; }

private:
    std::unique_ptr<State> _state;
};
