// How many stars is the game worth? Five go to the store, fewer are a letter to us.
#pragma once

#include "framework/dialogs/Dialog.h"
#include "player/DialogRequests.h"

class RateGameDialogBase : public Dialog {
protected:
    void assignView() override;
    virtual void chooseFewStars() = 0;
    virtual void chooseFiveStars();
    static void openLetter(const std::string& subject, const std::string& body);

private:
    void updateTexts() override;
};

class RateGameDialog : public DialogFor<RateGame, RateGameDialogBase> {
public:
    RateGameDialog() { setViewClassName("PopupsPack_1.PopupRateGame"); }

private:
    void assignView() override;
    void chooseFewStars() override;
    void chooseFiveStars() override;
    void onHideComplete() override;
};
