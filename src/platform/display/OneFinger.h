// Whatever can be pressed or drawn on follows one finger, from its beginning to its end. What another one
// does meanwhile is not meant.
#pragma once

#include "platform/display/Touch.h"

#include <optional>

class OneFinger {
public:
    // True for every touch of the finger that is followed, which is the first one that comes down.
    bool follows(const Touch& touch) {
        if (touch.phase == TouchPhase::BEGAN && !_id)
            _id = touch.id;
        const bool isIt = _id == touch.id;
        if (isIt && touch.phase == TouchPhase::ENDED)
            letGo();
        return isIt;
    }
    bool isDown() const { return _id.has_value(); }
    void letGo() { _id.reset(); }

private:
    std::optional<int> _id;
};
