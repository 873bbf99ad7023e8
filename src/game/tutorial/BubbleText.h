// What a lesson says, in a speech bubble above the game and below the curtain between screens.
#pragma once

#include "framework/layouts/GUIView.h"

class Text;

class BubbleText {
public:
    // Shows nothing for an empty text.
    BubbleText(const Pack& pack, const std::string& text);
    ~BubbleText();
    BubbleText(const BubbleText&) = delete;

    // Where it covers least of what the lesson is about, the board and all else that counts.
    void placeWhereFree(const Rect& subject, const Rect& board, const std::vector<Rect>& others);
    // Beside something on the stage, where each kind of step wants it.
    void placeBeside(const Rect& object, std::string_view stepName);

private:
    void fitTo(Text& words);
    Point size() const;
    void moveTo(Point place);

    std::shared_ptr<GUIView> _view;
};
