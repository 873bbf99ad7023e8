// Five days of presents. Today's is the player's as soon as the dialog stands.
#pragma once

#include "framework/dialogs/Dialog.h"
#include "player/DialogRequests.h"

class CheckBox;
struct RewardItemVO;

class DailyRewardDialog : public DialogFor<DailyReward> {
public:
    DailyRewardDialog() { setViewClassName("PopupsPack_2.PopupDailyBonus"); }

private:
    void assignView() override;
    void updateTexts() override;
    void callShowStart() override;
    void onShowComplete() override;

    bool isTooLate() const;
    void showReward(const RewardItemVO& reward, int today, bool isTodayTaken);
    void showIcon(const RewardItemVO& reward);
    void showButtons();
    void rewardTaken();
    void close();

    CheckBox* _share = nullptr;
};
