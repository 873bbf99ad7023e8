// A level is lost: it can be tried again at once. Whoever closes the dialog leaves the level.
#pragma once

#include "game/top/TopFriendsDialog.h"
#include "player/DialogRequests.h"

class DefeatDialog : public DialogFor<Defeat, TopFriendsDialog> {
public:
    DefeatDialog();

    bool comesBack() const override { return false; } // the level is left when it closes

private:
    int level() const override { return arguments().level; }
    void beginShowing() override { _isReplay = false; }
    void assignView() override;
    void updateTexts() override;
    void baseCloseButton_onClick() override;
    void onHideComplete() override;

    bool _isReplay = false;
};
