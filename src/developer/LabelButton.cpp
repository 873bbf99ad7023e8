/*
 * Draws a text over a coloured rectangle and turns touches on it into calls of two replaceable
 * functions. The text is made first, because without a given width it decides how wide the
 * rectangle becomes.
 */
#include "developer/LabelButton.h"

LabelButton::LabelButton(std::string label, float height, Color color, std::function<void()> clicked,
                         float width)
    : clicked(std::move(clicked)) {
    constexpr float LONGEST = 2000, MARGIN = 4;
    // Before the label is moved into the text below.
    setName(label);
    _text = std::make_shared<Text>(width > 0 ? width : LONGEST, height, std::move(label),
                                   TextStyle{.font = FONT,
                                             .size = height * ROWS_PER_LETTER,
                                             .color = TEXT_COLOR,
                                             .wrap = false,
                                             .shrink = width > 0});
    if (width == 0) {
        // A label that measures 52 gets a button of 60, with 4 on either side.
        width = _text->textBounds().width + 2 * MARGIN;
        _text->resize(width, height);
    }
    _ground = std::make_shared<Quad>(width, height, color);
    add(_ground);
    add(_text);
    _touches = on(TOUCH, [this](const Touch& touch) {
        if (touch.phase == TouchPhase::BEGAN && pressed)
            pressed();
        // A finger that slides off before it lifts does not count as a tap.
        if (touch.phase == TouchPhase::ENDED && !touch.cancelled && ownBounds().contains(touch.in(*this)))
            this->clicked();
    });
}

void LabelButton::setColors(Color ground, Color text) {
    _ground->setColor(ground);
    _text->setColor(text);
}
