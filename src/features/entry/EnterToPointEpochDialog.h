// Opens a level with a boss. More power against him can be bought for this one play.
#pragma once

#include "features/entry/LevelEntryDialog.h"
#include "features/entry/StartLevelBossDamageController.h"
#include "player/DialogRequests.h"
#include "shop/Offer.h"

class ZButton;

class EnterToPointEpochDialog : public DialogFor<EnterBossLevel, LevelEntryDialog> {
public:
    EnterToPointEpochDialog() { setViewClassName("PopupsPack_1.PopupLevelStartBoss"); }

private:
    int level() const override { return arguments().level; }
    void beginShowing() override;
    void assignOwnParts() override;
    void unassignView() override { _pictures = nullptr; }
    void updateOwnTexts() override;
    void allowStart(bool isAllowed) override;
    void showBoss();
    void showPrice(int type);
    void buyDamage(int type);
    int skin() const;
    bool isFree(int type) const;
    static bool isVIP();

    Pack _pictures; // of the boss
    StartLevelBossDamageController _damage{*systemManager()};
    std::map<int, Offer> _offers; // by the type of damage
    std::vector<ZButton*> _btnsPower;
    ZButton* _btnEmpty = nullptr;
    bool _isBuying = false;
};
