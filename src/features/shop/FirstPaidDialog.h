// A better price for the first purchase: its coins, how long it lasts, and the friends who play too.
#pragma once

#include "framework/dialogs/Dialog.h"
#include "platform/motion/Clock.h"
#include "player/DialogRequests.h"

#include <array>

class CoinPackOffer;
class ImageLoader;
class PlayerModel;

class FirstPaidDialog : public DialogFor<FirstPurchase> {
public:
    FirstPaidDialog() { setViewClassName("PopupsPack_2.PopupAction"); }

private:
    std::vector<std::string> additionalPackNames() override {
        return {"CommonElements", "CommonElementsBox"};
    }
    void assignView() override;
    void unassignView() override;
    void updateTexts() override;
    void centerDialog() override;
    void showOffer();
    void showFriends(const std::vector<PlayerModel*>& friends);

    std::shared_ptr<CoinPackOffer> _offer;
    std::array<ImageLoader*, 3> _pictures{}; // of friends
    CallId _nextFriend = 0;
};
