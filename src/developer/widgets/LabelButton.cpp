/*
 * Builds a button from a coloured ground and a text, and turns touches into clicks and a tooltip.
 * The size is settled once in the constructor, from the look or from the measured label. The
 * tooltip is itself a LabelButton, put on the stage and owned by the button it explains.
 */
#include "developer/widgets/LabelButton.h"

#include "developer/widgets/Dragging.h"
#include "developer/widgets/FlatShape.h"
#include "platform/display/Stage.h"

LabelButton::LabelButton(std::string label, const ButtonLook& look, std::function<void()> clicked)
    : _clicked(std::move(clicked)) {
    constexpr float MARGINS = 4;
    setName(label);
    const TextStyle style{.font = look.font,
                          .size = look.fontSize,
                          .color = look.textColor,
                          .wrap = false,
                          .shrink = look.width > 0};
    _text = std::make_shared<Text>(0, 0, std::move(label), style);
    const Rect letters = _text->textBounds();
    // Letters 30.2 wide with an inset of 2 give 31 + 4 + 4 = 39.
    const float width = look.width > 0 ? look.width : std::ceil(letters.width) + MARGINS + 2 * look.inset,
                height = look.height > 0 ? look.height : std::ceil(letters.height) + MARGINS + 2 * look.inset;
    _text->resize(width, height);
    _text->setTouchable(false);
    _ground = FlatShape::rectangle(width, height, look.cornerRadius, look.color);
    add(_ground);
    add(_text);
    _touches = on(TOUCH, [this](const Touch& touch) { touched(touch); });
}

void LabelButton::setColors(Color ground, Color text) {
    _ground->setColor(ground);
    _text->setColor(text);
}

void LabelButton::touched(const Touch& touch) {
    if (touch.phase == TouchPhase::HOVER && touch.on(*this))
        return showTooltip();
    hideTooltip();
    // A handler of PRESSED or of the click may remove this button, and the members are still
    // needed until the end of this method.
    const auto keptAlive = shared_from_this();
    if (touch.phase == TouchPhase::BEGAN)
        dispatch(PRESSED);
    // Letting go outside the button, or a cancelled touch, is no click.
    if (touch.phase == TouchPhase::ENDED && !touch.cancelled && ownBounds().contains(touch.in(*this)))
        _clicked();
}

void LabelButton::showTooltip() {
    if (_tooltip || _tooltipText.empty() || !stage())
        return;
    _tooltip = std::make_shared<LabelButton>(
        _tooltipText, ButtonLook{.color = 0xffffcc, .textColor = 0, .fontSize = 14, .inset = 2}, [] {});
    _tooltip->setName("Tooltip");
    _tooltip->setTouchable(false);
    stage()->add(_tooltip);
    // Stands to the left of the button, level with its top, unless the stage's edge pushes it
    // back.
    placeWithinStage(*_tooltip, toGlobal({-_tooltip->width(), 0}));
}

void LabelButton::hideTooltip() {
    if (const auto tooltip = std::exchange(_tooltip, nullptr))
        tooltip->removeFromParent(true);
}
