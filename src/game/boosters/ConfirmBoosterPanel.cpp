/*
 * Opens and closes the bar with Apply and Cancel in step with the events of BoostersController,
 * and turns its buttons into calls to that controller. ASK_BOOSTER_CONFIRM opens it without Apply,
 * the target events switch Apply on and off, and BOOSTER_DESTROYED closes it. Cancel only asks the
 * controller and leaves the closing to that event, whereas confirm hides the bar at once.
 * isContainPoint notes whether the last touch lay on the bar, and confirm depends on it.
 */
#include "game/boosters/ConfirmBoosterPanel.h"

#include "framework/layouts/GUIView.h"
#include "framework/layouts/ResizeManager.h"
#include "framework/widgets/ZButton.h"
#include "game/GameController.h"
#include "game/boosters/BoostersController.h"
#include "platform/text/Text.h"
#include "player/PlayerController.h"
#include "shop/ShopController.h"

void ConfirmBoosterPanel::assignView() {
    using Boosters = BoostersController;
    auto* boosters = getController<Boosters>();
    // Some drawings call the button BtnAdopt. It has to be renamed before the attaching, as the
    // rest of the class knows only BtnAccept.
    if (!hasPart("BtnAccept") && hasPart("BtnAdopt"))
        part("BtnAdopt").setName("BtnAccept");
    attach<ZButton>("BtnAccept").click([this] { confirm(); });
    attach<ZButton>("BtnCancel").click([this] { cancel(); });
    attach<ZButton>("PanelCoins.BtnAdd").click([] { getController<ShopController>()->showCashShop(); });
    keep(boosters->on(Boosters::ASK_BOOSTER_CONFIRM, [this] { show(); }));
    keep(boosters->on(Boosters::BOOSTER_TARGET, [this] { part("BtnAccept").setVisible(true); }));
    keep(boosters->on(Boosters::BOOSTER_TARGET_IS_LOST, [this] { part("BtnAccept").setVisible(false); }));
    keep(boosters->on(Boosters::BOOSTER_DESTROYED, [this] { hide(); }));
    keep(getController<GameController>()->on(GameController::EXIT_GAME, [this] { cancel(); }));
    keep(getController<PlayerController>()->on(PlayerController::ME_UPDATED, [this] { showCoins(); }));
    showCoins();
    hide();
}

void ConfirmBoosterPanel::unassignView() {
    _booster.reset();
    // A panel that goes away puts the booster back, unless its payment is on its way.
    getController<BoostersController>()->cancelUsingBooster();
}

void ConfirmBoosterPanel::showCoins() {
    text("PanelCoins.tfCount")
        .setText(std::to_string(getController<PlayerController>()->mePlayerModel().coins()));
}

void ConfirmBoosterPanel::show() {
    auto* boosters = getController<BoostersController>();
    // currentBooster() is null outside a use, so this may run only in answer to
    // ASK_BOOSTER_CONFIRM.
    const BoosterModel& booster = *boosters->currentBooster();
    const bool isOwned = booster.amount() > 0;
    part("BtnAccept.ImageCheck").setVisible(isOwned);
    part("BtnAccept.ByBooster").setVisible(!isOwned);
    const auto showPrice = [this, boosters] {
        text("BtnAccept.ByBooster.tfCount").setText(boosters->offer().priceText());
    };
    _priceListener = boosters->offer().on(Offer::CHANGE, showPrice);
    // The listener hears only later changes, so the first price is written by hand.
    showPrice();
    part("BtnAccept").setVisible(false);
    translate("Hint.txt", BoosterTypes::wordsOf(booster.id()).hint);
    viewObject()->setVisible(true);
    // The buttons go first, because showBooster takes the middle between them.
    placeButtons();
    showBooster();
}

// A copy of its button stands between Cancel and Apply.
void ConfirmBoosterPanel::showBooster() {
    const auto* boosters = getController<BoostersController>();
    const char* button = BoosterTypes::wordsOf(boosters->currentBooster()->id()).button;
    const bool isUpright = resizeManager()->isPortraitOrientation();
    const char* screen = isUpright ? "ScreenGameV" : "ScreenGameH";
    const auto view =
        GUIView::create(_stage.pictures(), std::string(screen) + ".Boosters." + button, {.isScale = false});
    if (_booster)
        _booster->removeFromParent(true);
    // Without a drawing for this button the old copy is gone and none takes its place.
    if (!(_booster = view))
        return;
    if (const auto count =
            std::dynamic_pointer_cast<Text>(view->getChildByPath("BoostersBg.BoosterCounter.tfBosterCount")))
        count->setText(std::to_string(boosters->currentBooster()->amount()));
    // Both centres are measured in this view: with 100 and 300 across, the middle is 200.
    const Point middle = (part("BtnCancel").bounds(viewObject().get()).center() +
                          part("BtnAccept").bounds(viewObject().get()).center()) *
                         0.5f;
    view->setScale(isUpright ? 0.7f : 1); // there the buttons below the board are larger
    // ownBounds knows nothing of the scale, so the centre is scaled before it is taken off: 50 at
    // scale 0.7 shifts the view by 35.
    view->setPosition(middle - view->ownBounds().center() * view->scaleX());
    displayContainer()->add(view);
}

// In portrait the buttons keep to the lower edge of the window, in landscape to the right edge of the coins.
void ConfirmBoosterPanel::placeButtons() {
    constexpr float MARGIN = 10;
    if (resizeManager()->isPortraitOrientation()) {
        const float bottom = resizeManager()->screenIn(*viewObject()).bottom();
        // With the edge at 1000 and a button 80 high, y becomes 1000 - 10 - 80 = 910.
        for (const char* name : {"BtnCancel", "BtnAccept", "Hint"})
            part(name).setY(bottom - MARGIN - part(name).height());
    } else {
        const float right = part("PanelCoins").x() + part("PanelCoins").width();
        for (const char* name : {"BtnCancel", "BtnAccept"})
            part(name).setX(right - MARGIN - part(name).width());
    }
}

void ConfirmBoosterPanel::hide() {
    _priceListener.stop();
    // Lets Apply work after the next opening even if no touch has been asked about.
    _isPressInside = true;
    viewObject()->setVisible(false);
}

// A second finger may be moving the booster to another gem.
void ConfirmBoosterPanel::confirm() {
    if (!_isPressInside)
        return;
    hide();
    getController<BoostersController>()->confirmUsingBooster();
}

void ConfirmBoosterPanel::cancel() {
    getController<BoostersController>()->cancelUsingBooster();
}

bool ConfirmBoosterPanel::isContainPoint(Point global) {
    const auto view = viewObject();
    // The result is stored for confirm as well as returned. A missing or hidden view contains no
    // point.
    return _isPressInside = view && view->visible() && view->hitTest(view->toLocal(global), true);
}
