/*
 * Shows a hand in the layer of dialogs and moves it with tweens on the game's clock. `pointAt`
 * compares twelve places round a thing and beckons from the one that hides least; `setPath` starts
 * a chain in which `pulse` and `glide` call each other; `setPoints` beckons at one place until
 * `nextPoint` drops it. The callbacks hold a bare `this`, so the destructor removes the tweens by
 * their target, the image, before it goes.
 */
#include "game/tutorial/HelpArrow.h"

#include "core/SystemManager.h"
#include "hud/dialogs/Curtain.h"
#include "platform/motion/Tween.h"

#include <numbers>

// Angles are in radians and y runs downwards, so a quarter turn points down, and ASLANT, at 225
// degrees, points up and to the left.
static constexpr float TO_THE_LEFT = std::numbers::pi_v<float>, DOWNWARDS = TO_THE_LEFT / 2;
// On the board it comes from the lower right, so that it hides no gem of the same row or column.
static constexpr float ASLANT = TO_THE_LEFT * 1.25f;
// How far it draws back from a thing and from a gem, as a share of its length, and in how many seconds.
static constexpr float BOUNCE = 0.3f, POINTING = 0.5f;
static constexpr double BOUNCE_SECONDS = 0.75, POINTING_SECONDS = 0.7;

static Clock& gameClock() {
    return SystemManager::getInstance()->clock();
}

HelpArrow::HelpArrow(std::shared_ptr<Texture> picture, float size)
    : _image(std::make_shared<Image>(std::move(picture))),
      _scale(size / std::max(1.0f, std::max(_image->width(), _image->height()))) {
    // At rotation 0 the hand points to the right, so the middle of its right edge is what
    // `setPosition` puts on the target.
    _image->setPivot({_image->width(), _image->height() / 2}); // its tip
    _image->setScale(_scale);
    _image->setTouchable(false);
    SystemManager::getInstance()->dialogsLayer()->insert(_image, BetweenScreensMediator::NUM_LAYER - 1);
}

HelpArrow::~HelpArrow() {
    gameClock().removeWithTarget(_image.get());
    _image->removeFromParent(true);
}

float HelpArrow::length() const {
    return _image->ownBounds().width * _scale;
}

// A hand that points to the left is mirrored, so that it doesn't lie on its back.
void HelpArrow::place(Point tip, float rotation) {
    // A running tween would pull the hand away from its new place. One that is cut short may leave
    // it enlarged, so the scale is set again as well.
    gameClock().removeWithTarget(_image.get());
    _image->setPosition(tip);
    _image->setRotation(rotation);
    _image->setScale(_scale);
    if (rotation == TO_THE_LEFT || rotation == ASLANT)
        _image->setScaleY(-_scale);
}

void HelpArrow::pointAt(const Rect& thing, const FreePlaces& places) {
    Point tip;
    float rotation = 0, least = std::numeric_limits<float>::max();
    const auto consider = [&](Point edge, float way) {
        constexpr float FINGERTIP = 0.2f; // touches the thing, and hides nothing of it
        // Measures from a fifth of the length outside the edge, so the thing itself doesn't count
        // as hidden. With a length of 100 the base lies 20 away and the area reaches 110 behind
        // it, which is the same 130 from the edge as at the end of the bounce.
        const Point base = edge - Point{std::cos(way), std::sin(way)} * (length() * FINGERTIP);
        const float hidden = places.hiddenBy(areaAt(base, way, BOUNCE - FINGERTIP));
        // Among equals the first one stays, so the middle of a side wins over its quarters.
        if (hidden >= least)
            return;
        tip = edge;
        rotation = way;
        least = hidden;
    };
    for (const float share : {0.5f, 0.25f, 0.75f}) { // of each side
        const float x = thing.x + share * thing.width, y = thing.y + share * thing.height;
        consider({thing.x, y}, 0);
        consider({thing.right(), y}, TO_THE_LEFT);
        consider({x, thing.y}, DOWNWARDS);
        consider({x, thing.bottom()}, -DOWNWARDS);
    }
    place(tip, rotation);
    _area = areaAt(tip, rotation, BOUNCE);
    beckon(BOUNCE, BOUNCE_SECONDS);
}

// What it covers while it draws back by a share of its length.
Rect HelpArrow::areaAt(Point tip, float rotation, float way) const {
    const float cos = std::cos(rotation), sin = std::sin(rotation),
                height = _image->ownBounds().height * _scale;
    return Matrix{cos, sin, -sin, cos, tip.x, tip.y}.map(
        {-length() * (1 + way), -height / 2, length() * (1 + way), height});
}

void HelpArrow::beckon(float share, double seconds) {
    const Point back = _image->position() -
                       Point{std::cos(_image->rotation()), std::sin(_image->rotation())} * (length() * share);
    tween(gameClock(), _image, seconds).to(X, back.x).to(Y, back.y).repeat(0, true);
}

// From gem to gem

void HelpArrow::setPath(std::vector<Point> path) {
    _path = std::move(path);
    if (_path.size() < 2)
        return pointAtFirstPlace();
    _mode = Mode::WALKING;
    // One box round the hand at all the places also takes in the straight ways between them.
    for (const Point place : _path)
        _area = _area.united(areaAt(place, ASLANT, 0));
    place(_start = _path.front(), ASLANT);
    pulse();
}

void HelpArrow::setPoints(std::vector<Point> points) {
    _path = std::move(points);
    _mode = Mode::POINT_BY_POINT;
    pointAtFirstPlace();
}

void HelpArrow::pointAtFirstPlace() {
    if (_path.empty())
        return setVisible(false);
    place(_path.front(), ASLANT);
    _area = areaAt(_path.front(), ASLANT, POINTING);
    beckon(POINTING, POINTING_SECONDS);
}

void HelpArrow::nextPoint() {
    // With two places left, the first call points at the second one, and the next call leaves
    // none, which hides the hand.
    if (_mode == Mode::POINT_BY_POINT && !_path.empty())
        setPoints({_path.begin() + 1, _path.end()});
}

void HelpArrow::setVisible(bool isVisible) {
    // A `glide` that is due while the hand is hidden returns at once and breaks the chain. Showing
    // the hand again therefore puts it where it was heading and starts anew; if it was visible
    // already, nothing restarts.
    const bool goesOn = isVisible && !visible() && _mode == Mode::WALKING;
    _image->setVisible(isVisible);
    if (!goesOn)
        return;
    place(_path.front(), ASLANT);
    glide();
}

void HelpArrow::pulse() {
    constexpr double SECONDS = 0.3;
    constexpr float GROWTH = 1.2f;
    // SCALE_Y stays negative because `place` has mirrored the hand for ASLANT.
    tween(gameClock(), _image, SECONDS)
        .to(X, _image->x() + 0.1f * length())
        .to(SCALE_X, _scale * GROWTH)
        .to(SCALE_Y, -_scale * GROWTH)
        .repeat(2, true)
        .onComplete([this] { glide(); });
}

void HelpArrow::glide() {
    constexpr double SECONDS = 1;
    if (!visible())
        return;
    // The front is always the place being headed for: A, B, C becomes B, C, A on the way to B.
    // When A is in front again the round is complete, and `pulse` marks the start. `setPath` comes
    // here only with two places or more, so there is a second one to turn to.
    std::ranges::rotate(_path, _path.begin() + 1);
    const Point next = _path[0];
    tween(gameClock(), _image, SECONDS).to(X, next.x).to(Y, next.y).onComplete([this] {
        if (_path[0] == _start)
            pulse();
        else
            glide();
    });
}
