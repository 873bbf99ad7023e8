// Tells what a hero's next level lacks: it can be bought, and friends can be asked for some of it.
#pragma once

#include "features/home/HeroSkillsDialogController.h"
#include "framework/dialogs/Dialog.h"

class ZButton;

struct NotEnoughResources {
    int heroID = 0;
};

class NotEnoughResourcesDialog : public DialogFor<NotEnoughResources> {
public:
    NotEnoughResourcesDialog() { setViewClassName("PopupsPack_2.PopupNotResources"); }

private:
    void beginShowing() override;
    void assignView() override;
    void updateTexts() override;
    void baseCloseButton_onClick() override { backToSkills(); }

    void showOffer();
    void connected();
    void showAskButton(bool isShown);
    void showMissing();
    void buy();
    void ask();
    void backToSkills();

    HeroSkillsDialogController& _controller = *getController<HeroSkillsDialogController>();
    HeroSkillsDialogController::Offer _offer; // what is shown, and nothing else, is bought
    ZButton* _buy = nullptr;
    bool _isBuying = false;
    float _buyX = 0; // beside the ask button
    float _boxX = 0; // beside the second box
};
