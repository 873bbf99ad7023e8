// Tells a tap on a picture from a swipe over it, which has to cross a quarter of its width.
#pragma once

#include "platform/basics/Event.h"

#include <optional>

class DisplayObject;
struct Touch;

class PromoDialogMobileSwipeController {
public:
    static constexpr float SWAP_DISTANCE_PERCENT = 0.25f;
    static constexpr int LEFT = -1, TAP = 0, RIGHT = 1;

    PromoDialogMobileSwipeController(DisplayObject& view, std::function<void(int gesture)> report);

private:
    struct Start {
        int finger;
        float x;
    };

    void onTouch(const Touch& touch);

    DisplayObject& _view;
    std::function<void(int)> _report;
    std::optional<Start> _start;
    Listener _touchListener;
};
