#include "features/results/LoosingDialog.h"

#include "core/Log.h"
#include "features/results/AskMovesModel.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/layouts/ResizeManager.h"
#include "framework/widgets/ImageLoader.h"
#include "game/GameController.h"
#include "game/LevelsModel.h"
#include "game/VideoAdsController.h"
#include "hud/GameButtons.h"
#include "hud/Online.h"
#include "match3/board/level/LevelTypes.h"
#include "player/PlayerController.h"
#include "services/MobileController.h"
#include "shop/ShopController.h"

#include <nlohmann/json.hpp>

void LoosingDialog::assignView() {
    const bool isBomb = getController<GameController>()->isGameWasLostByTimerOfBomb();
    const auto& board = getModel<LevelsModel>()->gameSessionFieldModel();
    const bool isCountOver = !board || board->count() <= 0;
    _content = isCountOver && isBomb ? "Prefail_2" : isCountOver ? "Prefail_1" : "Prefail_3";
    for (const char* content : {"Prefail_1", "Prefail_2", "Prefail_3"})
        part(content).setVisible(_content == content);

    _item = getController<ShopController>()->stuffShopModel().getStuffItemVOByNameFromServiceArray(
        arguments().offer);
    _btnBuy = &attach<BuyForCoinsButton>("BtnBuy3");
    _btnBuy->click([this] { buy(); });
    _btnBuy->setEnabled(!_isBuying);
    if (_item)
        _btnBuy->setPrice(std::to_string(_item->priceNow()));

    _avatar = &attach<ImageLoader>("PanelAskMoves.ContainerAvatars");
    _btnAsk = &attach<ZButton>("PanelAskMoves.BtnAsk");
    _btnAsk->click([this] { askForHelp(); });
    keep(getController<MobileController>()->on(Mobile::MOBILE_AUTHORIZED, [this] { showHelp(); }));
    showHelp();
}

std::string LoosingDialog::amountText(int count) const {
    if (getModel<LevelsModel>()->getLevelTypeById(arguments().level) == LevelType::TIME)
        return "+" + languageManager()->get("seconds", {count});
    return "+" + std::to_string(count) + " " + languageManager()->get("label_moves_left_2");
}

void LoosingDialog::updateTexts() {
    const int paid = _item ? _item->buingCount : 0, free = _item ? _item->askCount : 0;
    translate("tfTitle", _content == "Prefail_1" ? "move_end_title1" : "bomb_end_title");
    translate(_content + ".tfContinue", "move_end_title2");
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

// A shop that sells no more of it offers nothing.
void LoosingDialog::callShowStart() {
    if (_item)
        DialogFor::callShowStart();
    else
        hide(true);
}

// The sheet alone stands in the middle where nobody helps.
void LoosingDialog::centerDialog() {
    Dialog::centerDialog();
    if (_help != Help::NONE)
        return;
    const Rect sheet = part("SheetTall").bounds(viewObject()->parent());
    const Point middle{resizeManager()->stageWidth() / 2.0f, resizeManager()->stageHeight() / 2.0f};
    viewObject()->setPosition(viewObject()->position() + middle - sheet.center());
}

void LoosingDialog::hide(bool force) {
    if (!_isBuying || force)
        Dialog::hide(force);
}

void LoosingDialog::onHideComplete() {
    GameController& game = *getController<GameController>();
    if (const int count = std::exchange(_count, 0))
        game.addGameCount(count);
    else
        game.giveUp();
}

void LoosingDialog::goOn(int count) {
    if (!isShowing() && !isShown())
        return;
    _count = count;
    hide();
}

// For coins

void LoosingDialog::buy() {
    auto order = [this] {
        setBuying(true);
        getController<ShopController>()->buyStuff(
            {.item = _item,
             .place = PurchasePlace::LEVEL,
             .done = _alive.guard([this](const ServerAnswer& answer) { bought(answer); }),
             .cancelled = _alive.guard([this] { setBuying(false); })});
    };
    if (getController<PlayerController>()->mePlayerModel().isCanBuy(_item->priceNow()))
        order();
    else
        whenOnline(order);
}

void LoosingDialog::setBuying(bool isBuying) {
    _isBuying = isBuying;
    if (_btnBuy)
        _btnBuy->setEnabled(!isBuying);
}

void LoosingDialog::bought(const ServerAnswer& answer) {
    setBuying(false);
    if (answer.ok() && answer.data.contains("profile"))
        goOn(_item->buingCount);
    else
        Log::error(LOG, "Prefail Dialog buy moves error", answer.error);
}

// For free

void LoosingDialog::showHelp() {
    auto& videos = *getController<VideoAdsController>();
    const auto& friends = *getModel<AskMovesModel>();
    _friend = friends.isHelpOffered() ? friends.friendToAsk() : nullptr;
    _help = !_item                                                                 ? Help::NONE
            : videos.canShowInDialog<OutOfMoves>() && videos.checkAvailableVideo() ? Help::VIDEO
            : _friend                                                              ? Help::FRIEND
                                                                                   : Help::NONE;
    part("BottomBg").setVisible(_help != Help::NONE);
    part("PanelAskMoves").setVisible(_help != Help::NONE);
    part("PanelAskMoves.IconVideo").setVisible(_help == Help::VIDEO);
    part("PanelAskMoves.ContainerAvatars").setVisible(_help == Help::FRIEND);
    if (_help == Help::FRIEND)
        _avatar->setUrl(_friend->photoURL());
    _btnAsk->setEnabled(true);
    updateTexts();
    if (isShown())
        centerDialog();
}

void LoosingDialog::askForHelp() {
    auto helped = _alive.guard([this] {
        getController<GameController>()->isAskedFriend = true;
        goOn(_item ? _item->askCount : 0);
    });
    whenOnline([this, helped] {
        _btnAsk->setEnabled(false);
        if (_help == Help::VIDEO)
            return getController<VideoAdsController>()->showVideo(helped);
        getModel<AskMovesModel>()->askMoves(*_friend, _alive.guard([this, helped](bool isSent) mutable {
            if (isSent)
                helped();
            else if (viewObject())
                showHelp();
        }));
    });
}
