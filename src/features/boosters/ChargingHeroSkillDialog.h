// Sells a full charge of the active hero's skill in the middle of a level.
#pragma once

#include "framework/dialogs/Dialog.h"
#include "heroes/HeroTypes.h"
#include "player/DialogRequests.h"
#include "resource/ConstantsAsset.h"
#include "shop/Offer.h"

class ZButton;

class ChargingHeroSkillDialog : public DialogFor<ChargeHeroSkill> {
public:
    ChargingHeroSkillDialog() { setViewClassName("PopupsPack_2.PopupCharging"); }
    bool isModal() const override; // a lesson darkens the screen by itself

private:
    std::vector<std::string> additionalPackNames() override {
        return {ConstantsAsset::COMMON_ELEMENTS, ConstantsAsset::COMMON_ELEMENTS_BOX, "HeroSkins",
                ConstantsAsset::TUTORIAL};
    }
    void beginShowing() override;
    void assignView() override;
    void updateTexts() override;
    HeroTypes::SkillKind skill() const;
    void setBuying(bool isBuying);
    void updateBuyButton();
    void buy();

    Offer _offer{*systemManager()};
    ZButton* _buyButton = nullptr;
    bool _isBuying = false;
};
