/*
 * Runs the wheel's dialog as a view of WheelModel: buttons ask for a turn, the model draws the
 * prize, and its events drive what is shown. A bought turn goes through the controller and
 * rollIfOwed(), one for a video through ExtraSpins. Both arrive in spin() once the model has a
 * prize. The wheel then turns until spinEnded() offers to take the prize or go on. A prize is
 * taken before the next turn starts, or when the dialog hides.
 */
#include "features/wheel/WheelOfFortuneDialog.h"

#include "features/wheel/ExtraSpins.h"
#include "features/wheel/WheelComponent.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/dialogs/SpinnerManager.h"
#include "framework/widgets/ImageLoader.h"
#include "framework/widgets/ZButton.h"
#include "platform/text/Text.h"
#include "player/PlayerController.h"
#include "services/BackKey.h"
#include "services/CurrentMobile.h"
#include "services/Online.h"
#include "shop/WheelModel.h"
#include "shop/WheelOfFortuneController.h"

static constexpr const char *MONEY = "BtnSpinMoney", *VIDEO = "BtnSpinVideo", *FRIEND = "BtnSpinFriend",
                            *TAKE = "BtnCheck", *CONNECT = "ButtonEnerSocial", *LOGIN = "ButtonTellSocial";
static constexpr const char* HOLDER = "wheel of fortune";

WheelOfFortuneDialog::WheelOfFortuneDialog()
    : _model(*getModel<WheelModel>()),
      _controller(*getController<WheelOfFortuneController>()) {
    setViewClassName("PopupsPack_2.PopupWheel");
}

void WheelOfFortuneDialog::tellNoStore() {
    dialogManager()->showConnectionErrorDialogServer();
}

void WheelOfFortuneDialog::assignView() {
    // Comes first, because the wheel is built from the model's items.
    _controller.updateModel();
    auto layer = std::static_pointer_cast<Container>(container("WheelBgGlasses").shared_from_this());
    auto wheel = makeComponent<WheelComponent>(assetManager(), _model.wheelItemDataVec(), layer);
    wheel->setViewObject(getViewChildByPath("WheelFortune"));
    // The dialog owns the wheel through attach(). This pointer is only for calling it.
    _wheel = wheel.get();
    attach(std::move(wheel));
    _friendPicture = &attach<ImageLoader>("BtnSpinFriend.FriendAvatar.ContainerAva");
    assignButtons();
    // Needs the wheel, whose events it follows. The two calls after it bring the view up to the
    // model's present state, since no event will tell of that.
    listen();
    showReady();
    showState();
}

void WheelOfFortuneDialog::assignButtons() {
    const std::pair<const char*, std::function<void()>> clicks[] = {
        {MONEY, [this] { whenOnline([this] { buySpin(); }); }},
        {VIDEO, [this] { watchVideo(); }},
        {FRIEND, [this] { askFriend(); }},
        {TAKE, [this] { take(); }},
        {CONNECT, [] { mobile().socialLogIn("fb"); }},
        {LOGIN, [] { mobile().socialLogIn("fb"); }},
    };
    for (const auto& [name, click] : clicks)
        _buttons[name] = &attach<ZButton>(name).click(click);
}

void WheelOfFortuneDialog::listen() {
    keep(_wheel->on(WheelComponent::ROLL_COMPLETED, [this] { spinEnded(); }));
    keep(_controller.on(WheelOfFortuneController::PURCHASE_COMPLETE, [this] { rollIfOwed(); }));
    keep(_model.on(WheelModel::STATE_CHANGED, [this] { showState(); }));
    keep(_model.on(WheelModel::ROLL_WHEEL_SUCCESS, [this] { spin(); }));
    keep(_model.on(WheelModel::ROLL_WHEEL_FAILED, // What was paid for stays owed.
                   [] { dialogManager()->showConnectionErrorDialogServer(); }));
    keep(getController<ExtraSpins>()->on(ExtraSpins::CHANGE_INVITE_FRIEND, [this] { showNextFriend(); }));
    keep(mobile().on(Mobile::MOBILE_AUTHORIZED, [this] { connected(); }));
}

// However the dialog is closed, a prize still held up is taken here.
void WheelOfFortuneDialog::hideStart() {
    _model.takePrize();
}

// A prize may still have come while the dialog was leaving, and is the player's too.
void WheelOfFortuneDialog::unassignView() {
    // The spinner and the hold on the back key would otherwise outlast the view, and the buttons'
    // pointers belong to it.
    _spinner.reset();
    _backHold.reset();
    _buttons.clear();
    _model.leave();
}

void WheelOfFortuneDialog::updateTexts() {
    translate("tfTitle", "wheel_of_fortune_title");
    translate("BtnCheck.txt", "take_btn");
    translate("ButtonEnerSocial.tfEnter", "connect_btn");
    translate("ButtonTellSocial.txt", "connect_btn");
    // The number is followed by a space and the currency. Without a price from the controller the
    // text stays as it is.
    if (const auto price = _controller.mobileWheelPriceVO())
        text("BtnSpinMoney.txt").setText(priceText(price->price, " " + price->currency));
}

// ---- What the wheel does

void WheelOfFortuneDialog::showState() {
    using enum WheelState;
    const WheelState state = _model.state();
    // Assigning null lets go of the spinner, so each state other than DRAWING ends it.
    _spinner = state == DRAWING ? spinnerManager()->showInternetLoading(HOLDER) : nullptr;
    // The back key is held as long as there is a prize, even after the wheel stands.
    _backHold = _model.prize() ? getController<BackKey>()->hold(HOLDER) : nullptr;
    // While a prize is drawn or the wheel turns, the close button is faded and can't be touched.
    const bool mayLeave = state == READY || state == EARNING;
    part(nameCloseButton).setTouchable(mayLeave);
    part(nameCloseButton).setAlpha(mayLeave ? 1 : 0.5f);
    for (const auto& [name, button] : _buttons)
        button->setEnabled(state != TURNING);
}

// ---- The buttons

void WheelOfFortuneDialog::showReady() {
    showButtons({mobile().isInSocialNetwork() ? MONEY : CONNECT});
}

// The order of the names is the order on the screen from left to right. Buttons that aren't named
// are hidden.
void WheelOfFortuneDialog::showButtons(std::vector<std::string> names) {
    _shownButtons = std::move(names);
    for (const auto& [name, button] : _buttons)
        part(name).setVisible(std::ranges::count(_shownButtons, name) > 0);
    arrangeButtons();
}

// Side by side in the middle.
void WheelOfFortuneDialog::arrangeButtons() {
    // Every button takes the width of MONEY. With a width of 150 and the middle at 400, two
    // buttons start at 250 and 400, and a single one at 325.
    const float width = part(MONEY).width(),
                middle = part("WheelBgGlasses").bounds(viewObject().get()).center().x;
    float x = middle - width * static_cast<float>(_shownButtons.size()) / 2;
    for (const std::string& name : _shownButtons) {
        part(name).setX(x);
        x += width;
    }
}

void WheelOfFortuneDialog::placeParts() {
    DialogFor::placeParts();
    // Has to follow the general placing, since the middle is measured from where the glasses
    // stand.
    arrangeButtons();
}

void WheelOfFortuneDialog::connected() {
    constexpr int LOWEST_LEVEL = 10;
    // A login during a turn, or with a prize held up, leaves the buttons alone.
    if (_model.isRolledNow() || _model.prize())
        return;
    // In a social network a player of level 9 has the dialog closed, and one of level 10 gets the
    // button to buy. Outside of one, showReady() offers to connect.
    if (!mobile().isInSocialNetwork() ||
        getController<PlayerController>()->mePlayerModel().level() >= LOWEST_LEVEL)
        showReady();
    else
        hide();
}

void WheelOfFortuneDialog::setSpinForFriendStateIfPossible() {
    const bool hasFriend =
        _model.prizeIsCachedByFriend() && getController<ExtraSpins>()->getFriendPlayerModelForSpin();
    showButtons({TAKE, hasFriend ? FRIEND : MONEY});
    showNextFriend();
}

void WheelOfFortuneDialog::showNextFriend() {
    const PlayerModel* next = getController<ExtraSpins>()->getFriendPlayerModelForSpin();
    // With nobody left, the last friend's picture stays.
    if (!next)
        return;
    _friendPicture->setUrl(next->photoBigURL().empty() ? next->photoURL() : next->photoBigURL());
    part("BtnSpinFriend.FriendAvatar.VipAvatar").setVisible(next->isVIP());
}

// ---- A turn

void WheelOfFortuneDialog::buySpin() {
    if (_model.isRolledNow())
        return;
    // A turn that is already owed is used up before another is sold.
    if (_controller.givePlayerFreeSpin())
        return rollIfOwed();
    // The old prize is taken before the purchase starts. The turn itself follows in rollIfOwed(),
    // when the purchase is complete.
    _model.takePrize();
    _controller.purchaseRollWheel();
}

void WheelOfFortuneDialog::watchVideo() {
    _model.takePrize();
    // The hold on the back key depends on the prize just taken, so it is worked out again here
    // without waiting for a change of state.
    showState();
    whenOnline([] { getController<ExtraSpins>()->showVideoAds(); });
}

void WheelOfFortuneDialog::askFriend() {
    if (_model.isRolledNow())
        return;
    // Set before asking, because a failed answer makes the wheel ready only if it finds this
    // state.
    _model.setState(WheelState::EARNING);
    if (!getController<ExtraSpins>()->askNextFriend())
        _model.setState(WheelState::READY);
}

void WheelOfFortuneDialog::rollIfOwed() {
    // A turn stays owed if it can't start now: while another is running, while the dialog isn't
    // shown, or outside a social network.
    const bool isRolling = _model.state() == WheelState::DRAWING || _model.state() == WheelState::TURNING;
    if (!_controller.givePlayerFreeSpin() || isRolling || !isShown() || !mobile().isInSocialNetwork())
        return;
    // The last prize must be taken before the model draws a new one.
    _model.takePrize();
    _model.rollWheel();
}

void WheelOfFortuneDialog::spin() {
    // Through STATE_CHANGED this ends the spinner and disables the buttons. It is also the state
    // that spinEnded() insists on.
    _model.setState(WheelState::TURNING);
    // TAKE goes, and the button for the way in use stays: VIDEO if it was on show, otherwise
    // MONEY.
    showButtons({part(VIDEO).visible() ? VIDEO : MONEY});
    // The model must hold a prize by now. One that isn't on the wheel still gets a spin, with
    // nothing held up at its end.
    _wheel->rollWheel(_model.getItemIndexByType(_model.prize()->key()));
}

void WheelOfFortuneDialog::spinEnded() {
    if (_model.state() != WheelState::TURNING)
        return; // another player has come meanwhile
    // Lets the dialog be closed again and enables the buttons before they are chosen below.
    _model.setState(WheelState::READY);
    // Another video is offered only after a turn won by video, and only if one is available.
    const bool hasVideo =
        _model.prizeIsCachedByVideoAds() && getController<ExtraSpins>()->checkAvailableVideo();
    showButtons({TAKE, hasVideo ? VIDEO : MONEY});
}

void WheelOfFortuneDialog::take() {
    // Hidden at once, so that it can't be pressed again while the dialog leaves. The prize itself
    // is taken in hideStart().
    part(TAKE).setVisible(false);
    hide();
}
