// The game's own buttons.
#pragma once

#include "framework/layouts/GUIView.h"
#include "framework/widgets/CheckBox.h"
#include "platform/text/Text.h"
#include "resource/ConstantsAsset.h"

// Stands in for every standard button: it clicks like wood and sinks a little onto its shadow.
class TQButton : public ZButton {
public:
    TQButton() { setClickSound("click"); }

protected:
    void updateView() override;
    void placeParts() override;
    void endView() override;

private:
    void sink(float depth);

    float _sunk = 0;
};

// Buys something; its pack stays loaded while it can be seen.
class PriceButton : public ZButton {
public:
    std::string assetName = ConstantsAsset::COMMON_ELEMENTS, containerIconName = "ContainerIcon",
                labelPriceName = "tfCount";

    void setPrice(const std::string& price) { text(labelPriceName).setText(price); }

protected:
    void beginView() override;
    void endView() override;

    Pack pack;
};

class BuyForRealButton : public PriceButton {
public:
    static constexpr const char* ICON_VK_NAME = "ImageVK"; // the picture of that network's currency

    std::string labelCurrencyName = "tfValue";

    void setCurrency(const std::string& currency) { text(labelCurrencyName).setText(currency); }

protected:
    void beginView() override;
};

class BuyForCoinsButton : public PriceButton {
protected:
    void beginView() override;
    void endView() override;

private:
    std::shared_ptr<DisplayObject> _coin;
};

// A tick that only shows something.
class CheckMark : public CheckBox {
protected:
    void beginView() override;
    void changeState(int) override {}
    void runClickCallbacks() override {}
};
