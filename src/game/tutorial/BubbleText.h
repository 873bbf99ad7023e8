// What a lesson says, in a speech bubble above the game and below the curtain between screens.
#pragma once

#include "framework/layouts/GUIView.h"

class BubbleText {
public:
    // It stands over `area`, or below it where there is no room, and its tail hangs at `x`.
    BubbleText(const Pack& pack, const std::string& text, const Rect& area, float x);
    ~BubbleText();
    BubbleText(const BubbleText&) = delete;

private:
    std::shared_ptr<GUIView> _view; // none where the pack has none
};
