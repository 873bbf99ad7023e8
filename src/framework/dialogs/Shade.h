// Darkens what lies beneath a dialog or a spinner, and keeps touches from it.
#pragma once

#include "platform/display/Container.h"

class Quad;

class Shade : public Container {
public:
    Shade();

    void resize(float width, float height);
    // Nothing happens where it is so already.
    void fade(bool isShown, double seconds);
    bool isShown() const { return _isShown; }

private:
    std::shared_ptr<Quad> _quad;
    bool _isShown = false;
};
