// A word on a plain rectangle that does something when it is tapped. The developer's tools are made of these.
#pragma once

#include "platform/display/Image.h"
#include "platform/text/Text.h"

class LabelButton : public Container {
public:
    static constexpr const char* FONT = "Andika";
    static constexpr Color TEXT_COLOR = 0xcccccc;
    static constexpr float ROWS_PER_LETTER = 0.62F; // a label's size in a row of the height 1

    // As wide as its label, unless a width is given.
    LabelButton(std::string label, float height, Color color, std::function<void()> clicked, float width = 0);

    std::function<void()> pressed, clicked;
    const std::string& label() const { return _text->text(); }
    void setLabel(std::string label) { _text->setText(std::move(label)); }
    void setColors(Color ground, Color text);

private:
    std::shared_ptr<Quad> _ground;
    std::shared_ptr<Text> _text;
    Listener _touches;
};
