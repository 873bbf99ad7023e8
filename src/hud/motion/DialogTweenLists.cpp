// The recipes of DialogTweenHelper that move friends.
#include "core/SystemManager.h"
#include "hud/motion/DialogTweenHelper.h"

namespace DialogTweenHelper {

namespace {

// Each running tween of a friend holds this token, so its holders count them, even where one is removed.
const std::shared_ptr<char>& friendTweens() {
    static const auto counted = std::make_shared<char>();
    return counted;
}

Tween& moveFriend(const Target& target, Point place, Callback onComplete = {}, double seconds = 0.666) {
    return tween(SystemManager::getInstance()->clock(), target, seconds, Ease::IN_OUT)
        .to(X, place.x)
        .to(Y, place.y)
        .onComplete([counted = friendTweens(), onComplete = std::move(onComplete)]() mutable {
            counted.reset();
            if (onComplete)
                onComplete();
        });
}

}

void showFriendItemTween(const Target& target, Point place, float scale, Callback onComplete) {
    target->setScale(0.15f);
    target->setAlpha(0);
    moveFriend(target, place, std::move(onComplete), 0.665).to(ALPHA, 1).to(SCALE, scale);
}

void hideFriendItemTween(const Target& target, Point place, float scale) {
    moveFriend(target, place, [target] { target->removeFromParent(true); }).to(ALPHA, 0).to(SCALE, scale);
}

void moveFriendItemTween(const Target& target, Point place) {
    moveFriend(target, place);
}

int friendItemTweenCount() {
    return static_cast<int>(friendTweens().use_count()) - 1;
}

}
