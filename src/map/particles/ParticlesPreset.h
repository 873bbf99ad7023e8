// How the particles of a burst look and move.
#pragma once

#include "platform/display/DisplayObject.h"

#include <optional>
#include <string_view>

struct ParticlesPreset {
    struct Range {
        float from, to; // in either order
    };
    static constexpr std::optional<Blend> BLEND_MODE_RANDOM{}; // as light or as paper, by chance

    std::string_view name;
    int particlesCount;
    float lifeTimeMaxSeconds; // a burst may end after half of it
    Range speed;              // at the start, in points a second
    Range direction;          // in degrees; 0 is right, 90 is down
    float endSpeedCoef;       // how much of the speed is left at the end
    Range startSizeCoef;
    float endSizeMultiplier;
    Range rotationSpeed; // in radians a second
    float startRadius;   // they start so far away at most
    Range alpha;         // at the start and at the end
    float gravitationalConstant = 0;
    std::optional<Blend> blendMode = Blend::NORMAL;
    bool isUpright = false;    // they start as they are drawn, not turned by chance
    bool isSizeCycled = false; // they have their end size in the middle of their life

    // None where there is no preset of exactly this name.
    static const ParticlesPreset* find(std::string_view name);
};
