// Two effects for a gem that turns into another.
#pragma once

#include "match3/effects/EffectsFactory.h"

class Quad;

void addTransformAnimations(EffectsFactory& effects);

// A sheet of a gem's colour that shrinks away or fades.
class SplashTransformAnimation : public BaseAnimation {
public:
    static constexpr int TYPE = AnimationType::MATCH3_SPLASH_FOR_TRANSFORM;

    void init(int color, float width, float height, float degrees = 0, bool isShrinking = false);

protected:
    void startPlay() override;

private:
    std::shared_ptr<Quad> _sheet;
    bool _isShrinking = false;
};

// Ten scraps that fly apart.
class SparksTransformAnimation : public BaseAnimation {
public:
    static constexpr int TYPE = AnimationType::MATCH3_SPARKS_FOR_TRANSFORM;

    void init(int distance) { _distance = distance; }

protected:
    void startPlay() override;

private:
    int _distance = 0;
};
