/*
 * Builds the turning wheel, spins it to a given sector and lifts the prize off it. Everything in
 * the view is moved into one container that turns around the disc's middle, while the lights and
 * the lifted prize live in a separate layer that doesn't turn. A spin runs from rollWheel()
 * through turned(), called at each step of the tween, to liftPrize(), and ends with
 * ROLL_COMPLETED. The prize stays in the layer until the next spin puts it back.
 */
#include "features/wheel/WheelComponent.h"

#include "core/utils/MathUtil.h"
#include "platform/display/Image.h"
#include "platform/motion/Tween.h"
#include "shop/WheelModel.h"

#include <cmath>
#include <numbers>

namespace {

constexpr const char *TONGUE = "AnimLight", *HUB = "AnimCenterLight", *RAYS = "AnimLighting";
constexpr float REST_DEGREES = -15; // the first sector then stands under the tongue

constexpr float radians(float degrees) {
    return degrees * std::numbers::pi_v<float> / 180;
}

}

WheelComponent::WheelComponent(Pack pack, std::vector<WheelItemData> items,
                               std::shared_ptr<Container> animationLayer)
    : _pack(std::move(pack)),
      _items(std::move(items)),
      _layer(std::move(animationLayer)) {}

void WheelComponent::assignView() {
    _layer->setTouchable(false);
    // A missing image still takes its place as null, so that an index means the same in _pictures
    // and _items.
    for (int index = 0; index < static_cast<int>(_items.size()); ++index)
        _pictures.push_back(createItem(index));

    // All that turns, around the middle of the disc, wherever a new size of the window puts the wheel.
    const Point middle = part("WheelDisc").bounds(viewObject().get()).center();
    const auto view = displayContainer();
    _disc = std::make_shared<Container>();
    // Adding a child to the disc takes it out of the view, which is what ends the loop. Taking the
    // first each time keeps their order.
    while (view->count() > 0)
        _disc->add(view->at(0));
    _disc->setName("TurningDisc");
    view->add(_disc);
    // Pivot and position are the same point, so nothing shifts when the children change their
    // parent, and the disc turns around its middle.
    _disc->setPivot(middle);
    _disc->setPosition(middle);
    _disc->setRotation(radians(REST_DEGREES));

    // The layer as it was drawn: whatever joins it later reaches further.
    _room = _layer->ownBounds();
    _lights.initialize(_pack, _layer);
    _lights.displayObject()->setPosition(_room.center());
    _lights.play(HUB, "Idle");
    _lights.play(TONGUE, "Idle");
    _lights.play(RAYS, "Start");
}

std::shared_ptr<Image> WheelComponent::createItem(int index) {
    const auto picture = _pack->getImage(_items[index].imageName);
    if (!picture)
        return nullptr;
    // The holders are numbered from 1: index 0 goes into WheelItem1.
    Container& holder = container("WheelItem" + std::to_string(index + 1) + ".ContainerImage");
    const Rect room = holder.ownBounds();
    picture->setPivot({picture->width() / 2, picture->height() / 2});
    picture->setPosition(room.center());
    // Fitted by height alone: a picture 200 high in a room of 100 gets the scale 0.5.
    picture->setScale(room.height / picture->height());
    holder.add(picture);
    return picture;
}

void WheelComponent::unassignView() {
    _lights.dispose();
    _pictures.clear();
    _disc = nullptr;
    _prize = _prizeDisc = nullptr;
}

void WheelComponent::rollWheel(int index) {
    // Must come before _prize is replaced, as it is the old prize that goes back.
    reset();
    _prize = index < 0 ? nullptr : _pictures[index];
    _disc->setRotation(std::remainder(_disc->rotation(), radians(360))); // The last spin's turns don't count.
    _sector = -1;
    _lights.play(HUB, "Action");
    const float sectorDegrees = 360.0f / static_cast<float>(_items.size()),
                turns = static_cast<float>(MathUtil::random.between(2, 3));
    // With 8 sectors of 45 degrees, index 2 and 2 turns, this is 360 - 90 + 720 - 15 = 975, which
    // looks like -105: two sectors back from rest. An index of -1 stops where index 0 would.
    const float end =
        360 - sectorDegrees * static_cast<float>(std::max(0, index)) + 360 * turns + REST_DEGREES;
    tween(clock(), _disc, SPIN_TIME_SEC, Ease::OUT)
        .to(ROTATION, radians(end))
        .onUpdate(forView([this] { turned(); }))
        .onComplete(forView([this] { liftPrize(); }));
}

// The tongue is flicked once for each sector that passes.
void WheelComponent::turned() {
    const float sector = radians(360) / static_cast<float>(_items.size());
    // The angle is first brought into -180 to 180 degrees. With 8 sectors, 100 degrees give 2, and
    // 200 degrees count as -160 and give -4. Only a change of this number matters, not its value.
    const int now = static_cast<int>(std::floor(std::remainder(_disc->rotation(), radians(360)) / sector));
    if (std::exchange(_sector, now) != now)
        _lights.play(TONGUE, "Action");
}

void WheelComponent::liftPrize() {
    constexpr double SCALE_UP_TIME = 0.5, SCALE_DOWN_TIME = 1.0 / 6, MOVE_TO_CENTER_TIME = 1.0 / 6;
    _lights.play(TONGUE, "Idle");
    _lights.play(HUB, "Idle");
    // Also the case for a prize whose image was missing: the roll is complete at once.
    if (!_prize)
        return dispatch(ROLL_COMPLETED);
    _prizeHolder = _prize->parent();
    _prizePlace = _prize->matrix();
    // Taken while the prize still hangs in the turned disc. Set again in the layer, it keeps the
    // prize from jumping when its parent changes.
    const Matrix place = _prize->matrixTo(_layer.get());
    if ((_prizeDisc = _pack->getImage("prize_disc"))) {
        _prizeDisc->setName("PrizeDisc");
        _prizeDisc->setPivot({_prizeDisc->width() / 2, _prizeDisc->height() / 2});
        _layer->add(_prizeDisc);
    }
    // Added after its disc, to be drawn above it.
    _layer->add(_prize);
    _prize->setMatrix(place);

    if (_prizeDisc) {
        _prizeDisc->setPosition(_room.center());
        _prizeDisc->setScale(0);
        // In a room 360 wide the disc grows to 360 / 1.8 = 200.
        tween(clock(), _prizeDisc, SCALE_UP_TIME)
            .to(SCALE, _room.width / 1.8f / _prizeDisc->texture()->width());
    }
    // The scale at which the longer side fills a third of the room. In a room 300 wide the prize
    // grows to 200 and settles at 150.
    const float size = _room.width / 3 / std::max(_prize->texture()->width(), _prize->texture()->height());
    // The chain is built from its end, since each tween needs the next one: grow, settle, move to
    // the centre. ROLL_COMPLETED thus comes about 0.83 seconds after the wheel stands.
    auto move = std::make_shared<Tween>(_prize, MOVE_TO_CENTER_TIME);
    move->to(X, _room.center().x).to(Y, _room.center().y).onComplete(forView([this] {
        _lights.play(RAYS, "Action");
        dispatch(ROLL_COMPLETED);
    }));
    auto settle = std::make_shared<Tween>(_prize, SCALE_DOWN_TIME);
    settle->to(SCALE, 1.5f * size).next(move);
    tween(clock(), _prize, SCALE_UP_TIME).to(SCALE, 2 * size).next(settle);
}

// The last prize goes back to its place.
void WheelComponent::reset() {
    // Nothing was lifted, as before the first spin or after one without a prize.
    if (!_prize || !_prizeHolder)
        return;
    if (_prizeDisc)
        std::exchange(_prizeDisc, nullptr)->removeFromParent(true);
    std::exchange(_prizeHolder, nullptr)->add(_prize);
    _prize->setMatrix(_prizePlace);
    _lights.play(RAYS, "Hide");
}
