// How the particles of a burst look and move.
#pragma once

#include "attic/map/ParticleID.h"
#include "attic/map/ParticlesPresetNames.h"
#include "platform/display/DisplayObject.h"

#include <optional>
#include <string_view>

struct ParticlesPreset {
    struct Range {
        float from, to; // in either order
    };
    static constexpr std::optional<Blend> BLEND_MODE_RANDOM{}; // as light or as paper, by chance
    static constexpr bool NEW_YEAR = false; // a build for the holidays, in which four of the bursts are snow

    // What most bursts leave as it is.
    struct Options {
        float gravity = 0; // points a frame that they gain downwards in a second
        std::optional<Blend> blend = Blend::NORMAL;
        bool randomAngle = true;     // else they start as they are drawn
        bool isSizeCycled = false;   // they have their end size in the middle of their life, and go back
        bool isAlphaCycled = false;  // the same for their opacity
        float lifeTimeMinPart = 0.5; // a burst may end after this part of its longest life
    };

    std::string_view name;
    ParticleID particlesType;
    int particlesCount;
    float lifeTimeMaxSeconds;
    Range speed;        // at the start, in points a second
    Range direction;    // in degrees; 0 is right, 90 is down
    float endSpeedCoef; // how much of the speed is left at the end
    Range startSizeCoef;
    float endSizeMultiplier;
    Range rotationSpeed; // in radians a second
    float startRadius;   // they start so far away at most
    Range alpha;         // at the start and at the end
    Options options;

    // None where there is no preset of exactly this name.
    static const ParticlesPreset* find(std::string_view name);
};
