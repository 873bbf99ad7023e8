/*
 * Carries a collected item to a point on the stage: as it is, as a token, as bubbles, or in a
 * plainer form that swells on the way. Playing starts by lifting the item into the layer and
 * turning the target into the layer's coordinates. Token and item then share one path through
 * `fly` and `swingOut`, while bubbles go straight to the end. Token, bubbles and trail are
 * children of the effect but are placed in layer coordinates, so the effect must lie at the
 * layer's origin, unscaled.
 */
#include "match3/effects/CollectItemAnimation.h"

#include "core/Log.h"
#include "match3/effects/ColorSplash.h"
#include "match3/effects/ParticleGenerator.h"
#include "platform/display/Image.h"
#include "platform/motion/Tween.h"

#include <numbers>

static constexpr double FOLD_TIME = 1.0 / 6;
static constexpr const char* TOKENS[] = {"ElementAvatarred",   "ElementAvatarOrange", "ElementAvatarYellow",
                                         "ElementAvatarGreen", "ElementAvatarBlue",   "ElementAvatarPink"};

void CollectItemAnimation::init(std::shared_ptr<DisplayObject> item, Container& layer, const Flight& flight,
                                std::function<void()> onArrival) {
    ItemAnimation::init(std::move(item), &layer);
    _flight = flight;
    _onArrival = std::move(onArrival);
}

// Token, bubbles and trail are made anew for every flight, so they all go here; an effect used
// again would otherwise still hold the old ones.
void CollectItemAnimation::empty() {
    _onArrival = nullptr;
    removeAll(true);
    _trail = nullptr;
    _flying = nullptr;
    ItemAnimation::empty();
}

void CollectItemAnimation::startPlay() {
    Log::info(LOG, "startPlay");
    lift();
    // Added after the lift, so that what the effect draws lies above the item.
    _layer->add(shared_from_this());
    _target = _layer->toLocal(_flight.target);
    switch (_flight.way) {
    case Way::TOKEN:
        return foldIntoToken();
    case Way::BUBBLES:
        return flyAsBubbles();
    case Way::ITSELF:
        return fly(_item);
    }
}

std::shared_ptr<Image> CollectItemAnimation::addImage(const char* texture, Point place, float scale) {
    const auto image = art().image(texture, place);
    image->setScale(scale);
    add(image);
    return image;
}

// A token is drawn larger than it is meant, so that it stays sharp while it swells.
float CollectItemAnimation::scaleOfFlying() const {
    return _flight.way == Way::TOKEN ? 0.85f : 1;
}

// The item shrinks away while the token swells in its place; then the token settles and flies.
// With the factor 0.85 its scale goes from 0.085 to 1.87 to 1.275, and it leaves after a third of
// a second. The colour picks from `TOKENS`, so it must be 0 to 5 here.
void CollectItemAnimation::foldIntoToken() {
    static constexpr float START = 0.1f, LARGEST = 2.2f, SETTLED = 1.5f;
    const auto token = addImage(TOKENS[_flight.color], _item->position(), START * scaleOfFlying());
    tween(clock(), _item, FOLD_TIME).to(SCALE, START * _item->scaleX()).to(ALPHA, 0);
    auto settle = std::make_shared<Tween>(token, FOLD_TIME);
    settle->to(SCALE, SETTLED * scaleOfFlying()).onComplete([this, token] { fly(token); });
    tween(clock(), token, FOLD_TIME).to(SCALE, LARGEST * scaleOfFlying()).next(std::move(settle));
}

void CollectItemAnimation::fly(const std::shared_ptr<DisplayObject>& object) {
    static constexpr float TURN = 2 * std::numbers::pi_v<float>;
    // Set before the trail starts, because the trail takes its first place from it.
    _flying = object;
    if (_flight.color >= 0)
        startTrail();
    // Turns once, either way round. The trail is a child of the effect and not of the flying
    // object, so each update has to move it along.
    tween(clock(), object, _flight.seconds)
        .to(X, _target.x)
        .to(Y, _target.y)
        .to(SCALE, 0.5f * scaleOfFlying())
        .to(ROTATION, random().below(2) ? TURN : -TURN)
        .onUpdate([this] {
            if (_trail)
                _trail->setPosition(_flying->position());
        })
        .onComplete([this] { swingOut(); });
}

void CollectItemAnimation::swingOut() {
    if (_trail)
        _trail->stop();
    auto fade = std::make_shared<Tween>(_flying, 1.0 / 3);
    fade->to(SCALE, 0.2f * scaleOfFlying()).to(ALPHA, 0).onComplete([this] { onAnimationComplete(); });
    tween(clock(), _flying, 1.0 / 6).to(SCALE, scaleOfFlying()).next(std::move(fade));
    // Called last, when the swing and the fade are already on the clock; the effect itself ends
    // half a second later. It must hold a function, or the call throws.
    _onArrival();
}

// Sparks, and puffs of torn paper. The splash is drawn as large as a cell, and a puff is half of that.
void CollectItemAnimation::startTrail() {
    static constexpr float PUFF = 0.5f;
    add(_trail = std::make_shared<ParticleGenerator>(clock(), random().next()));
    _trail->setPosition(_flying->position());
    _trail->pushParticleInQueue({art().texture("SmallParticle"), 1.0 / 5, 0.25, 1, 0.2f, 5});
    _trail->pushParticleInQueue(
        {art().texture(splashPictureOf(_flight.color)), 1.0 / 20, 0.5, 1.2f * PUFF, 0.4f * PUFF, 0, true});
    _trail->startGeneration();
}

// The bubbles set off 0.1 seconds apart from around the item's middle. The first starts a quarter
// of a cell, 32 points, to the left of it and above. `_onArrival` is not called on this way.
void CollectItemAnimation::flyAsBubbles() {
    struct Bubble {
        Point place; // in parts of the label's size
        float scale;
    };
    static constexpr Bubble BUBBLES[] = {{{-0.25f, -0.25f}, 1.2f}, {{-0.25f, 0.25f}, 1.4f}, {{0.25f, 0}, 1}};
    double delay = 0;
    for (const Bubble& bubble : BUBBLES) {
        const auto image =
            addImage("flying_bubble", _item->position() + bubble.place * BoardArt::CELL, bubble.scale);
        Tween& flight = tween(clock(), image, _flight.seconds).delay(delay);
        // All fly equally long, so the last to leave is the last to land and can end the effect.
        // With 0.5 seconds of flight they land at 0.5, 0.6 and 0.7.
        flight.to(X, _target.x)
            .to(Y, _target.y)
            .onComplete([this, image, isLast = &bubble == std::end(BUBBLES) - 1] {
                image->setVisible(false);
                if (isLast)
                    onAnimationComplete();
            });
        delay += 0.1;
    }
}

void SimpleCollectItemAnimation::init(std::shared_ptr<DisplayObject> item, Container& layer, Point target,
                                      double seconds, std::shared_ptr<DisplayObject> shadow) {
    ItemAnimation::init(std::move(item), &layer);
    _target = target;
    _seconds = seconds;
    _shadow = std::move(shadow);
}

void SimpleCollectItemAnimation::empty() {
    _shadow = nullptr;
    ItemAnimation::empty();
}

void SimpleCollectItemAnimation::startPlay() {
    lift();
    // Turned into layer coordinates only now, so the aim is still right if the layer has moved
    // since `init`.
    const Point target = _layer->toLocal(_target);
    // From 45 to 59 degrees.
    const auto degrees = static_cast<float>(45 + random().below(15));
    // Two runs of half the time, the second one backwards, so the item is largest halfway and back
    // at its own size on arrival.
    tween(clock(), _item, _seconds / 2).to(SCALE, 2 * _item->scaleX()).repeat(2, true);
    if (_shadow) {
        _shadow->setAlpha(0.3f);
        tween(clock(), _shadow, _seconds / 2)
            .to(SCALE, 1.5f * _shadow->scaleX())
            .to(ALPHA, 0)
            .repeat(2, true);
    }
    tween(clock(), _item, _seconds)
        .to(X, target.x)
        .to(Y, target.y)
        .to(ROTATION, degrees / 180 * std::numbers::pi_v<float>)
        .onComplete([this] { onAnimationComplete(); });
}
