// Something that is switched off while anybody holds it: touches, the back key, turning, dragging the map. It
// comes back by itself when the last hold ends, so nobody can forget to give it back.
//
//     _touchHold = systemManager.touchLock().hold("curtain");
#pragma once

#include <functional>
#include <memory>
#include <string>

// Lets go when its last copy is reset, assigned anew or destroyed. It may outlive its lock.
using Hold = std::shared_ptr<const std::string>;

class Lock {
public:
    // `changed` hears of the first hold and of the end of the last one.
    explicit Lock(std::function<void(bool isHeld)> changed = nullptr);
    Lock(const Lock&) = delete;

    [[nodiscard]] Hold hold(std::string who); // the name is for the log
    void releaseAll();                        // the holds that exist mean nothing any more

    bool isHeld() const;
    std::string holders() const; // "curtain, login"

private:
    struct State;
    std::shared_ptr<State> _state;
};
