// Offers lives to a player who has none: from friends, for coins or for a video. Then the level goes on that
// was lost, or opens that was chosen on the map.
#pragma once

#include "framework/dialogs/Dialog.h"
#include "player/DialogRequests.h"
#include "shop/Offer.h"

class ZButton;

class BuyLifeDialog : public DialogFor<BuyLife> {
public:
    BuyLifeDialog() {
        setViewClassNames("PopupsPack_2.PopupBuyLifesV", "PopupsPack_2.PopupBuyLifesH",
                          "PopupBuyLoseLifes.PopupBuyLifes");
    }

private:
    // Why it closes, which decides what comes after it.
    enum class Ending : uint8_t { CLOSED, NEW_LIVES, LOGGED_IN, ASKING_FRIENDS };

    void beginShowing() override;
    void assignView() override;
    void unassignView() override { _buttons.clear(); }
    void updateTexts() override;
    void placeParts() override;
    void onHideComplete() override;

    void sell(const std::string& button, Offer& offer);
    void buy(Offer& offer);
    void offerVideo();
    void offerFriends();
    void connect();
    void askFriends();
    void livesUpdated();
    void end(Ending ending);
    void watchVideo();
    ShowRequest entryDialog() const; // of the level, where the player can enter it now

    Offer _lives{*systemManager()}, _endlessLives{*systemManager()};
    std::vector<ZButton*> _buttons;
    Ending _ending = Ending::CLOSED;
    bool _awaitsLife = false;      // for a video
    bool _checkAfterLogin = false; // a guest has connected here, and the account may have all its lives
    ZButton *_ask = nullptr, *_connect = nullptr;
    Listener _mapListener; // until the map is back after a lost level
};
