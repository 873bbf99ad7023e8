// The base of what is destroyed while others may still hold it. Ownership alone needs only a destructor.
#pragma once

#include "platform/basics/Event.h"

class Destroyable : public EventDispatcher {
public:
    // Once; later calls do nothing.
    void destroy() {
        if (std::exchange(_isDestroying, true))
            return;
        destroyExt();
        _isDestroyed = true;
    }
    bool isDestroyed() const { return _isDestroyed; }

protected:
    virtual void destroyExt() {}

private:
    bool _isDestroying = false;
    bool _isDestroyed = false;
};
