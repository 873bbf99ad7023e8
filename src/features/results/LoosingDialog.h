// The moves, the seconds or a bomb's time have run out: more can be had for coins, and once in each attempt
// for a video or from a friend. Whoever closes the dialog has lost the level.
#pragma once

#include "framework/dialogs/Dialog.h"
#include "player/DialogRequests.h"
#include "shop/StuffItemVO.h"

class BuyForCoinsButton;
class ImageLoader;
class PlayerModel;
class ZButton;
struct ServerAnswer;

class LoosingDialog : public DialogFor<OutOfMoves> {
public:
    LoosingDialog() { setViewClassNames("PopupsPack_1.PopupPrefailV", "PopupsPack_1.PopupPrefailH"); }

    void hide(bool force = false) override; // not while something is being bought

private:
    enum class Help { NONE, FRIEND, VIDEO };

    std::vector<std::string> additionalPackNames() override {
        return {"CommonElements", "CommonElementsBox", "GameFieldPack"};
    }
    void assignView() override;
    void unassignView() override { _btnBuy = nullptr; }
    void updateTexts() override;
    void callShowStart() override;
    void centerDialog() override;
    void onHideComplete() override;

    void buy();
    void setBuying(bool isBuying);
    void bought(const ServerAnswer& answer);
    void showHelp();
    void askForHelp();
    void goOn(int count);
    std::string amountText(int count) const;

    StuffItem _item;
    BuyForCoinsButton* _btnBuy = nullptr;
    ZButton* _btnAsk = nullptr;
    ImageLoader* _avatar = nullptr;
    PlayerModel* _friend = nullptr;
    Help _help = Help::NONE;
    std::string _content; // the part that tells what has run out
    bool _isBuying = false;
    int _count = 0; // that the level goes on with
    Alive _alive;   // what is paid for comes, even when the phone is turned meanwhile
};
