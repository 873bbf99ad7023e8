// A level is won: the stars drop into their places, the hero cheers, and one tap leads on.
#pragma once

#include "features/results/ResultDialog.h"
#include "player/DialogRequests.h"

class VictoryDialog : public DialogFor<Victory, ResultDialog> {
public:
    VictoryDialog() { setViewClassName("PopupsPack_1.PopupVictory"); }

private:
    int level() const override { return arguments().level; }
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
