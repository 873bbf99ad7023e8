/*
 * Animates the ship and its shadow, which are separate containers so that each can move and scale
 * alone. Bobbing and flying both begin with stop(), which takes the tweens off both, so that the
 * two never pull at the same container. Bobbing starts itself again when it ends, and a flight
 * ends in bobbing. Size and position come from what assignView() creates, so they mean nothing
 * before it has run.
 */
#include "map/airship/AirShipView.h"

#include "core/config/Device.h"
#include "framework/motion/MotionPaths.h"
#include "platform/display/Image.h"

void AirShipView::assignView() {
    _ship = std::make_shared<Container>();
    _shadow = std::make_shared<Container>();
    _puppet.initialize(_pictures, _ship);
    _puppet.play("Airship", "anim_airship_idle", nullptr, 0);
    if (const auto picture = _pictures->getImage("ImageShadowAirship"))
        _shadow->add(picture);
    for (const auto& part : {_shadow, _ship}) {
        // The pivot needs the finished contents to find their middle. The shadow is added first
        // and so lies behind the ship.
        part->setPivot(part->ownBounds().center());
        displayContainer()->add(part);
    }
    _ship->setScale(0.75f);
    // Measured after scaling, because the search for free places needs the size as seen. The
    // shadow's place depends on it too, so it must be set before bob().
    _size = {_ship->width(), _ship->height()};
    viewObject()->setTouchable(false);
    bob();
}

void AirShipView::unassignView() {
    stop();
    _puppet.dispose();
    displayContainer()->removeAll(true);
}

void AirShipView::stop() {
    clock().removeWithTarget(_ship.get());
    clock().removeWithTarget(_shadow.get());
    _shadow->setVisible(false);
    _isFlying = false;
}

// The shadow begins transparent and at this scale; the caller makes it grow.
void AirShipView::showShadow(float scale) {
    _shadow->setVisible(true);
    _shadow->setPosition(below(position()));
    _shadow->setScale(scale);
    _shadow->setAlpha(0);
}

void AirShipView::bob() {
    const float depth = 10 * Device::qualityCoeff();
    constexpr double SECONDS = 1;
    stop();
    showShadow(0.1f);
    tween(clock(), _shadow, SECONDS).to(SCALE, 1).to(ALPHA, 1);
    // Waits until the first tween is done: the shadow grows for one second and fades during the
    // next.
    tween(clock(), _shadow, SECONDS).delay(SECONDS).to(SCALE, 0.5f).to(ALPHA, 0);
    tween(clock(), _ship, SECONDS).to(Y, _ship->y() + depth).repeat(2, true).onComplete(forView([this] {
        bob();
    }));
}

void AirShipView::setPosition(Point place) {
    const float near = 20 * Device::qualityCoeff();
    // A small difference is ignored, which also spares the bobbing a restart.
    if ((place - position()).length() <= near)
        return;
    _ship->setPosition(place);
    bob();
}

void AirShipView::moveTo(Point place) {
    const float shipSpeed = 200 * Device::qualityCoeff();
    stop();
    // Has to follow stop(), which clears the flag.
    _isFlying = true;
    const CannonBallPath path{.from = position(),
                              .to = place,
                              .rotateAlongPath = false,
                              .scaleFrom = _ship->scaleY(),
                              .scaleTo = _ship->scaleY(),
                              .revertX = place.x < position().x};
    // At a coefficient of 1, a path of 600 gives 600 / 200 / 3 = 1 second for each half, so 2
    // seconds of flight.
    const double half = path.distance() / shipSpeed / 3;
    fly(clock(), _ship, path, 2 * half, Ease::IN_OUT).onComplete(forView([this] {
        // bob() clears the flying flag through stop(). It must run before the event, whose
        // listener may want to send the ship off again and would be refused during a flight.
        bob();
        dispatch(MOVE_COMPLETE);
    }));

    // The shadow does not follow the arc: it slides along the ground through the midpoint, where
    // it is largest and darkest.
    const Point middle = below((path.from + place) * 0.5f), end = below(place);
    showShadow(0.5f);
    tween(clock(), _shadow, half, Ease::IN).to(SCALE, 1).to(ALPHA, 1).to(X, middle.x).to(Y, middle.y);
    tween(clock(), _shadow, half, Ease::OUT)
        .delay(half)
        .to(SCALE, 0.5f)
        .to(ALPHA, 0)
        .to(X, end.x)
        .to(Y, end.y);
}
