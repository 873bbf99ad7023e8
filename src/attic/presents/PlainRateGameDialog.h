// The plain question for stars, whose answers leave the count of wins alone.
#pragma once

#include "features/prompts/RateGameDialog.h"

struct RateGamePlainly {};

class PlainRateGameDialog : public DialogFor<RateGamePlainly, RateGameDialogBase> {
public:
    PlainRateGameDialog() { setViewClassName("PopupPrefailLoseExitVictoryRateConnection.PopupRateGame"); }

private:
    void beginShowing() override { _isAnswered = false; }
    void chooseFewStars() override;
    void chooseFiveStars() override;
    void onHideComplete() override;

    bool _isAnswered = false;
};
