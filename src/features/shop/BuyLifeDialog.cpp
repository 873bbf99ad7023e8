/*
 * Offers lives for coins, from friends or for a video, and a login to guests. What comes of it
 * goes through end(), which notes an Ending and hides the dialog; a plain close keeps the CLOSED
 * that beginShowing() set. onHideComplete() then decides by the ending and isReplay whether the
 * level restarts, its entry opens or nothing follows. livesUpdated() runs at each update of the
 * player and closes the dialog once an awaited life or a login has filled the need.
 */
#include "features/shop/BuyLifeDialog.h"

#include "core/net/InternetChecker.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/dialogs/ScreenManager.h"
#include "framework/widgets/ZButton.h"
#include "game/GameController.h"
#include "game/GameScreen.h"
#include "game/LevelsModel.h"
#include "game/VideoAdsController.h"
#include "platform/text/Text.h"
#include "player/PlayerController.h"
#include "server/ServerConnection.h"
#include "services/CurrentMobile.h"
#include "services/MobileController.h"
#include "services/Online.h"
#include "shop/ShopController.h"

#include <nlohmann/json.hpp>

void BuyLifeDialog::beginShowing() {
    _ending = Ending::CLOSED;
    // A flag left from an earlier showing would let the first livesUpdated() close the dialog at
    // once.
    _awaitsLife = _checkAfterLogin = false;
    const StuffShopModel& items = getController<ShopController>()->stuffShopModel();
    _lives.sell([&items] { return items.getLifeStuffItemVO(); });
    _endlessLives.sell([&items] { return items.getInfiniteLifeStuffItemVO(); });
}

void BuyLifeDialog::assignView() {
    sell("BtnBuy2", _lives);
    sell("BtnBuy3", _endlessLives);
    _ask = &attach<ZButton>("BtnAsk").click([this] { askFriends(); });
    _connect = &attach<ZButton>("ButtonEnerSocial").click([this] { whenOnline([this] { connect(); }); });
    offerFriends();
    offerVideo();
    keep(getController<MobileController>()->on(Mobile::MOBILE_AUTHORIZED, [this] { offerFriends(); }));
    // The loaded friends matter as well as the lives, since they decide whether there is anybody
    // to ask.
    for (const Event<>& event :
         {PlayerController::ME_UPDATED, PlayerController::ALL_FRIENDS_FIRST_LOAD_COMPLETE})
        keep(getController<PlayerController>()->on(event, [this] { livesUpdated(); }));
    // This comes last because it sets the buttons that sell() and the lines above have attached.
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

void BuyLifeDialog::sell(const std::string& button, Offer& offer) {
    const auto showOffer = [this, button, &offer] {
        // An offer without an item hides its button.
        part(button).setVisible(offer.item() != nullptr);
        text(button + ".tfCount").setText(offer.priceText());
    };
    _buttons.push_back(&attach<ZButton>(button).click([this, &offer] { buy(offer); }));
    keep(offer.on(Offer::CHANGE, showOffer));
    showOffer();
}

// Whoever has all lives again would watch a video for nothing.
void BuyLifeDialog::buy(Offer& offer) {
    // A running purchase of either offer blocks both buttons.
    if (_lives.isBuying() || _endlessLives.isBuying())
        return;
    getController<VideoAdsController>()->cancelVideo();
    offer.buy(forShowing([this](const ServerAnswer& answer) {
        // After a failed purchase the dialog stays open for another try.
        if (!answer.ok())
            return;
        // Ending first clears the two waiting flags, so the update sent next does not end the
        // dialog a second time.
        end(Ending::NEW_LIVES);
        getController<PlayerController>()->dispatchMeUpdated(); // Every heart shows endless lives at once.
    }));
}

// A guest has to be known to the friends first.
void BuyLifeDialog::offerFriends() {
    const SocialManager& social = mobile().socialManager();
    // A player who is offline with nothing initializing is not taken for a guest: the ask button
    // stays, and askFriends() answers with the connection error.
    const bool isGuest = social.isNoSocialNetwork() && !social.isSocOfflineAndNoInitializing();
    part("BtnAsk").setVisible(!isGuest);
    part("ButtonEnerSocial").setVisible(isGuest);
    // There is no connecting while a level is on the screen.
    _connect->setEnabled(!screenManager()->shows<PlayLevel>());
}

void BuyLifeDialog::connect() {
    // The colons are needed: the variable hides the function of the same name already in its own
    // initializer.
    Mobile& mobile = ::mobile();
    keepForShowing(mobile.on(Mobile::MOBILE_AUTHORIZED, [this, &mobile] {
        // Only a login that reached a social network may close the dialog. If the lives are not
        // full yet, the flag waits for a later update.
        _checkAfterLogin = mobile.isInSocialNetwork();
        livesUpdated();
    }));
    mobile.socialLogIn("fb");
}

void BuyLifeDialog::askFriends() {
    const SocialManager& social = mobile().socialManager();
    // The friends must have been loaded too, not only the connection be there.
    const bool canAsk = !social.isSocOffline() && !social.isSocOfflineAndNoInitializing() &&
                        getController<PlayerController>()->wasCreatedFriendsPlayerModelVec() &&
                        InternetChecker::isInternetAvailable();
    if (canAsk) {
        dialogManager()->show(AskLives{});
        // The same request is queued behind AskLives, so this dialog returns with its level and
        // isReplay once the friends have been asked.
        dialogManager()->enqueueAsLast(request());
    } else {
        dialogManager()->showConnectionErrorDialogServer();
    }
    // Without a connection this counts as a plain close, so a replay does not restart the level.
    end(canAsk ? Ending::ASKING_FRIENDS : Ending::CLOSED);
}

void BuyLifeDialog::offerVideo() {
    auto& videos = *getController<VideoAdsController>();
    part("PlayVideoLife").setVisible(videos.canShowInDialog<BuyLife>() && videos.checkAvailableVideo());
    attach<ZButton>("PlayVideoLife.IconVideo").click([this] { watchVideo(); });
}

// The life is asked for whatever has become of the dialog meanwhile.
void BuyLifeDialog::watchVideo() {
    getController<VideoAdsController>()->showVideo<BuyLife>(
        [await = forShowing([this] { _awaitsLife = true; })]() mutable {
            // Set before the request goes out, so that the profile it brings finds livesUpdated()
            // waiting for the life.
            await();
            // The callback captures nothing of the dialog and fetches the profile whether the
            // request succeeded or not.
            getController<ServerConnection>()->apiRequest(
                "main/addLifeAdv", Json::object(),
                [](const ServerAnswer&) { getController<PlayerController>()->getUserProfile(); });
        });
}

// Without the video, which hangs below it, the sheet alone stands in the middle.
void BuyLifeDialog::placeParts() {
    DialogFor::placeParts();
    // Half the height of the hidden part is added: 200 high at a scale of 0.5 moves the dialog
    // down by 50.
    if (viewObject() && !part("PlayVideoLife").visible())
        viewObject()->setY(viewObject()->y() + part("PlayVideoLife").height() / 2 * viewObject()->scaleY());
}

// While the friends are still to come, nobody knows.
static bool hasNoFriendToAsk(const PlayerController& players) {
    // A loaded but empty list also means that there is nobody to ask.
    return players.wasCreatedFriendsPlayerModelVec() &&
           std::ranges::none_of(players.friendPlayerModelVec(),
                                [](const auto& user) { return user->isInGame; });
}

void BuyLifeDialog::livesUpdated() {
    PlayerController& players = *getController<PlayerController>();
    const MePlayerModel& player = players.mePlayerModel();
    const bool isFull = player.lifeCount() >= player.maxLifeCount();
    if (viewObject()) { // the login may end while a turned phone loads the other view
        for (ZButton* button : _buttons)
            button->setEnabled(!isFull);
        _ask->setEnabled(!isFull && !hasNoFriendToAsk(players));
    }
    // One life is enough after a video, while a login closes the dialog only with full lives. With
    // a maximum of 5 the first needs 1 and the second 5.
    if (_awaitsLife && player.hasLife())
        end(Ending::NEW_LIVES);
    else if (_checkAfterLogin && isFull)
        end(Ending::LOGGED_IN);
}

void BuyLifeDialog::end(Ending ending) {
    // Cleared so that updates during the hiding do not choose another ending.
    _awaitsLife = _checkAfterLogin = false;
    _ending = ending;
    hide();
}

// The request is empty for a level of 0 or less, or when the player still cannot pay;
// onHideComplete() then opens nothing.
ShowRequest BuyLifeDialog::entryDialog() const {
    const int level = arguments().level;
    const bool canEnter = level > 0 && getController<GameController>()->canPay();
    return canEnter ? getModel<LevelsModel>()->entryDialogOf(level) : ShowRequest();
}

void BuyLifeDialog::onHideComplete() {
    if (_ending == Ending::ASKING_FRIENDS) // It comes back afterwards.
        return;
    auto& game = *getController<GameController>();
    // This comes before the check for a login, so a replay restarts after a login with full lives
    // too.
    if (arguments().isReplay && _ending != Ending::CLOSED)
        return game.restartGame();
    if (_ending == Ending::LOGGED_IN) // The account may stand at another level than the guest did.
        return;
    // The entry is chosen now and kept by value, because for a replay it is shown only after the
    // level has been left.
    const auto enter = [entry = entryDialog()] {
        if (entry)
            dialogManager()->show(entry);
    };
    // This holds for a plain close too: whoever can pay by now still gets the entry.
    if (!arguments().isReplay)
        return enter();

    // The lost level is left first, so that whoever closes the entry stands on the map.
    _mapListener = screenManager()->on(DialogConstants::SHOW_COMPLETE, [this, enter] {
        // Other screens or dialogs may finish showing first, so the listener waits until the lobby
        // or an event location is there.
        if (!screenManager()->shows<Lobby, EventLocation>())
            return;
        enter();
        _mapListener.stop();
    });
    // The level is left after the listener is set, so that the map's appearance is not missed.
    game.exitGame(true);
}
