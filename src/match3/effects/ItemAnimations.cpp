/*
 * Moves an item that the board already shows: drops it, hides it, draws it into a cell or folds
 * it. `init` takes hold of the item, `startPlay` puts tweens on the effect's clock, and `empty`
 * lets item and layer go. The layer is held by a bare pointer, so it must outlive the play.
 */
#include "match3/effects/ItemAnimations.h"

#include "platform/motion/Tween.h"

#include <numbers>

static constexpr float HALF_TURN = std::numbers::pi_v<float>;

void ItemAnimation::init(std::shared_ptr<DisplayObject> item, Container* layer) {
    _item = std::move(item);
    _layer = layer;
}

void ItemAnimation::empty() {
    _item = nullptr;
    _layer = nullptr;
    BaseAnimation::empty();
}

void ItemAnimation::lift() {
    Container* from = _item->parent();
    Container* layer = _layer ? _layer : from;
    // An item without a parent has no place to carry over and is left alone.
    if (!from)
        return;
    // Worked out before the item is added, since that changes its parent. An item already in the
    // layer keeps its place and is only brought to the top.
    const Point place = from == layer ? _item->position() : layer->toLocal(from->toGlobal(_item->position()));
    layer->add(_item);
    _item->setPosition(place);
}

void DropItemAnimation::startPlay() {
    static constexpr double UP_TIME = 0.1, DOWN_TIME = 0.7, FADE_TIME = 0.1;
    static constexpr float TOP_SIZE = 1.5f, LAST_SIZE = 2;
    static constexpr float DEPTH = 800 * BoardArt::CELL / 82, HOP = 20 * BoardArt::CELL / 82;
    lift();
    const Point start = _item->position();
    const float scale = _item->scaleX();
    const auto unit = [this] { return static_cast<float>(random().unit()); };
    // Up to 1.25 hops to either side, about 39 points. The turn is between a half and a whole one,
    // either way.
    const float aside = HOP * (1.25f - 2.5f * unit());
    const float turn = HALF_TURN * (1 + unit()) * (unit() > 0.5f ? 1 : -1);

    auto fall = std::make_shared<Tween>(_item, DOWN_TIME, Ease::IN);
    fall->to(X, start.x).to(Y, start.y + DEPTH).to(SCALE, LAST_SIZE * scale);
    tween(clock(), _item, UP_TIME, Ease::OUT)
        .to(X, start.x + aside)
        .to(Y, start.y - HOP)
        .to(SCALE, TOP_SIZE * scale)
        .next(std::move(fall));
    // On a tall screen its fall ends in sight.
    tween(clock(), _item, FADE_TIME).delay(UP_TIME + DOWN_TIME - FADE_TIME).to(ALPHA, 0);
    // Ends together with the fall and the fade, at 0.8 seconds, so it speaks for all three.
    tween(clock(), _item, UP_TIME + DOWN_TIME).to(ROTATION, turn).onComplete([this] {
        // The item is taken off first, because the callback may empty the effect, and `_item` with
        // it.
        _item->removeFromParent();
        onAnimationComplete();
    });
}

void HideItemAnimation::startPlay() {
    lift();
    auto fade = std::make_shared<Tween>(_item, 0.6, Ease::IN);
    fade->to(ALPHA, 0).onComplete([this] {
        _item->removeFromParent(true);
        onAnimationComplete();
    });
    tween(clock(), _item, 0.2, Ease::OUT).to(SCALE, 1.4f * _item->scaleX()).next(std::move(fade));
}

void FlyItemToTransformAnimation::init(std::shared_ptr<DisplayObject> item, Point target) {
    ItemAnimation::init(std::move(item));
    _target = target;
}

// There is no lift here: the target is in the coordinates of the item's present parent, which a
// lift could change.
void FlyItemToTransformAnimation::startPlay() {
    static constexpr double LIFT_TIME = 0.33, FLY_TIME = 0.33;
    const float scale = _item->scaleX();
    const auto unit = [this] { return static_cast<float>(random().unit()); };
    // At most two thirds of a half turn, about 120 degrees, either way.
    const float turn = (1 - 2 * unit()) * (0.166f + 0.5f * unit()) * HALF_TURN;
    auto fly = std::make_shared<Tween>(_item, FLY_TIME, Ease::IN);
    fly->to(X, _target.x).to(Y, _target.y).to(SCALE, scale).onComplete([this] { onAnimationComplete(); });
    tween(clock(), _item, LIFT_TIME, Ease::OUT).to(SCALE, 2 * scale).to(ROTATION, turn).next(std::move(fly));
}

void ColorizeItemAnimation::init(std::shared_ptr<DisplayObject> item, std::function<void()> onFolded) {
    ItemAnimation::init(std::move(item));
    _onFolded = std::move(onFolded);
}

void ColorizeItemAnimation::empty() {
    _onFolded = nullptr;
    ItemAnimation::empty();
}

void ColorizeItemAnimation::startPlay() {
    static constexpr double TIME = 0.2, PAUSE = 0.05;
    // Folding takes 0.2 seconds, the pause 0.05 and unfolding 0.2. `_onFolded` runs between the
    // two, at a scale of 0.1, and must hold a function.
    tween(clock(), _item, TIME, Ease::OUT_BOUNCE)
        .to(SCALE, 0.1f)
        .repeat(2, true, PAUSE)
        .onRepeat([this] { _onFolded(); })
        .onComplete([this] { onAnimationComplete(); });
}
