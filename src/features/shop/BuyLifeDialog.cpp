#include "features/shop/BuyLifeDialog.h"

#include "framework/dialogs/DialogManager.h"
#include "framework/dialogs/ScreenManager.h"
#include "framework/widgets/ZButton.h"
#include "game/GameController.h"
#include "game/GameScreen.h"
#include "game/VideoAdsController.h"
#include "hud/Online.h"
#include "platform/text/Text.h"
#include "player/PlayerController.h"
#include "server/ServerConnection.h"
#include "services/MobileController.h"
#include "shop/ShopController.h"

#include <nlohmann/json.hpp>

void BuyLifeDialog::assignView() {
    _hasNewLives = _isAskingFriends = _awaitsLife = false;
    const StuffShopModel& items = getController<ShopController>()->stuffShopModel();
    sell("BtnBuy2", items.getLifeStuffItemVO());
    sell("BtnBuy3", items.getInfiniteLifeStuffItemVO());
    _buttons.push_back(&attach<ZButton>("BtnAsk").click([this] { askFriends(); }));
    attach<ZButton>("ButtonEnerSocial").click([] {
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
    text(button + ".tfCount").setText(std::to_string(item->priceNow()));
    _buttons.push_back(&attach<ZButton>(button).click([this, item] {
        getController<ShopController>()->buyStuff(
            {.item = item, .done = forView([this](const ServerAnswer& answer) {
                               if (answer.ok())
                                   livesAreBack();
                           })});
    }));
}

// A guest has to be known to the friends first.
void BuyLifeDialog::offerFriends() {
    const SocialManager& social = getController<MobileController>()->mobile().socialManager();
    part("BtnAsk").setVisible(!social.isNoSocialNetwork());
    part("ButtonEnerSocial").setVisible(social.isNoSocialNetwork() && !screenManager()->shows<PlayLevel>());
}

void BuyLifeDialog::askFriends() {
    if (getController<MobileController>()->mobile().socialManager().isSocOffline())
        return dialogManager()->showConnectionErrorDialogServer();
    whenOnline([this] {
        _isAskingFriends = true;
        dialogManager()->show(AskLives{});
        dialogManager()->enqueueAsLast(request());
        hide();
    });
}

void BuyLifeDialog::offerVideo() {
    auto& videos = *getController<VideoAdsController>();
    part("PlayVideoLife").setVisible(videos.canShowInDialog<BuyLife>() && videos.checkAvailableVideo());
    attach<ZButton>("PlayVideoLife.IconVideo").click([this, &videos] {
        videos.showVideo(forView([this] {
            _awaitsLife = true;
            getController<ServerConnection>()->apiRequest(
                "main/addLifeAdv", Json::object(),
                forView([](const ServerAnswer&) { getController<PlayerController>()->getUserProfile(); }));
        }));
    });
}

// Without the video, which hangs below it, the sheet alone stands in the middle.
void BuyLifeDialog::centerDialog() {
    constexpr float VIDEO_HEIGHT = 160;
    DialogFor::centerDialog();
    if (!part("PlayVideoLife").visible())
        viewObject()->setY(viewObject()->y() + VIDEO_HEIGHT / 2 * viewObject()->scaleY());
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

void BuyLifeDialog::onHideComplete() {
    const auto& [level, levelType, isReplay] = arguments();
    const MePlayerModel& player = getController<PlayerController>()->mePlayerModel();
    if (_isAskingFriends)
        return;
    if (isReplay && _hasNewLives)
        getController<GameController>()->restartGame();
    else if (isReplay)
        getController<GameController>()->exitGame(true);
    else if (level <= 0 || levelType < 0 || !(player.hasLife() || player.isInfiniteLife()))
        return;
    else if (levelType == LevelType::ERA_OF_TRANSITION)
        dialogManager()->show(EnterBossLevel{level});
    else
        dialogManager()->show(EnterLevel{level});
}
