// Shows the heroes one at a time: what each can do, what is still to be learnt, and what that costs.
#pragma once

#include "features/home/HeroSkillsDialogController.h"
#include "framework/dialogs/Dialog.h"
#include "player/DialogRequests.h"
#include "resource/ConstantsAsset.h"

class ZButton;

class HeroSkillsDialog : public DialogFor<HeroSkills> {
public:
    HeroSkillsDialog() { setViewClassName("PopupsPack_2.PopupPersSkill"); }

private:
    std::vector<std::string> additionalPackNames() override {
        return {ConstantsAsset::COMMON_ELEMENTS, ConstantsAsset::COMMON_ELEMENTS_BOX, "HeroSkins",
                ConstantsAsset::TUTORIAL};
    }
    void beginShowing() override;
    void assignView() override;
    void updateTexts() override;
    void onShowComplete() override;

    void showHero(int place, int direction); // or the next one who is open to the player
    void showSkill(int number);
    void showNumbers();
    void showNeed(const std::string& path, const HeroSkillsDialogController::Need& need);
    void showPicture(const std::string& path, const char* picture);
    void upgrade();

    HeroSkillsDialogController& _controller = *getController<HeroSkillsDialogController>();
    int _place = 0; // of the hero among all
    ZButton* _upgrade = nullptr;
};
