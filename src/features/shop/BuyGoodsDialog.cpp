/*
 * Shows the item that came with the request and sells it through _offer. beginShowing() puts the
 * item on offer, and assignView() builds the button, which follows each change of the offer. A
 * purchase does not hide the dialog.
 */
#include "features/shop/BuyGoodsDialog.h"

#include "features/shop/GoodsPicture.h"
#include "hud/motion/DialogTweenHelper.h"
#include "hud/panels/CoinsPanel.h"
#include "hud/widgets/GameButtons.h"

void BuyGoodsDialog::beginShowing() {
    _offer.sell([item = arguments().item] { return item; });
}

void BuyGoodsDialog::assignView() {
    const auto coins = makeComponent<CornerCoins>();
    attach(coins);
    coins->initialize(assetManager(), viewContainer());

    const StuffItem& item = arguments().item;
    part("BtnBuy").setVisible(item != nullptr);
    // Without an item only the coins are set up; the buy button is hidden and updateTexts() leaves
    // the title empty.
    if (!item)
        return;
    const auto button = makeComponent<BuyForCoinsButton>();
    button->containerIconName = "ContainerCoin";
    button->labelPriceName = "txt";
    attach(button).setViewObject(getViewChildByPath("BtnBuy"));
    const auto showOffer = [this, &button = *button] {
        button.setPrice(_offer.priceText());
        button.setEnabled(_offer.isOpen());
    };
    button->click([this] { _offer.buy(); });
    keep(_offer.on(Offer::CHANGE, showOffer));
    // The event tells only of later changes, so the first price is set by hand.
    showOffer();

    constexpr const char* PICTURES[] = {"BrushBg", "ThimbleBg", "PinBg"}; // by the item's id
    text("tfCount").setText("x" + std::to_string(item->buingCount));
    // Ids start at 1 and the table at 0, so id 2 takes ThimbleBg. Any other id than 1 to 3 gets no
    // picture.
    if (item->id >= 1 && item->id <= std::ssize(PICTURES))
        showGoodsPicture(*assetManager(), PICTURES[item->id - 1], container("ContainerItem"));
}

void BuyGoodsDialog::updateTexts() {
    const std::string title = arguments().item ? arguments().item->titleTextKey : "";
    // A key without a translation is shown as it stands.
    text("tfTitle").setText(languageManager()->hasTranslation(title) ? languageManager()->get(title) : title);
    text("tfDescr").setText("Does some cool stuff!");
}

void BuyGoodsDialog::onShowComplete() {
    for (const char* button : {"BtnBuy", "BtnClose"})
        DialogTweenHelper::animateButton(part(button).shared_from_this());
}
