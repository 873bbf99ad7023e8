/*
 * Lets buttons sink while pressed and gives price buttons their pack and coin. What beginView sets
 * up, endView undoes; the coin button calls PriceButton::beginView first and its endView last,
 * because its picture comes from that pack.
 */
#include "hud/widgets/GameButtons.h"

#include "core/config/Device.h"
#include "platform/display/Image.h"
#include "platform/text/Text.h"
#include "resource/ResourceManager.h"

void TQButton::updateView() {
    const float depth = 8 * Device::qualityCoeff();
    ZButton::updateView();
    if (viewObject())
        sink(state() == STATE_DOWN ? depth : 0);
}

// By the pivot, so that whatever moves the button meanwhile doesn't notice.
void TQButton::sink(float depth) {
    // Only the difference moves the pivot: going from 0 to 8 lowers the drawing by 8, and a second
    // call with 8 changes nothing.
    viewObject()->setPivotY(viewObject()->pivotY() - (depth - _sunk));
    _sunk = depth;
}

// A drawing that was put in order has raised the button.
void TQButton::placeParts() {
    // A pivot of 0 holds no depth any more; without forgetting it, updateView would add too
    // little.
    if (viewObject()->pivotY() == 0)
        _sunk = 0;
    updateView();
}

void TQButton::endView() {
    sink(0);
    ZButton::endView();
}

void PriceButton::beginView() {
    pack = resourceManager()->getAssetManagerByPackName(assetName);
    ZButton::beginView();
}

void PriceButton::endView() {
    ZButton::endView();
    pack = {};
}

void BuyForRealButton::beginView() {
    PriceButton::beginView();
    if (hasPart("txt"))
        text("txt").setText("USD");
}

void BuyForCoinsButton::beginView() {
    PriceButton::beginView();
    auto texture = hasPart(containerIconName) && pack ? pack->getTexture("IconCoin") : nullptr;
    if (!texture)
        return;
    _coin = std::make_shared<Image>(texture);
    container(containerIconName).add(_coin);
}

void BuyForCoinsButton::endView() {
    if (auto coin = std::exchange(_coin, nullptr))
        coin->removeFromParent(true);
    PriceButton::endView();
}

void CheckMark::beginView() {
    CheckBox::beginView();
    viewObject()->setTouchable(false);
}
