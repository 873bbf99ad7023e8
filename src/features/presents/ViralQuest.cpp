/*
 * Runs a quest of several goals, such as inviting friends or reaching a level, with one reward for
 * all. The dialog asks ViralModel for the data, the model reads the answer and dispatches
 * VIEW_CHANGE, and showQuest() then fills the rows and decides about the button. Pressing it calls
 * acceptReward() and closes the dialog.
 */
#include "features/presents/ViralQuest.h"

#include "core/Log.h"
#include "hud/friends/ShareBox.h"
#include "hud/widgets/GameButtons.h"
#include "platform/text/Text.h"
#include "player/PlayerController.h"

#include <nlohmann/json.hpp>

void ViralModel::requestData() {
    _systemManager.getController<ServerConnection>()->apiRequest(
        "quest/getviral", {{"condition", "invite"}},
        _alive.guard([this](const ServerAnswer& answer) { read(answer); }));
}

// The values are gathered in locals and stored only if both the answer and its form are in order.
// Otherwise the former quest stays and no event is sent.
void ViralModel::read(const ServerAnswer& answer) {
    const JsonReader reader(answer.data, "quest/getviral"), quest = reader.object("viral_quest");
    reader.acceptLooseNumbers();
    // The server numbers the goals, and "10" comes after "2".
    auto goals = quest.object("conditions").members();
    // The members come sorted as text, "1", "10", "2". A stable sort by length makes that "1",
    // "2", "10", as keys of equal length keep their order.
    std::ranges::stable_sort(goals, {}, [](const auto& goal) { return goal.first.size(); });
    std::vector<ViralConditionVO> conditions;
    for (const auto& [id, goal] : goals) {
        const auto needs = goal.object("need").members();
        if (needs.empty())
            continue;
        // A goal counts by its first need alone. If it needs 5 and "have" does not name that type,
        // the progress is 0 of 5.
        const auto& [type, need] = needs.front();
        conditions.push_back({type, goal.object("have").integer(type, 0), need.integer(),
                              goal.object("reward").integer("count", 0)});
    }
    const bool isComplete = quest.flag("complete"), isPayed = quest.flag("payed");
    if (!answer.ok() || !reader.ok())
        return Log::error(LOG, this, "Request failed data:", answer.error, answer.data, reader.problem());
    _conditions = std::move(conditions);
    _isComplete = isComplete;
    _isPayed = isPayed;
    dispatch(VIEW_CHANGE);
}

// The first goal of this type decides, and a type the quest does not have is not complete.
bool ViralModel::isComplete(std::string_view type) const {
    const auto goal = std::ranges::find(_conditions, type, &ViralConditionVO::typeViral);
    return goal != _conditions.end() && goal->isComplete();
}

void ViralModel::acceptReward() {
    // Set before the answer, so that an update in between does not enable the button again. The
    // next data read from the server replaces it.
    _isPayed = true; // it is asked for once
    _systemManager.getController<ServerConnection>()->apiRequest(
        "quest/setreward", Json::object(), _alive.guard([this](const ServerAnswer& answer) {
            if (answer.ok()) // the coins have come with the answer
                _systemManager.getController<PlayerController>()->dispatchMeUpdated();
        }));
}

ViralConditionItem::ViralConditionItem() {
    setViewClassName("CommonElements.ViralCondition");
    viewOptions.isScale = false;
}

void ViralConditionItem::assignView() {
    _mark = &attach<CheckMark>("CheckBox");
    refreshData();
}

// Data and view may come in either order, so this does nothing until both are there; assignView()
// calls it again for data that came first.
void ViralConditionItem::refreshData() {
    if (!viewObject() || !dataProvider())
        return;
    const ViralConditionVO& condition = *dataProvider();
    const std::string progress =
        " (" + std::to_string(condition.haveCount) + "/" + std::to_string(condition.needCount) + ")";
    if (condition.typeViral == ViralType::INVITE)
        text("txt1").setText(languageManager()->get("invite_friends_quest") + progress);
    else if (condition.typeViral == ViralType::LEVEL)
        text("txt1").setText(languageManager()->get("reach_level_quest") + progress);
    else
        text("txt1").setText("Work in progress");
    _mark->setChecked(condition.isComplete());
    text("tfCoinsCount").setText(std::to_string(condition.rewardCount));
}

void ViralDialog::assignView() {
    ViralModel& quest = *getModel<ViralModel>();
    constexpr int ROWS = 6;
    const auto height = static_cast<int>(container("ContainerItems").ownBounds().height);
    // Only the ItemPlaces part of _rows is assigned; the rest of the list is left alone. A
    // container 360 high gives each of the six rows 60.
    static_cast<ItemPlaces&>(_rows) = {
        .isHorizontal = false, .itemDeltaY = height / ROWS, .rowItemCount = ROWS};
    // Must be set before showQuest() hands over the data, so that the rows find their container.
    _rows.onItemInitialize = [this](ViralConditionItem& row) {
        row.initialize(assetManager(),
                       std::static_pointer_cast<Container>(container("ContainerItems").shared_from_this()));
    };
    _take = &attach<ZButton>("BtnTake").click([this, &quest] {
        quest.acceptReward();
        hide();
    });
    // Listening starts before the request at the end, so its answer cannot be missed. Until then
    // the button is off and the prize has no text.
    keep(quest.on(ViralModel::VIEW_CHANGE, [this] { showQuest(); }));
    _take->setEnabled(false);
    attach<ShareBox>("CheckTell");
    text("tfPrizeCount").setText("");
    quest.requestData();
}

void ViralDialog::updateTexts() {
    translate("tfTitle", "viral_quest_text");
    translate("tfPrize", "label_reward");
    translate("CheckTell.tfCheckBox", "share_btn");
    translate("BtnTake.tfCount", "take_btn");
}

// The server may know more kinds of goals than this dialog has words for.
void ViralDialog::showQuest() {
    constexpr int GOALS_TO_COME = 3;
    const ViralModel& quest = *getModel<ViralModel>();
    // A copy, so that leaving out goals and adding empty ones does not change the model.
    std::vector<ViralConditionVO> shown = quest.getConditions();
    std::erase_if(shown, [](const ViralConditionVO& condition) {
        return condition.typeViral != ViralType::INVITE && condition.typeViral != ViralType::LEVEL;
    });
    // Two known goals become five rows, the last three of them places for goals to come.
    shown.resize(shown.size() + GOALS_TO_COME);
    translate("tfPrizeCount", "viral_reward");
    _rows.setDataProvider(std::move(shown));
    _take->setEnabled(quest.isCompleteViralQuest() && !quest.isPayedViralQuest());
}
