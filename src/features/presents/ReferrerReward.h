// Whoever came to the game through a friend has a present, which the game server gives and announces.
#pragma once

#include "framework/dialogs/Dialog.h"
#include "player/DialogRequests.h"

class ReferrerRewardModel {
public:
    static constexpr const char* LOG = "ReferrerRewardModel";

    // The server's connection must be registered before.
    explicit ReferrerRewardModel(SystemManager& systemManager);
    bool isThereAny() const { return _isThereAny; }

private:
    bool _isThereAny = false;
    Listener _listener;
};

class ReferrerRewardDialog : public DialogFor<ReferrerReward> {
public:
    ReferrerRewardDialog() { setViewClassName("PopupLocation_3.PopupPrize"); }

private:
    std::vector<std::string> additionalPackNames() override {
        return {"CommonElements", "CommonElementsBox"};
    }
    void assignView() override;
    void updateTexts() override;
    void onShowComplete() override;
};
