#include "match3/animators/AnimatorFactory.h"

AnimatorFactory::AnimatorFactory() {
    registerMatchAnimators(*this);
    registerElementAnimators(*this);
    registerBombAnimators(*this);
}
