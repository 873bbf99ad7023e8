/*
 * Both ways to go on, buying in buy() and asking in askForHelp(), lead to continueLevel(), which
 * stores the count in _more and hides the dialog. onHideComplete() then decides the level by _more
 * alone: a count is added to the game, no count gives the level up. Changes of the offer, a login
 * and the loading of friends run showHelp(), which picks _help anew and refreshes the texts, the
 * ask button and the layout from it. The view reads its price and counts from the offer that
 * beginShowing() starts.
 */
#include "features/results/LoosingDialog.h"

#include "core/Log.h"
#include "core/config/Device.h"
#include "core/net/InternetChecker.h"
#include "features/results/AskMovesModel.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/layouts/ResizeManager.h"
#include "game/GameController.h"
#include "game/LevelsModel.h"
#include "game/VideoAdsController.h"
#include "hud/friends/FriendAvatarItem.h"
#include "hud/panels/CoinsPanel.h"
#include "hud/widgets/GameButtons.h"
#include "match3/board/level/LevelTypes.h"
#include "player/PlayerController.h"
#include "services/CurrentMobile.h"
#include "services/MobileController.h"
#include "services/Online.h"
#include "shop/ShopController.h"

#include <nlohmann/json.hpp>

void LoosingDialog::beginShowing() {
    // While this is set, showHelp() keeps the ask button disabled, so each showing has to start
    // without it.
    _isHelpAsked = false;
    // The offer gets a lookup instead of an item. The name is copied into it, so the lookup does
    // not depend on the request's arguments.
    _offer.sell(
        [name = arguments().offer] {
            return getController<ShopController>()->stuffShopModel().getStuffItemVOByNameFromServiceArray(
                name);
        },
        PurchasePlace::LEVEL);
}

void LoosingDialog::assignView() {
    const bool isBomb = getController<GameController>()->isGameWasLostByTimerOfBomb();
    const auto& board = getModel<LevelsModel>()->gameSessionFieldModel();
    // A missing board counts as nothing left. With nothing left the bomb decides between Prefail_2
    // and Prefail_1; with a count still left it is Prefail_3, whatever the bomb says.
    const bool isCountOver = !board || board->count() <= 0;
    _content = isCountOver && isBomb ? "Prefail_2" : isCountOver ? "Prefail_1" : "Prefail_3";
    for (const char* content : {"Prefail_1", "Prefail_2", "Prefail_3"})
        part(content).setVisible(_content == content);

    _btnBuy = &attach<BuyForCoinsButton>("BtnBuy3");
    _btnBuy->click([this] { buy(); });
    // The help depends on the offer too: its item holds askCount, and a running purchase disables
    // the ask button.
    keep(_offer.on(Offer::CHANGE, [this] {
        showOffer();
        showHelp();
    }));
    showOffer();
    const auto coins = makeComponent<CornerCoins>();
    attach(coins);
    coins->initialize(assetManager(), viewContainer());

    // The avatar has to exist before showHelp() below, which may hand it a friend at once.
    attach(_avatar = makeComponent<FriendAvatarItem>());
    _avatar->initialize(assetManager(), std::dynamic_pointer_cast<Container>(
                                            getViewChildByPath("PanelAskMoves.ContainerAvatars")));
    _btnAsk = &attach<ZButton>("PanelAskMoves.BtnAsk");
    _btnAsk->click([this] { askForHelp(); });
    keep(getController<MobileController>()->on(Mobile::MOBILE_AUTHORIZED, [this] { showHelp(); }));
    keep(getController<PlayerController>()->on(PlayerController::ALL_FRIENDS_FIRST_LOAD_COMPLETE,
                                               [this] { showHelp(); }));
    showHelp();
    // Moves for money, a login and the question for friends are only in the drawing.
    for (const char* name : {"SocialBtn", "PanelEnterSocial", "PermissionShowFriendsPrefail"})
        part(name).setVisible(false);
}

bool LoosingDialog::isTimed() const {
    return getModel<LevelsModel>()->getLevelTypeById(arguments().level) == LevelType::TIME;
}

// For 5 moves this gives "+5 " and the label; in a timed level the number goes into the translated
// text for seconds instead.
std::string LoosingDialog::amountText(int count) const {
    if (isTimed())
        return "+" + languageManager()->get("seconds", {count});
    return "+" + std::to_string(count) + " " + languageManager()->get("label_moves_left_2");
}

void LoosingDialog::updateTexts() {
    const StuffItem item = _offer.item();
    // Where no count is sold, the sheet names the free one. With buingCount 5 and askCount 3 it
    // shows 5 above and 3 in the help panel; with buingCount 0 it shows 3 in both.
    const int free = item ? item->askCount : 0, paid = isSold() ? item->buingCount : free;
    translate("tfTitle", _content != "Prefail_1" ? "bomb_end_title"
                         : isTimed()             ? "time_end_title"
                                                 : "move_end_title1");
    translate(_content + ".tfContinue", "move_end_title2");
    // Prefail_1 has only the amount, Prefail_3 only the two lines about the bomb, and Prefail_2
    // has both.
    if (_content != "Prefail_3")
        text(_content + ".txt").setText(amountText(paid));
    if (_content != "Prefail_1") {
        text(_content + ".txt1").setText("+" + std::to_string(paid));
        translate(_content + ".txt2", "timer_bomb");
    }
    translate("BtnBuy3.txt", "continue_btn");
    translate("PanelAskMoves.BtnAsk.tfAsk", _help == Help::VIDEO ? "watch_btn" : "ask_btn");
    translate("PanelAskMoves.tfFree", "free_text");
    text("PanelAskMoves.tfCountMoves").setText(amountText(free));
}

// An item without a count may still be given for free, but nobody pays or asks for nothing.
bool LoosingDialog::isSold() const {
    return _offer.item() && _offer.item()->buingCount > 0;
}

// A shop that sells no more of it offers nothing.
void LoosingDialog::callShowStart() {
    // The forced hide passes the check for a running purchase in hide().
    if (isSold() || _help != Help::NONE)
        DialogFor::callShowStart();
    else
        hide(true);
}

// The sheet alone stands in the middle where nobody helps. With its neighbour it steps aside, so that the
// goals on the left can be seen.
void LoosingDialog::placeParts() {
    const float stepAside = 170 * Device::qualityCoeff();
    // This runs first because both shifts below start from the position it leaves.
    Dialog::placeParts();
    if (!viewObject())
        return;
    if (_help != Help::NONE) {
        // The step grows with the dialog's scale: at a quality coefficient of 1 and a scale of 0.5
        // it is 85 to the right. In portrait the dialog stays where it was put.
        if (!resizeManager()->isPortraitOrientation())
            viewObject()->setX(viewObject()->x() + stepAside * viewObject()->scaleX());
        return;
    }
    // The sheet is measured in the parent's coordinates, the same that the position uses. If its
    // centre lies at x 400 and the middle of the stage at 500, the whole dialog moves 100 to the
    // right.
    const Rect sheet = part("SheetTall").bounds(viewObject()->parent());
    const Point middle{resizeManager()->stageWidth() / 2.0f, resizeManager()->stageHeight() / 2.0f};
    viewObject()->setPosition(viewObject()->position() + middle - sheet.center());
}

void LoosingDialog::hide(bool force) {
    // A call refused here is dropped, not kept until the purchase ends.
    if (!_offer.isBuying() || force)
        Dialog::hide(force);
}

void LoosingDialog::onHideComplete() {
    GameController& game = *getController<GameController>();
    // The exchange empties _more, so that a later showing does not inherit a count and a plain
    // close gives up.
    if (const auto more = std::exchange(_more, std::nullopt))
        game.addGameCount(*more);
    else
        game.giveUp();
}

void LoosingDialog::continueLevel(int count) {
    // An answer that comes when the dialog is neither opening nor open adds nothing, as the
    // level's fate is settled by then.
    if (!isShowing() && !isShown())
        return;
    // This has to be set before hide(), because onHideComplete() takes a missing count for giving
    // up.
    _more = count;
    hide();
}

// For coins

void LoosingDialog::buy() {
    if (!isShown()) // the level is given up already
        return;
    getController<VideoAdsController>()->cancelVideo();
    auto order = [this] {
        // The count is fixed when the order is placed and travels with the callback, so a later
        // change of the offer does not alter what bought() adds.
        const int count = isSold() ? _offer.item()->buingCount : 0;
        _offer.buy(forShowing([this, count](const ServerAnswer& answer) { bought(answer, count); }),
                   forShowing([this] { Log::log(LOG, this, "Cash shop dialog has been closed"); }));
    };
    // With enough coins the order goes out at once; otherwise it has to pass whenOnline() first.
    if (getController<PlayerController>()->mePlayerModel().isCanBuy(_offer.price()))
        order();
    else
        whenOnline(order);
}

void LoosingDialog::showOffer() {
    _btnBuy->setPrice(_offer.priceText());
    _btnBuy->setEnabled(isSold() && !_offer.isBuying());
}

void LoosingDialog::bought(const ServerAnswer& answer, int count) {
    // An answer without a profile counts as a failure even if it is ok: nothing is added and the
    // dialog stays open.
    if (!answer.ok() || !answer.data.contains("profile"))
        return Log::error(LOG, this, "Prefail Dialog buy moves error", answer.error);
    if (InternetChecker::isInternetAvailable() && mobile().isInSocialNetwork())
        getController<PlayerController>()->getUserProfile();
    continueLevel(count);
}

// For free

void LoosingDialog::showHelp() {
    auto& videos = *getController<VideoAdsController>();
    auto& friends = *getModel<AskMovesModel>();
    const bool isVideoReady = videos.canShowInDialog<OutOfMoves>() && videos.checkAvailableVideo() &&
                              mobile().socialManager().socialNetwork() != SocialNetwork::VK;
    // Without an item or a free count there is no help at all. A ready video goes before a friend,
    // and a friend is considered only while the model offers help.
    _help = !_offer.item() || _offer.item()->askCount <= 0 ? Help::NONE
            : isVideoReady                                 ? Help::VIDEO
            : friends.isHelpOffered()                      ? Help::FRIEND
                                                           : Help::NONE;
    // This may be null even for Help::FRIEND. The panel then stays visible, but without an avatar
    // and with the button disabled.
    const PlayerModel* helper = _help == Help::FRIEND ? friends.friendToAsk() : nullptr;
    part("BottomBg").setVisible(_help != Help::NONE);
    part("PanelAskMoves").setVisible(_help != Help::NONE);
    part("PanelAskMoves.IconVideo").setVisible(_help == Help::VIDEO);
    part("PanelAskMoves.ContainerAvatars").setVisible(helper != nullptr);
    if (helper)
        _avatar->setDataProvider(helper);
    _btnAsk->setEnabled(!_isHelpAsked && !_offer.isBuying() && (helper || _help == Help::VIDEO));
    updateTexts();
    // The place depends on _help, so a change in an open dialog has to lay it out again.
    if (isShown())
        placeParts();
}

void LoosingDialog::askForHelp() {
    const int count = _offer.item() ? _offer.item()->askCount : 0;
    // The flag is set after a video as well as after a friend's help.
    auto helped = forShowing([this, count] {
        getController<GameController>()->isAskedFriend = true;
        continueLevel(count);
    });
    // A failed attempt frees the button again. Without a view only the flag is reset, since
    // showHelp() works on the view's parts.
    auto askAgain = forShowing([this] {
        _isHelpAsked = false;
        if (viewObject())
            showHelp();
    });
    // The attempt is marked as used only when whenOnline() runs this, not at the tap itself.
    whenOnline([this, helped, askAgain] {
        _isHelpAsked = true;
        _btnAsk->setEnabled(false);
        if (_help == Help::VIDEO)
            return getController<VideoAdsController>()->showVideo<OutOfMoves>(helped, askAgain);
        auto& friends = *getModel<AskMovesModel>();
        // The friend is fetched anew here, as the choice may have changed since showHelp() ran.
        // The callback's true continues the level, false lets the player ask again.
        if (const PlayerModel* helper = friends.friendToAsk())
            friends.askMoves(*helper,
                             [helped, askAgain](bool isSent) mutable { isSent ? helped() : askAgain(); });
    });
}
