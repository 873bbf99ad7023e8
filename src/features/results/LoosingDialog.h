// The moves, the seconds or a bomb's time have run out: more can be had for coins, and once in each attempt
// for a video or from a friend. Whoever closes the dialog has lost the level.
#pragma once

#include "framework/dialogs/Dialog.h"
#include "player/DialogRequests.h"
#include "resource/ConstantsAsset.h"
#include "shop/Offer.h"

class BuyForCoinsButton;
class FriendAvatarItem;
class ZButton;

class LoosingDialog : public DialogFor<OutOfMoves> {
public:
    LoosingDialog() {
        setViewClassNames("PopupsPack_1.PopupPrefailV", "PopupsPack_1.PopupPrefailH",
                          "PopupPrefailLoseVictoryRate.PopupPrefail");
    }

    void hide(bool force = false) override; // not while something is being bought

private:
    enum class Help { NONE, FRIEND, VIDEO };

    std::vector<std::string> additionalPackNames() override {
        return {ConstantsAsset::COMMON_ELEMENTS, ConstantsAsset::COMMON_ELEMENTS_BOX, "GameFieldPack"};
    }
    void beginShowing() override;
    void assignView() override;
    void updateTexts() override;
    void callShowStart() override;
    void placeParts() override;
    void onHideComplete() override;

    void buy();
    void showOffer();
    void bought(const ServerAnswer& answer, int count);
    void showHelp();
    void askForHelp();
    void continueLevel(int count);
    bool isTimed() const;
    bool isSold() const;
    std::string amountText(int count) const;

    Offer _offer{*systemManager()};
    BuyForCoinsButton* _btnBuy = nullptr;
    ZButton* _btnAsk = nullptr;
    std::shared_ptr<FriendAvatarItem> _avatar;
    Help _help = Help::NONE;
    std::string _content; // the part that tells what has run out
    bool _isHelpAsked = false;
    std::optional<int> _more; // moves or seconds for a level that goes on; none for one that is given up
};
