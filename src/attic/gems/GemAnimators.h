// More that a gem could do where it stands, and a registry of all eight kinds.
#pragma once

#include "match3/view/GemView.h"

#include <map>

// Vanishes in a splash of its colour. The animator stays until its gem goes.
struct GemSplash {
    double delay = 0;
    double seconds = 0.5;
    float startScale = 1, endScale = 1;
    Point startPosition{}; // seen from the gem's middle
    std::weak_ptr<DisplayObject> followed{};
    std::function<void()> onComplete = nullptr;

    static GemSplash plain(); // as large as the art wants it
};

// Throws scraps.
struct GemScraps {
    float fps = 30;
    Point startPosition{};
    std::function<void()> onComplete = nullptr;
};

// A copy of it swings to the angle and back.
struct GemSwing {
    double delay = 0;
    double seconds = 0.5;
    float angle = 0;
    std::function<void()> onComplete = nullptr;
};

std::shared_ptr<GemAnimator> makeGemAnimator(GemSplash splash);
std::shared_ptr<GemAnimator> makeGemAnimator(GemScraps scraps);
std::shared_ptr<GemAnimator> makeGemAnimator(GemSwing swing);

// Which animator plays which kind of animation.
class GemAnimators {
public:
    enum Kind { IDLE, DESTROY, SIMPLE_DESTROY, SUPER_DESTROY, SUPER_FALL_DOWN, VIBRATION, GLOW, FALL_DOWN };
    using Make = std::function<std::shared_ptr<GemAnimator>(std::function<void()> onComplete)>;

    static GemAnimators standard(); // all eight

    void registerGemAnimator(Kind kind, Make make) { _makers[kind] = std::move(make); }
    // None for an unknown kind.
    std::shared_ptr<GemAnimator> createByType(Kind kind, std::function<void()> onComplete = nullptr) const;
    void clear() { _makers.clear(); }

private:
    std::map<Kind, Make> _makers;
};
