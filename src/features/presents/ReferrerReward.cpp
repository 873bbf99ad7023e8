/*
 * Remembers that the server has announced a present for a player who came through a friend, and
 * shows it as a box that opens. The model turns the announcement into a flag; the dialog reads
 * nothing from it and only plays the scene.
 */
#include "features/presents/ReferrerReward.h"

#include "core/Log.h"
#include "framework/audio/AudioManager.h"
#include "framework/audio/SoundType.h"
#include "framework/widgets/ZButton.h"
#include "platform/motion/Tween.h"
#include "server/ServerConnection.h"

#include <nlohmann/json.hpp>

static constexpr Event<Json> REFERRER_REWARD{"referrer_reward_got"};

ReferrerRewardModel::ReferrerRewardModel(SystemManager& systemManager) {
    auto& server = *systemManager.getController<ServerConnection>();
    server.registerServiceEvent("referrer_reward", REFERRER_REWARD);
    _listener = server.on(REFERRER_REWARD, [this](const Json& reward) {
        // An empty section announces nothing. Any other sets the flag, whatever it contains, and
        // nothing here takes it back.
        if (reward.is_null())
            return;
        Log::log(LOG, "Got referrer_reward");
        _isThereAny = true;
    });
}

void ReferrerRewardDialog::assignView() {
    attach<ZButton>("BtnTake").click([this] { hide(); });
    part("ImagePrizeOpen").setVisible(false);
}

void ReferrerRewardDialog::updateTexts() {
    translate("tfTitle", "friend_present_title");
    translate("txt", "friend_present_text");
    translate("BtnTake.txt", "take_btn_1");
}

void ReferrerRewardDialog::onShowComplete() {
    part("ImagePrize").setVisible(false);
    // The closed picture gives way to the open one, which then moves up by 15 percent of its
    // height: 30 for a height of 200.
    const auto open = part("ImagePrizeOpen").shared_from_this();
    open->setVisible(true);
    tween(clock(), open, 0.15, Ease::OUT).to(Y, open->y() - open->height() * 0.15f).repeat(2, true);
    audioManager()->playSound(AudioName::CHEST_OPEN);
}
