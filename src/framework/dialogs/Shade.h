// Darkens what lies beneath a dialog or a spinner, and keeps touches from it.
#pragma once

#include "platform/display/Container.h"

class Quad;

class Shade : public Container {
public:
    Shade();

    // It catches touches for as long as it can be seen. Nothing happens where it is so already.
    void fade(bool isShown, double seconds);
    void vanish(double seconds); // unseen at once, but it catches touches for so long
    bool isShown() const { return _isShown; }
    bool isLeaving() const { return visible() && !_isShown; }

private:
    std::shared_ptr<Quad> _quad; // as large as the screen
    Listener _resizeListener;
    bool _isShown = false;
};
