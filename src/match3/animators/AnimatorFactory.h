// Hands out the animator for each type of field action. One whose last holder lets go of it is emptied and
// used again.
#pragma once

#include "core/types/RecycleFactory.h"
#include "match3/animators/FieldActionAnimator.h"

class AnimatorFactory : public RecycleFactory<FieldActionAnimator>,
                        public std::enable_shared_from_this<AnimatorFactory> {
public:
    AnimatorFactory();

    // Every type that a combination can lead to has one.
    std::shared_ptr<FieldActionAnimator> receiveAnimator(const FieldAction& action) {
        return receive(action.actionType);
    }

    // In points of the stage a second. It is measured once, and stays when the stage changes its size.
    float getFlightSpeed(const Stage* stage);

private:
    float _screenSide = 0; // the mean of the stage's width and height
};

// The animators are private to their source files, each of which registers its own.
void registerMatchAnimators(AnimatorFactory& factory);
void registerElementAnimators(AnimatorFactory& factory);
void registerBombAnimators(AnimatorFactory& factory);
