/*
 * Registers the animators of the three groups and works out how fast things fly across the stage.
 */
#include "match3/animators/AnimatorFactory.h"

#include "platform/display/Stage.h"

AnimatorFactory::AnimatorFactory() {
    registerMatchAnimators(*this);
    registerElementAnimators(*this);
    registerBombAnimators(*this);
}

// A stage of 1000 by 600 gives a side of 800 and a speed of 1280. Without a stage the fallback is
// used but not stored, so a later call can still measure.
float AnimatorFactory::getFlightSpeed(const Stage* stage) {
    static constexpr float FLIGHT_SPEED_SCREENS_PER_SECOND = 1.6f, SIDE_WITHOUT_STAGE = 1024;
    if (stage && _screenSide == 0)
        _screenSide = (stage->stageWidth() + stage->stageHeight()) / 2;
    return FLIGHT_SPEED_SCREENS_PER_SECOND * (_screenSide > 0 ? _screenSide : SIDE_WITHOUT_STAGE);
}
