// The paper airship and its shadow: it bobs where it is, or flies in an arc. Its view is an empty container,
// and its places are those of its middle.
#pragma once

#include "framework/components/Component.h"
#include "framework/motion/SimpleAnimationComponentExt.h"

class AirShipView : public Component {
public:
    static constexpr Event<> MOVE_COMPLETE{"moveAnimAirShipComplete"};
    static constexpr const char* ANIMATION_ASSET_NAME = "AnimAirship";

    explicit AirShipView(Pack pictures) : _pictures(std::move(pictures)) {}

    Point size() const { return _size; }
    Point position() const { return _ship->position(); }
    bool isFlyingNow() const { return _isFlying; }
    void setPosition(Point place); // unless it is there already
    void moveTo(Point place);

private:
    void assignView() override;
    void unassignView() override;
    void bob();
    void stop();
    void showShadow(float scale);
    Point below(Point place) const { return {place.x, place.y + _size.y / 2}; }

    const Pack _pictures;
    SimpleAnimationComponentExt _puppet{ANIMATION_ASSET_NAME};
    std::shared_ptr<Container> _ship, _shadow;
    Point _size;
    bool _isFlying = false;
};
