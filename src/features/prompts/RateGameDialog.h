// How many stars is the game worth? Five go to the store, fewer are a letter to us.
#pragma once

#include "framework/dialogs/Dialog.h"
#include "player/DialogRequests.h"

// The plain form of the question, whose answers leave the count of wins alone. Nothing opens it yet.
struct RateGamePlainly {};

class RateGameDialogBase : public DialogFor<RateGamePlainly> {
public:
    RateGameDialogBase() { setViewClassName("PopupPrefailLoseExitVictoryRateConnection.PopupRateGame"); }

protected:
    void assignView() override;
    virtual void chooseFewStars();
    virtual void chooseFiveStars();

private:
    void updateTexts() override;
    void beginShowing() override { _isAnswered = false; }
    void onHideComplete() override;
    void answer(void (RateGameDialogBase::*choose)());

    bool _isAnswered = false;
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
