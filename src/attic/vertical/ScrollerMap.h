// Drags its view, the layer of all lands, up and down, and tells which of them must be built.
#pragma once

#include "attic/vertical/MapControllerBase.h"
#include "framework/components/GUIComponent.h"

namespace vertical {

// The sky behind the lands.
class HiddenLayer : public GUIComponent {
public:
    explicit HiddenLayer(std::string className = "Sky_1") {
        setViewClassName(std::move(className));
        viewOptions.isScale = false;
    }
};

class ScrollerMap : public Component {
public:
    static constexpr Event<Point> MAP_CLICK_BEGAN{"map_click_began"}; // with where the last drag ended

    explicit ScrollerMap(MapControllerBase& controller) : _controller(controller) {}

    void moveToPlayerPoint(const DisplayObject& point); // to the middle of the window, with the next frame
    void onUpdate(); // measures the sky, and the first time also its own limit

    bool isScrollEnabled = true;
    bool freezed = false; // it has not moved since the last frame

private:
    void assignView() override;
    void unassignView() override { clock().removeWithTarget(viewObject().get()); }
    void touched(const Touch& touch);
    void keepInLimits();
    float downLimit() const;
    void checkLoad();

    MapControllerBase& _controller;
    std::optional<float> _rightLimit;
    float _skyHeight = 0, _pointerY = 0, _previousY = 0;
    bool _isStartScroll = false;
};

}
