#include "hud/widgets/GameButtons.h"

#include "platform/display/Image.h"
#include "platform/text/Text.h"
#include "resource/ResourceManager.h"

void TQButton::updateView() {
    constexpr float DEPTH = 8;
    ZButton::updateView();
    if (!viewObject())
        return;
    // By the pivot, so that whatever moves the button meanwhile doesn't notice.
    float sunk = state() == STATE_DOWN ? DEPTH : 0;
    viewObject()->setPivotY(viewObject()->pivotY() - (sunk - _sunk));
    _sunk = sunk;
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
