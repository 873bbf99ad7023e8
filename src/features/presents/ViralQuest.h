// A few things to do with friends, for coins. The game server counts them and gives the reward. Only the
// developer's console opens the dialog.
#pragma once

#include "framework/dialogs/Dialog.h"
#include "framework/widgets/ItemList.h"
#include "server/ServerConnection.h"

namespace ViralType {

// Keeps the state of a small quest made of counted goals and shows it in a dialog. ViralModel
// holds the goals read from the server's answers, with separate flags for complete and paid, and
// has VIEW_CHANGE as its event. ViralDialog lists the goals in rows, one ViralConditionItem for a
// ViralConditionVO. The strings here are the goal types the model is asked about, so their
// spelling, "resourses" too, is part of the data.
inline constexpr const char *DRESS = "dress", *RESOURSES = "resourses", *QUEST = "quest", *INVITE = "invite",
                            *LEVEL = "level";

}

struct ViralConditionVO {
    std::string typeViral = "none";
    int haveCount = 0, needCount = 0;
    int rewardCount = 0; // coins

    // Going past the goal still counts: 5 of 3 is complete. So is a fresh record, since it stands
    // at 0 of 0.
    bool isComplete() const { return haveCount >= needCount; }
    bool operator==(const ViralConditionVO&) const = default;
};

class CheckMark;
class ZButton;

class ViralModel : public EventDispatcher {
public:
    static constexpr const char* LOG = "ViralModel";
    static constexpr Event<> VIEW_CHANGE{"view_change"};

    // The player and the server's connection must be registered before.
    explicit ViralModel(SystemManager& systemManager) : _systemManager(systemManager) {}

    void requestData();
    void acceptReward();
    const std::vector<ViralConditionVO>& getConditions() const { return _conditions; }
    bool isCompleteViralQuest() const { return _isComplete; }
    bool isPayedViralQuest() const { return _isPayed; }

    bool isInviteComplete() const { return isComplete(ViralType::INVITE); }
    bool isDressedComplete() const { return isComplete(ViralType::DRESS); }
    bool isQuestComplete() const { return isComplete(ViralType::QUEST); }
    bool isResoursesComplete() const { return isComplete(ViralType::RESOURSES); }

private:
    void read(const ServerAnswer& answer);
    bool isComplete(std::string_view type) const; // the first goal of this type

    SystemManager& _systemManager;
    std::vector<ViralConditionVO> _conditions;
    bool _isComplete = false, _isPayed = false;
    Alive _alive;
};

class ViralConditionItem : public BaseItem<ViralConditionVO> {
public:
    ViralConditionItem();

private:
    void assignView() override;
    void refreshData() override;

    CheckMark* _mark = nullptr;
};

// Carries no data: the type alone tells which dialog is meant, through the parameter of DialogFor.
struct ViralQuest {};

class ViralDialog : public DialogFor<ViralQuest> {
public:
    ViralDialog() { setViewClassName("PopupPlay.PopupViralQuest"); }

private:
    void assignView() override;
    // The rows belong to the view that is going away, so they go with it.
    void unassignView() override { _rows.clear(); }
    void updateTexts() override;
    void showQuest();

    ItemList<ViralConditionItem, ViralConditionVO> _rows;
    ZButton* _take = nullptr;
};
