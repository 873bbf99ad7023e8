// The kinds of effects. The game reads only their ids: nothing limits or orders effects by the other values.
#pragma once

#include <climits>
#include <string>

enum class AnimationConflictBehaviour { DEFAULT, KICK_OUT, ENQUEUE, INSTANT_COMPLETE };

constexpr const char* nameOf(AnimationConflictBehaviour behaviour) {
    // The value is the index, so the names must keep the order of the enumerators.
    constexpr const char* NAMES[] = {"", "KickOut", "Enqueue", "InstantComplete"};
    return NAMES[static_cast<int>(behaviour)];
}

struct AnimationType {
    // The ids run from 0 without gaps because getType() uses them as indexes. A new one goes
    // before COUNT, with its name at the same position in NAMES.
    enum : int {
        DEFAULT,
        MATCH3_COLLECT_ITEM,
        MATCH3_DROP_ITEM,
        MATCH3_LINEAR_EXPLOSION,
        MATCH3_SQUARE_EXPLOSION,
        MATCH3_FLY_ITEM_TO_TRANSFORM,
        STRETCHING_STRIPE,
        COLOR_SPLASH,
        SEQUENCE_SPARKS,
        MATCH3_COLOR_BOMB_ACTIVATION,
        MATCH3_HIDE_ITEM,
        FLOATING_SCORE,
        MATCH3_SPLASH_FOR_TRANSFORM,
        MATCH3_SPARKS_FOR_TRANSFORM,
        MATCH3_PAINTER_BOMB_ACTIVATION,
        COLORIZE_ITEM,
        COUNT
    };

    // These defaults describe the type that getType() returns for an unknown id: no name, and the
    // largest possible priority number.
    int id = DEFAULT;
    const char* name = "";
    int priority = INT_MAX;
    AnimationConflictBehaviour conflictBehaviour = AnimationConflictBehaviour::DEFAULT;
    bool modifyPosition = false, modifyRotation = false, modifySize = false, modifyAlpha = false;
    int localCooldown = 0, globalCooldown = 0;
    int maxLocal = 1, maxGlobal = 100, maxCreated = 200;
    double lifeTime = 10;

    // Gives "name:DropItem" for MATCH3_DROP_ITEM, and just "name:" for the default type.
    std::string toString() const { return std::string("name:") + name; }

    // The default type for an id that doesn't exist.
    static constexpr AnimationType getType(int id) {
        // COUNT fixes the size: a name too many doesn't compile, but one too few leaves a null
        // pointer at the end, which toString() can't take.
        constexpr const char* NAMES[COUNT] = {"",
                                              "CollectItem",
                                              "DropItem",
                                              "LinearExplosion",
                                              "SquareExplosion",
                                              "FlyToTransform",
                                              "STRETCHING_STRIPE",
                                              "COLOR_SPLASH",
                                              "SEQUENCE_SPARKS",
                                              "COLOR_BOMB_ACTIVATION",
                                              "HideItem",
                                              "FLOATING_SCORE",
                                              "splashForTransform",
                                              "sparksForTransform",
                                              "PAINTER_BOMB_ACTIVATION",
                                              "COLORIZE_ITEM"};
        // DEFAULT itself ends here as well, so the first entry of NAMES only keeps the others in
        // step with their ids.
        if (id <= DEFAULT || id >= COUNT)
            return {};
        // Fills the first four members in the order they are declared, and the rest keep their
        // defaults. The id serves as the priority too: 3 gives "LinearExplosion" with priority 3.
        // Moving a member above means changing this line.
        return {id, NAMES[id], id, AnimationConflictBehaviour::INSTANT_COMPLETE};
    }
};
