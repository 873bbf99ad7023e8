// Lets a finger push the map sideways. It glides on and slows down, and never shows what lies beyond. Its
// view is the layer that moves.
#pragma once

#include "framework/components/Component.h"

class DragAndMove : public Component {
public:
    static constexpr Event<> DRAG_MAP{"drag_map"};
    static constexpr Event<Point> STOP_DRAG_MAP{"stop_drag_map"}; // where the layer is as the finger lifts
    static constexpr float TAP_REACH = 30; // a finger that pushes the layer no further may have meant a tap

    // The lands are wide: the wider they are, the further a finger pushes them. An event's map is not.
    enum class Kind { LANDS, EVENT };
    explicit DragAndMove(Kind kind) : _kind(kind) {}

    Lock& swapLock() { return _swapLock; } // while it is held, fingers don't move the map

    // With `moveNow` the lands glide to `x`, or without `animated` jump left by it. An event's map only
    // jumps, and comes back to that place at every resize.
    void setViewXPosition(int x, bool moveNow = false, bool animated = false);
    void resetPositionMap(float x = 0) { viewObject()->setPosition({x, 0}); }
    void reset();
    void onAppResize(float mapWidth); // in the layer's own measure

    float furthestOffset() const { return _furthestOffset; } // to the left, in the layer's own measure
    // How far the finger that came down last has pushed the layer, with what the next frames will show of it.
    float dragDistance() const;

    // The maps of the game leave these as they are.
    float friction = 0.95f; // what is left of the speed after a sixtieth of a second
    Point limitContainer;   // the layer goes no further right or down
    void setParallaxFunction(std::function<void(Point layer)> function) { _parallax = std::move(function); }

private:
    void assignView() override;
    void unassignView() override { clock().removeWithTarget(viewObject().get()); }
    void touched(const Touch& touch);
    void frame();
    float leverage() const;
    Point allowed(Point wanted) const;
    void limitMovingPath();

    const Kind _kind;
    Lock _swapLock;
    std::function<void(Point)> _parallax;
    std::optional<int> _touchID; // of the finger that holds the map
    Point _finger, _oldFinger;   // on the stage, now and a frame ago
    Point _start, _grip;         // the layer when the finger came down, and the finger's place on it
    Point _pull;                 // the layer's way in the next frame, while it is held
    Point _flick;                // its way for what the finger did after the last frame, before it lifted
    Point _throw;                // its way in a sixtieth of a second, once it is let go
    double _lastFrame = 0;
    float _mapWidth = 0, _furthestOffset = 0, _restingOffset = 0;
};
