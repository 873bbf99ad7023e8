// A hero has joined the player or has learnt a skill, and is proud of it.
#pragma once

#include "hud/dialogs/GoodNewsDialog.h"
#include "player/DialogRequests.h"

class CharacterAnimation;

class HeroLevelUpDialog : public DialogFor<HeroLevelUp, GoodNewsDialog> {
public:
    HeroLevelUpDialog();
    ~HeroLevelUpDialog() override;

private:
    std::vector<std::string> additionalPackNames() override;
    void beginShowing() override { _news = arguments(); }
    void assignView() override;
    void unassignView() override;
    void updateTexts() override;
    void onShowComplete() override;
    void tellFriends() override;
    void baseCloseButton_onClick() override;
    void openNext() override;

    HeroLevelUp _news; // the request is gone when the next dialog opens
    std::unique_ptr<CharacterAnimation> _figure;
};
