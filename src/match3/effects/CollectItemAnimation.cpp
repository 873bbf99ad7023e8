#include "match3/effects/CollectItemAnimation.h"

#include "platform/display/Image.h"
#include "platform/motion/Tween.h"

#include <numbers>

static constexpr double FOLD_TIME = 1.0 / 6;
static constexpr const char* TOKENS[] = {"ElementAvatarred",   "ElementAvatarOrange", "ElementAvatarYellow",
                                         "ElementAvatarGreen", "ElementAvatarBlue",   "ElementAvatarPink"};
static constexpr const char* PUFFS[] = {"TQ_SplashSmallRed",   "TQ_SplashSmallOrange", "TQ_SplashSmallYellow",
                                        "TQ_SplashSmallGreen", "TQ_SplashSmallBlue",   "TQ_SplashSmallPink"};
static constexpr const char* SPARK = "SmallParticle";

void CollectItemAnimation::init(std::shared_ptr<DisplayObject> item, Container& layer, const Flight& flight,
                                std::function<void()> onArrival) {
    ItemAnimation::init(std::move(item), &layer);
    _flight = flight;
    _onArrival = std::move(onArrival);
}

void CollectItemAnimation::empty() {
    _onArrival = nullptr;
    for (const auto& image : _images)
        image->setVisible(false);
    _shown = 0;
    _flying = nullptr;
    ItemAnimation::empty();
}

void CollectItemAnimation::startPlay() {
    lift();
    _layer->insert(shared_from_this(), 0);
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

// One of its own pictures, the next one that it does not show yet.
std::shared_ptr<Image> CollectItemAnimation::addImage(const char* texture, Point place, float scale) {
    if (_shown == _images.size())
        _images.push_back(art().image(texture));
    const std::shared_ptr<Image> image = _images[_shown++];
    const auto& picture = art().texture(texture);
    image->setTexture(picture);
    image->setPivot({picture->width() / 2, picture->height() / 2});
    image->setPosition(place);
    image->setScale(scale);
    image->setRotation(0);
    image->setAlpha(1);
    image->setVisible(true);
    insert(image, 0);
    return image;
}

void CollectItemAnimation::foldIntoToken() {
    static constexpr float START = 0.1f, LARGEST = 1.15f, SETTLED = 0.85f;
    const auto token = addImage(TOKENS[_flight.color], _item->position(), START);
    tween(clock(), _item, FOLD_TIME).to(SCALE, START * _item->scaleX()).to(ALPHA, 0);
    auto settle = std::make_shared<Tween>(token, FOLD_TIME);
    settle->to(SCALE, SETTLED).onComplete([this, token] { fly(token); });
    tween(clock(), token, FOLD_TIME).to(SCALE, LARGEST).next(std::move(settle));
}

void CollectItemAnimation::fly(const std::shared_ptr<DisplayObject>& object) {
    static constexpr float TURN = 2 * std::numbers::pi_v<float>;
    _flying = object;
    if (_flight.color >= 0)
        _trail = clock().repeat(1.0 / 20, [this] { leaveTrail(); });
    tween(clock(), object, _flight.seconds)
        .to(X, _target.x)
        .to(Y, _target.y)
        .to(SCALE, 0.5f)
        .to(ROTATION, random().below(2) ? TURN : -TURN)
        .onComplete([this] { swingOut(); });
}

void CollectItemAnimation::swingOut() {
    clock().cancel(_trail);
    auto fade = std::make_shared<Tween>(_flying, 1.0 / 3);
    fade->to(SCALE, 0.2f).to(ALPHA, 0).onComplete([this] { onAnimationComplete(); });
    tween(clock(), _flying, 1.0 / 6).to(SCALE, 1).next(std::move(fade));
    _onArrival();
}

// Puffs of torn paper, and now and then a spark.
void CollectItemAnimation::leaveTrail() {
    const bool isSpark = ++_puffs % 4 == 0;
    const auto image =
        addImage(isSpark ? SPARK : PUFFS[_flight.color], _flying->position(), isSpark ? 1 : 0.6f);
    tween(clock(), image, isSpark ? 0.25 : 0.5).to(SCALE, 0.2f).to(ALPHA, 0);
}

void CollectItemAnimation::flyAsBubbles() {
    struct Bubble {
        Point place; // in parts of the label's size
        float scale;
    };
    static constexpr Bubble BUBBLES[] = {{{-0.25f, -0.25f}, 1.2f}, {{-0.25f, 0.25f}, 1.4f}, {{0.25f, 0}, 1}};
    tween(clock(), _item, FOLD_TIME, Ease::OUT).to(SCALE, 1.3f * _item->scaleX()).to(ALPHA, 0);
    double delay = 0;
    for (const Bubble& bubble : BUBBLES) {
        const auto image =
            addImage("flying_bubble", _item->position() + bubble.place * BoardArt::CELL, bubble.scale);
        Tween& flight = tween(clock(), image, _flight.seconds).delay(delay);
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
