// Lets a finger push the map sideways. It glides on and slows down, and never shows what lies beyond.
#pragma once

#include "framework/components/Component.h"

class DragAndMove : public Component {
public:
    // The window is as wide as this, in the map's own measure.
    void setWindow(float width);
    // So that this place of the map is in the middle, as far as the map reaches.
    void showMiddle(float x, bool isAnimated);

    std::function<float()> landWidth;
    bool blockSwap = false; // while presents fly

private:
    static constexpr float TAP_REACH = 30; // a finger that moves the map by less chooses a level

    void assignView() override;
    void unassignView() override { clock().cancel(_frames); }
    void touched(const Touch& touch);
    void frame(double seconds);
    void moveTo(float x);

    float _window = 0;
    float _speed = 0; // a second
    float _start = 0, _finger = 0;
    bool _isHeld = false;
    CallId _frames = 0;
};
