/*
 * Stores the reward that the server announces, and shows a dialog with an opening chest. The model
 * turns the service message into an event of its own and keeps the last reward from it. The dialog
 * does not read that reward; its button merely closes it.
 */
#include "attic/presents/ReferrerReward.h"

#include "core/Log.h"
#include "core/Secrets.h"
#include "framework/widgets/ZButton.h"
#include "server/ServerConnection.h"

#include <nlohmann/json.hpp>

static constexpr Event<Json> REFERRER_REWARD{"referrer_reward_got"};

ReferrerRewardModel::ReferrerRewardModel(SystemManager& systemManager) {
    auto& server = *systemManager.getController<ServerConnection>();
    server.registerServiceEvent("referrer_reward", REFERRER_REWARD);
    _listener = server.on(REFERRER_REWARD, [this](const Json& reward) {
        // A null reward is skipped, so one that came earlier is kept.
        if (reward.is_null())
            return;
        // Masked because the reward goes into the log as text.
        Log::log(LOG, this, "Got referrer_reward", toText(secrets::masked(reward), 4));
        _data = std::make_shared<const Json>(reward);
    });
}

void ReferrerRewardDialog::assignView() {
    ZButton& take = attach<ZButton>("BtnTake");
    take.click([this, &take] {
        // Switched off at the first click so that a second one can't call hide() again.
        take.setEnabled(false);
        hide();
    });
}

void ReferrerRewardDialog::updateTexts() {
    translate("tfTitle", "friend_present_title");
    translate("txt", "friend_present_text");
    translate("BtnTake.txt", "take_btn");
}

// The still chest gives way to one that bursts open on the same stage.
void ReferrerRewardDialog::onShowComplete() {
    DisplayObject& still = part("ImagePrize");
    still.setVisible(false);
    _chest.initialize(assetManager(), displayContainer());
    _chest.displayObject()->setPosition(still.bounds(viewObject().get()).center());
    // The still picture is hidden but not removed, so its index still gives the depth for the new
    // one.
    displayContainer()->insert(_chest.displayObject(), displayContainer()->indexOf(&still));
    _chest.play(CHEST, "action");
}
