#include "features/shop/BuyLifeDialog.h"

#include "core/net/InternetChecker.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/dialogs/ScreenManager.h"
#include "framework/widgets/ZButton.h"
#include "game/GameController.h"
#include "game/GameScreen.h"
#include "game/VideoAdsController.h"
#include "platform/text/Text.h"
#include "player/PlayerController.h"
#include "server/ServerConnection.h"
#include "services/MobileController.h"
#include "services/Online.h"
#include "shop/ShopController.h"

#include <nlohmann/json.hpp>

void BuyLifeDialog::beginShowing() {
    _hasNewLives = _isAskingFriends = _awaitsLife = false;
}

void BuyLifeDialog::assignView() {
    const StuffShopModel& items = getController<ShopController>()->stuffShopModel();
    sell("BtnBuy2", items.getLifeStuffItemVO());
    sell("BtnBuy3", items.getInfiniteLifeStuffItemVO());
    _buttons.push_back(&attach<ZButton>("BtnAsk").click([this] { askFriends(); }));
    _connect = &attach<ZButton>("ButtonEnerSocial").click([] {
        whenOnline([] { getController<MobileController>()->mobile().socialLogIn("fb"); });
    });
    offerFriends();
    offerVideo();
    keep(getController<MobileController>()->on(Mobile::MOBILE_AUTHORIZED, [this] {
        const MePlayerModel& player = getController<PlayerController>()->mePlayerModel();
        offerFriends();
        if (player.lifeCount() >= player.maxLifeCount())
            livesAreBack();
    }));
    keep(getController<PlayerController>()->on(PlayerController::ME_UPDATED, [this] { livesUpdated(); }));
    livesUpdated();
}

void BuyLifeDialog::updateTexts() {
    translate("tfTitle", "ask_life_title");
    translate("txt", "buy_life_text");
    translate("txt1", "ask_life_friend_text");
    translate("txt2", "reset_life_text");
    translate("txt3", "unlim_life_text");
    translate("BtnAsk.tfAsk", "ask_btn");
    translate("ButtonEnerSocial.tfEnter", "connect_btn");
    text("PlayVideoLife.txt")
        .setText("+1 " + languageManager()->get("life") + " " + languageManager()->get("free_text1"));
}

void BuyLifeDialog::sell(const std::string& button, StuffItem item) {
    part(button).setVisible(item != nullptr);
    if (!item)
        return;
    text(button + ".tfCount").setText(std::to_string(item->price));
    _buttons.push_back(&attach<ZButton>(button).click([this, item] {
        getController<ShopController>()->buyStuff(
            {.item = item, .done = forShowing([this](const ServerAnswer& answer) {
                               if (answer.ok())
                                   livesAreBack();
                           })});
    }));
}

// A guest has to be known to the friends first.
void BuyLifeDialog::offerFriends() {
    const SocialManager& social = getController<MobileController>()->mobile().socialManager();
    const bool isGuest = social.isNoSocialNetwork() && !social.isSocOfflineAndNoInitializing();
    part("BtnAsk").setVisible(!isGuest);
    part("ButtonEnerSocial").setVisible(isGuest);
    _connect->setEnabled(!screenManager()->shows<PlayLevel>());
}

void BuyLifeDialog::askFriends() {
    const SocialManager& social = getController<MobileController>()->mobile().socialManager();
    _isAskingFriends = !social.isSocOffline() && !social.isSocOfflineAndNoInitializing() &&
                       getController<PlayerController>()->wasCreatedFriendsPlayerModelVec() &&
                       InternetChecker::isInternetAvailable();
    if (_isAskingFriends) {
        dialogManager()->show(AskLives{});
        dialogManager()->enqueueAsLast(request());
    } else {
        dialogManager()->showConnectionErrorDialogServer();
    }
    hide();
}

void BuyLifeDialog::offerVideo() {
    auto& videos = *getController<VideoAdsController>();
    part("PlayVideoLife").setVisible(videos.canShowInDialog<BuyLife>() && videos.checkAvailableVideo());
    attach<ZButton>("PlayVideoLife.IconVideo").click([this] { watchVideo(); });
}

// The life is asked for whatever has become of the dialog meanwhile.
void BuyLifeDialog::watchVideo() {
    getController<VideoAdsController>()->showVideo(
        [await = forShowing([this] { _awaitsLife = true; })]() mutable {
            await();
            getController<ServerConnection>()->apiRequest(
                "main/addLifeAdv", Json::object(),
                [](const ServerAnswer&) { getController<PlayerController>()->getUserProfile(); });
        });
}

// Without the video, which hangs below it, the sheet alone stands in the middle.
void BuyLifeDialog::centerDialog() {
    DialogFor::centerDialog();
    if (viewObject() && !part("PlayVideoLife").visible())
        viewObject()->setY(viewObject()->y() + part("PlayVideoLife").height() / 2 * viewObject()->scaleY());
}

void BuyLifeDialog::livesUpdated() {
    const MePlayerModel& player = getController<PlayerController>()->mePlayerModel();
    for (ZButton* button : _buttons)
        button->setEnabled(player.lifeCount() < player.maxLifeCount());
    if (_awaitsLife && player.hasLife())
        livesAreBack();
}

void BuyLifeDialog::livesAreBack() {
    _awaitsLife = false;
    _hasNewLives = true;
    hide();
}

ShowRequest BuyLifeDialog::entryDialog() const {
    const auto& [level, levelType, isReplay] = arguments();
    const MePlayerModel& player = getController<PlayerController>()->mePlayerModel();
    if (level <= 0 || levelType < 0 || !(player.hasLife() || player.isInfiniteLife()))
        return {};
    return levelType == LevelType::ERA_OF_TRANSITION ? ShowRequest(EnterBossLevel{level}) : EnterLevel{level};
}

void BuyLifeDialog::onHideComplete() {
    if (_isAskingFriends)
        return;
    auto& game = *getController<GameController>();
    if (arguments().isReplay && _hasNewLives)
        return game.restartGame();
    const auto enter = [entry = entryDialog()] {
        if (entry)
            dialogManager()->show(entry);
    };
    if (!arguments().isReplay)
        return enter();

    // The lost level is left first, so that whoever closes the entry stands on the map.
    _mapListener = screenManager()->on(DialogConstants::SHOW_COMPLETE, [this, enter] {
        enter();
        _mapListener.stop();
    });
    game.exitGame(true);
}
