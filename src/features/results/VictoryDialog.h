// A level is won: the stars drop into their places, and one tap leads on.
#pragma once

#include "game/top/TopFriendsDialog.h"
#include "player/DialogRequests.h"
#include "resource/ConstantsAsset.h"

class VictoryDialog : public DialogFor<Victory, TopFriendsDialog> {
public:
    VictoryDialog() { setViewClassName("PopupsPack_1.PopupVictory"); }

private:
    std::vector<std::string> additionalPackNames() override {
        return {"GameFieldPack", ConstantsAsset::COMMON_ELEMENTS, ConstantsAsset::COMMON_ELEMENTS_BOX,
                "StarsAnim"};
    }
    int level() const override { return arguments().level; }
    void endShowing() override { _loginListener.stop(); }
    void assignView() override;
    void unassignView() override;
    void updateTexts() override;
    void onShowComplete() override;

    std::shared_ptr<DisplayObject> star(int number);
    void showLoginState();
    void share();
    void post() const;

    Listener _loginListener; // of a guest who wants to share
};
