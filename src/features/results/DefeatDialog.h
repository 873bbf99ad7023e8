// A level is lost: the hero is sad too, and the level can be tried again at once. Whoever closes the dialog
// leaves the level.
#pragma once

#include "features/results/ResultDialog.h"
#include "player/DialogRequests.h"

class DefeatDialog : public DialogFor<Defeat, ResultDialog> {
public:
    DefeatDialog() { setViewClassName("PopupsPack_1.PopupLevelLose"); }

private:
    int level() const override { return arguments().level; }
    void assignView() override;
    void updateTexts() override;
    void onHideComplete() override;
    void replay() const;

    bool _isReplay = false;
};
