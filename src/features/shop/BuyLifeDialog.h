// Offers lives to a player who has none: from friends, for coins or for a video. Then the level goes on that
// was lost, or opens that was chosen on the map.
#pragma once

#include "framework/dialogs/Dialog.h"
#include "player/DialogRequests.h"
#include "resource/ConstantsAsset.h"
#include "shop/StuffItemVO.h"

class ZButton;

class BuyLifeDialog : public DialogFor<BuyLife> {
public:
    BuyLifeDialog() {
        setViewClassNames("PopupsPack_2.PopupBuyLifesV", "PopupsPack_2.PopupBuyLifesH",
                          "PopupBuyLoseLifes.PopupBuyLifes");
    }

private:
    std::vector<std::string> additionalPackNames() override {
        return {ConstantsAsset::COMMON_ELEMENTS, ConstantsAsset::COMMON_ELEMENTS_BOX};
    }
    void beginShowing() override;
    void assignView() override;
    void unassignView() override { _buttons.clear(); }
    void updateTexts() override;
    void centerDialog() override;
    void onHideComplete() override;

    void sell(const std::string& button, StuffItem item);
    void offerVideo();
    void offerFriends();
    void askFriends();
    void livesUpdated();
    void livesAreBack();
    void watchVideo();
    ShowRequest entryDialog() const; // of the level, where the player can enter it now

    std::vector<ZButton*> _buttons;
    bool _hasNewLives = false;     // bought or earned here
    bool _isAskingFriends = false; // it comes back afterwards
    bool _awaitsLife = false;      // for a video
    ZButton* _connect = nullptr;
    Listener _mapListener; // until the map is back after a lost level
};
