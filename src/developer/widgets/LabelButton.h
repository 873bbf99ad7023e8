// A word on a plain rectangle that does something when it is tapped. The developer's tools are made of these.
#pragma once

#include "platform/display/Container.h"
#include "platform/text/Text.h"

class FlatShape;

struct ButtonLook {
    static constexpr const char *MONOSPACE = "Monospace", *PLAIN = "Andika", *BOLD = "Andika Bold";

    Color color = 0, textColor = 0xffffff;
    const char* font = MONOSPACE;
    float fontSize = 12;
    float inset = 0, cornerRadius = 0;
    float width = 0, height = 0; // where one is 0, the label decides
};

class LabelButton : public Container {
public:
    static constexpr Event<> PRESSED{"pressed"};

    // It is named after its first label. `clicked` may dispose of it.
    LabelButton(std::string label, const ButtonLook& look, std::function<void()> clicked);
    ~LabelButton() override { hideTooltip(); }

    const std::string& label() const { return _text->text(); }
    void setLabel(std::string label) { _text->setText(std::move(label)); }
    void setColors(Color ground, Color text);
    // The tooltip is shown while the pointer rests on the button.
    void setTooltip(std::string text) { _tooltipText = std::move(text); }

private:
    void touched(const Touch& touch);
    void showTooltip();
    void hideTooltip();

    std::function<void()> _clicked;
    std::shared_ptr<FlatShape> _ground;
    std::shared_ptr<Text> _text;
    std::string _tooltipText;
    std::shared_ptr<LabelButton> _tooltip;
    Listener _touches;
};
