// What a lesson says, in a speech bubble above the game and below the curtain between screens.
#pragma once

#include "framework/layouts/GUIView.h"

class BubbleText {
public:
    // Shows nothing for an empty text.
    BubbleText(const Pack& pack, const std::string& text);
    ~BubbleText();
    BubbleText(const BubbleText&) = delete;

    // In the middle at the top, or else at the bottom where it would cover what the lesson is about.
    void placeAtEdge(const Rect& subject);
    // Beside something on the stage, where each kind of step wants it.
    void placeBeside(const Rect& object, std::string_view stepName);

private:
    Point size() const;
    void moveTo(Point place);

    std::shared_ptr<GUIView> _view;
};
