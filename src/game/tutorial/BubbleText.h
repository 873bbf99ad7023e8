// What a lesson says, in a speech bubble above the game and below the curtain between screens.
#pragma once

#include "framework/layouts/GUIView.h"
#include "game/tutorial/FreePlaces.h"

class Text;

class BubbleText {
public:
    // Shows nothing for an empty text.
    BubbleText(const Pack& pack, const std::string& text);
    ~BubbleText();
    BubbleText(const BubbleText&) = delete;

    // Close to what it speaks of.
    void place(const FreePlaces& places, const Rect& subject);
    Rect area() const; // among the dialogs

private:
    void fitTo(Text& words);

    std::shared_ptr<GUIView> _view;
};
