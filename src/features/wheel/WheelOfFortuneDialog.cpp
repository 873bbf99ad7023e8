#include "features/wheel/WheelOfFortuneDialog.h"

#include "features/wheel/WheelComponent.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/dialogs/SpinnerManager.h"
#include "framework/widgets/ZButton.h"
#include "game/VideoAdsController.h"
#include "hud/Online.h"
#include "platform/text/Text.h"
#include "player/PlayerController.h"
#include "services/MobileController.h"
#include "shop/ShopController.h"
#include "shop/WheelModel.h"
#include "shop/WheelOfFortuneController.h"

static constexpr const char *MONEY = "BtnSpinMoney", *VIDEO = "BtnSpinVideo", *TAKE = "BtnCheck",
                            *CONNECT = "ButtonEnerSocial";

static Mobile& phone() {
    return SystemManager::getInstance()->getController<MobileController>()->mobile();
}

WheelOfFortuneDialog::WheelOfFortuneDialog()
    : _model(*getModel<WheelModel>()),
      _controller(*getController<WheelOfFortuneController>()) {
    setViewClassName("PopupsPack_2.PopupWheel");
}

void WheelOfFortuneDialog::assignView() {
    _model.updateModel();
    auto layer = std::static_pointer_cast<Container>(container("WheelBgGlasses").shared_from_this());
    auto wheel = makeComponent<WheelComponent>(assetManager(), _model.wheelItemDataVec(), layer);
    wheel->setViewObject(getViewChildByPath("WheelFortune"));
    _wheel = wheel.get();
    attach(std::move(wheel));

    attach<ZButton>(MONEY).click([this] { whenOnline([this] { buySpin(); }); });
    attach<ZButton>(VIDEO).click([this] { whenOnline([this] { watchVideo(); }); });
    attach<ZButton>(TAKE).click([this] { takePrize(); });
    attach<ZButton>(CONNECT).click([] { phone().socialLogIn("fb"); });
    keep(_model.on(WheelModel::ROLL_WHEEL_SUCCESS, [this] { spin(); }));
    keep(_model.on(WheelModel::ROLL_WHEEL_FAILED, [this] { rollFailed(); }));
    keep(phone().on(Mobile::MOBILE_AUTHORIZED, [this] { connected(); }));
    showReady();
}

// Whatever was won is the player's, however the dialog closes.
void WheelOfFortuneDialog::unassignView() {
    _model.takePrize();
    _model.setIsRolledNow(false);
    _backHold.reset();
    _wheel = nullptr;
}

void WheelOfFortuneDialog::updateTexts() {
    translate("tfTitle", "wheel_of_fortune_title");
    translate("BtnCheck.txt", "take_btn_1");
    translate("ButtonEnerSocial.tfEnter", "connect_btn");
    if (const auto price = _controller.mobileWheelPriceVO())
        text("BtnSpinMoney.txt").setText(price->text());
}

// Without a store there is nothing to turn the wheel with.
void WheelOfFortuneDialog::callShowStart() {
    ShopController& shop = *getController<ShopController>();
    const auto problem = shop.billing().problem();
    if (!problem || _controller.givePlayerFreeSpin())
        return DialogFor::callShowStart();
    shop.billing().loadProducts(); // for the next time
    hide(true);
    shop.tellProblem(*problem);
}

void WheelOfFortuneDialog::onShowComplete() {
    if (_controller.givePlayerFreeSpin() && phone().isInSocialNetwork())
        roll();
}

// The buttons

void WheelOfFortuneDialog::showReady() {
    showButtons({phone().isInSocialNetwork() ? MONEY : CONNECT});
}

void WheelOfFortuneDialog::showButtons(std::vector<std::string> names) {
    _buttons = std::move(names);
    for (const char* name : {MONEY, VIDEO, TAKE, CONNECT})
        part(name).setVisible(std::ranges::find(_buttons, name) != _buttons.end());
    part("BtnClose").setVisible(!_buttons.empty());
    arrangeButtons();
}

// Side by side in the middle.
void WheelOfFortuneDialog::arrangeButtons() {
    const float width = part(MONEY).width(),
                middle = part("WheelBgGlasses").bounds(viewObject().get()).center().x;
    float x = middle - width * static_cast<float>(_buttons.size()) / 2;
    for (const std::string& name : _buttons) {
        part(name).setX(x);
        x += width;
    }
}

void WheelOfFortuneDialog::onAppResize() {
    DialogFor::onAppResize();
    if (viewObject())
        arrangeButtons();
}

void WheelOfFortuneDialog::connected() {
    constexpr int LOWEST_LEVEL = 10;
    if (_model.isRolledNow() || !phone().isInSocialNetwork())
        return;
    if (getController<PlayerController>()->mePlayerModel().level() >= LOWEST_LEVEL)
        showReady();
    else
        hide();
}

// A turn

void WheelOfFortuneDialog::buySpin() {
    if (_model.isRolledNow())
        return;
    _model.takePrize();
    if (_controller.givePlayerFreeSpin())
        return roll();
    _model.setIsRolledNow(true);
    _controller.purchaseRollWheel(forView([this](bool isBought) {
        if (isBought)
            roll();
        else
            _model.setIsRolledNow(false);
    }));
}

void WheelOfFortuneDialog::watchVideo() {
    if (_model.isRolledNow())
        return;
    _model.takePrize();
    getController<VideoAdsController>()->showVideo(forView([this] {
        _model.setIsRolledNow(true);
        keepForShowing(spinnerManager()->showInternetLoading("wheel of fortune"));
        _model.rollWheelForVideoAds();
    }));
}

void WheelOfFortuneDialog::roll() {
    _model.setIsRolledNow(true);
    keepForShowing(spinnerManager()->showInternetLoading("wheel of fortune"));
    _model.rollWheel();
}

void WheelOfFortuneDialog::spin() {
    spinnerManager()->hide();
    showButtons({});
    const int index = _model.getItemIndexByType(_model.prize()->key());
    if (index < 0) // the server knows prizes that this wheel lacks
        return spinEnded();
    _backHold = getController<BackKey>()->hold("wheel of fortune");
    _wheel->rollWheel(index, [this] { spinEnded(); });
}

void WheelOfFortuneDialog::spinEnded() {
    _backHold.reset();
    _model.setIsRolledNow(false);
    const bool hasVideo =
        _model.prizeIsCachedByVideoAds() && getController<VideoAdsController>()->checkAvailableVideo();
    showButtons({TAKE, hasVideo ? VIDEO : MONEY});
}

// What was paid for stays owed.
void WheelOfFortuneDialog::rollFailed() {
    spinnerManager()->hide();
    _model.setIsRolledNow(false);
    showReady();
    dialogManager()->showConnectionErrorDialogServer();
}

void WheelOfFortuneDialog::takePrize() {
    _model.takePrize();
    hide();
}
