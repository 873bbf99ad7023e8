// The dialogs that tell of boosters outside a level.
#pragma once

#include "hud/dialogs/GoodNewsDialog.h"
#include "player/DialogRequests.h"
#include "resource/ConstantsAsset.h"
#include "shop/Offer.h"

// One that has just become open to the player.
class BoosterDiscoveredDialog : public DialogFor<BoosterDiscovered, GoodNewsDialog> {
public:
    BoosterDiscoveredDialog() { setViewClassName("PopupsPack_2.PopupOpenBooster"); }

private:
    void beginShowing() override { _news = arguments(); }
    void assignView() override;
    void updateTexts() override;
    void tellFriends() override;
    void openNext() override;
    std::string boosterName() const;

    BoosterDiscovered _news; // the request is gone when the next dialog opens
};

// Offers the boosters in turn, one at each showing, to a player who may need help.
class BuyBoosterDialog : public DialogFor<BuyBooster> {
public:
    BuyBoosterDialog() { setViewClassName("PopupsPack_2.PopupBuyBooster"); }
    bool isModal() const override; // a lesson darkens the screen by itself

private:
    std::vector<std::string> additionalPackNames() override {
        return {ConstantsAsset::COMMON_ELEMENTS, ConstantsAsset::COMMON_ELEMENTS_BOX,
                ConstantsAsset::TUTORIAL};
    }
    void assignView() override;
    void updateTexts() override;
    void beginShowing() override;
    void buy();

    size_t _next = 1; // of the boosters that are open to the player
    Offer _offer{*systemManager()};
};
