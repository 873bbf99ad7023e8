// Tells what a hero's next level lacks: it can be bought, and friends can be asked for some of it.
#pragma once

#include "features/home/HeroSkillsDialogController.h"
#include "framework/dialogs/Dialog.h"

class ZButton;

struct NotEnoughResources {
    int heroID = 0;

    Needs needs() const { return {.heroID = heroID}; }
};

class NotEnoughResourcesDialog : public DialogFor<NotEnoughResources> {
public:
    NotEnoughResourcesDialog() { setViewClassName("PopupsPack_2.PopupNotResources"); }

private:
    void beginShowing() override;
    void assignView() override;
    void updateTexts() override;
    void placeParts() override;
    void baseCloseButton_onClick() override { backToSkills(); }

    void showOffer();
    void connected();
    void offerLogin(bool isOffered);
    void showMissing();
    const char* heroResourceHint() const;
    void buy();
    void ask();
    void backToSkills();

    HeroSkillsDialogController& _controller = *getController<HeroSkillsDialogController>();
    Offer _offer{*systemManager()};
    ZButton* _buy = nullptr;
};
