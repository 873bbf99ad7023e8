/*
 * Keeps the number on the panel in step with the player's coins and opens the cash shop from its
 * button. Updates of the player and the end of a wheel's roll both lead to updateCount, which
 * reads the coins afresh. animateCountTo writes to the same text without touching the player's
 * coins, so the next update replaces its number.
 */
#include "hud/panels/CoinsPanel.h"

#include "framework/dialogs/DialogManager.h"
#include "framework/dialogs/ScreenManager.h"
#include "framework/layouts/ResizeManager.h"
#include "framework/widgets/ZButton.h"
#include "platform/text/Text.h"
#include "player/DialogRequests.h"
#include "player/PlayerController.h"
#include "services/Online.h"
#include "shop/WheelModel.h"

CoinsPanel::CoinsPanel() {
    setViewClassName("CommonElements.PanelCoins");
    viewOptions.isScale = false;
    isRotatable = false;
}

void CoinsPanel::assignView() {
    if (hasPart("ImageSale.txt"))
        text("ImageSale.txt").setText("SALE");
    if (hasPart("ImageSale"))
        part("ImageSale").setVisible(false);
    _buttonAdd = &attach<ZButton>("BtnAdd").click([] {
        Log::log(LOG, TypeKey::of<CoinsPanel>(), "buttonAddCoins_onClick");
        whenOnline([] {
            // The screen is looked at inside the callback, so what counts is the screen shown at
            // that moment, not at the click.
            if (screenManager()->shows<Lobby, Home, EventLocation, PlayLevel>())
                dialogManager()->show(CashShop{});
        });
    });
    keep(getController<PlayerController>()->on(PlayerController::ME_UPDATED, [this] { updateCount(); }));
    // updateCount holds back while the wheel rolls, so the end of the roll has to bring the number
    // up to date.
    if (auto* wheel = getModel<WheelModel>())
        keep(wheel->on(WheelModel::ROLL_END, [this] { updateCount(); }));
    updateCount();
}

// A prize must not show before its wheel stands still, but a new view needs a number.
void CoinsPanel::updateCount() {
    const auto* wheel = getModel<WheelModel>();
    Text& count = text("tfCount");
    if (wheel && wheel->isRolledNow() && !count.text().empty())
        return Log::log(LOG, this, "Coins updateCount = Wheel");
    count.setText(std::to_string(getController<PlayerController>()->mePlayerModel().coins()));
}

void CoinsPanel::animateCountTo(int target) {
    constexpr double SECONDS = 2;
    if (!viewObject())
        return;
    auto count = std::static_pointer_cast<Text>(text("tfCount").shared_from_this());
    // The count starts from the number on show, read back from the text; an empty text counts as
    // 0. Values on the way are cut to whole numbers, so 99.7 shows as 99.
    auto shown = [count] { return std::strtof(count->text().c_str(), nullptr); };
    tween(clock(), count, SECONDS)
        .to(
            shown, [count](float value) { count->setText(std::to_string(static_cast<int>(value))); },
            static_cast<float>(target));
}

void CoinsPanel::setEnabled(bool enabled) {
    if (_buttonAdd)
        _buttonAdd->setEnabled(enabled);
}

void CornerCoins::placeParts() {
    // On a stage 1000 wide, a panel of 180 stands at 820 and so touches the right edge.
    viewObject()->setPosition({resizeManager()->stageWidth() - guiView()->size().x, 0});
}
