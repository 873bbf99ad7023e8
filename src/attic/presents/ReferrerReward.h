// Whoever came to the game through a friend has a present, which the game server gives and announces.
#pragma once

#include "framework/dialogs/Dialog.h"
#include "framework/motion/SimpleAnimationComponentExt.h"
#include "resource/ConstantsAsset.h"

class ReferrerRewardModel {
public:
    static constexpr const char* LOG = "ReferrerRewardModel";

    // The server's connection must be registered before.
    explicit ReferrerRewardModel(SystemManager& systemManager);
    const Json* data() const { return _data.get(); } // what the server said last, or none

private:
    std::shared_ptr<const Json> _data;
    Listener _listener;
};

struct ReferrerReward {};

class ReferrerRewardDialog : public DialogFor<ReferrerReward> {
public:
    ReferrerRewardDialog() { setViewClassName("PopupLocation_3.PopupPrize"); }

private:
    static constexpr const char* CHEST = "AnimEventReward3";

    std::vector<std::string> additionalPackNames() override {
        return {ConstantsAsset::COMMON_ELEMENTS, ConstantsAsset::COMMON_ELEMENTS_BOX, CHEST};
    }
    void assignView() override;
    void unassignView() override { _chest.dispose(); }
    void updateTexts() override;
    void onShowComplete() override;

    SimpleAnimationComponentExt _chest{CHEST};
};
