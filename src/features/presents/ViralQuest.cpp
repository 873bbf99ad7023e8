#include "features/presents/ViralQuest.h"

#include "core/Log.h"
#include "framework/widgets/ZButton.h"
#include "platform/text/Text.h"
#include "player/PlayerController.h"

#include <nlohmann/json.hpp>

void ViralModel::requestData() {
    _systemManager.getController<ServerConnection>()->apiRequest(
        "quest/getviral", {{"condition", "invite"}}, _alive.guard([this](const ServerAnswer& answer) {
            if (answer.ok())
                read(answer.data);
        }));
}

void ViralModel::read(const Json& answer) {
    const JsonReader reader(answer, "quest/getviral"), quest = reader.object("viral_quest");
    std::vector<ViralConditionVO> conditions;
    for (const auto& [id, entry] : quest.object("conditions").members())
        for (const auto& [type, need] : entry.object("need").members()) {
            const int reward = entry.has("reward") ? entry.object("reward").integer("count") : 0;
            conditions.push_back({type, entry.object("have").integer(type), need.integer(), reward});
        }
    const bool isComplete = quest.flag("complete"), isPayed = quest.flag("payed");
    if (!reader.ok())
        return Log::error(LOG, reader.problem());
    _conditions = std::move(conditions);
    _isComplete = isComplete;
    _isPayed = isPayed;
    dispatch(VIEW_CHANGE);
}

void ViralModel::acceptReward() {
    _isPayed = true; // it is asked for once
    _systemManager.getController<ServerConnection>()->apiRequest(
        "quest/setreward", Json::object(), _alive.guard([this](const ServerAnswer& answer) {
            const JsonReader reader(answer.data, "quest/setreward");
            const int coins = reader.object("viral_quest").integer("reward");
            if (!answer.ok() || !reader.ok())
                return Log::error(LOG, "no reward:", answer.error, reader.problem());
            auto& players = *_systemManager.getController<PlayerController>();
            players.mePlayerModel().setCoins(players.mePlayerModel().coins() + coins);
            players.dispatchMeUpdated();
        }));
}

ViralConditionItem::ViralConditionItem() {
    setViewClassName("CommonElements.ViralCondition");
    viewOptions.isScale = false;
}

void ViralConditionItem::refreshData() {
    if (!viewObject() || !dataProvider())
        return;
    const ViralConditionVO& condition = *dataProvider();
    part("CheckBox.IconCheck").setVisible(condition.haveCount >= condition.needCount);
    translate("txt1", condition.typeViral == "invite" ? "invite_friends_quest" : "reach_level_quest",
              {condition.haveCount, condition.needCount});
    text("tfCoinsCount").setText(std::to_string(condition.rewardCount));
}

void ViralDialog::assignView() {
    ViralModel& quest = *getModel<ViralModel>();
    static_cast<ItemPlaces&>(_rows) = {.isHorizontal = false, .itemDeltaY = 160};
    _rows.onCreate = [this](ViralConditionItem& row) {
        row.initialize(assetManager(),
                       std::static_pointer_cast<Container>(container("ContainerItems").shared_from_this()));
    };
    _take = &attach<ZButton>("BtnTake").click([this, &quest] {
        quest.acceptReward();
        hide();
    });
    keep(quest.on(ViralModel::VIEW_CHANGE, [this] { showQuest(); }));
    _take->setEnabled(false);
    quest.requestData();
}

void ViralDialog::updateTexts() {
    translate("tfTitle", "viral_quest_text");
    translate("tfPrize", "label_reward_text");
    translate("tfPrizeCount", "viral_reward_text");
    translate("BtnTake.tfCount", "take_btn_1");
}

// The others are told by the server, and this dialog has no words for them.
void ViralDialog::showQuest() {
    std::vector<ViralConditionVO> shown = getModel<ViralModel>()->getConditions();
    std::erase_if(shown, [](const ViralConditionVO& condition) {
        return condition.typeViral != "invite" && condition.typeViral != "level";
    });
    _rows.setDataProvider(std::move(shown));
    _take->setEnabled(getModel<ViralModel>()->isRewardDue());
}
