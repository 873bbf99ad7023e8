// Opens a level: its goals, the stars won there, who goes along, and one big button.
#pragma once

#include "features/entry/LevelEntryDialog.h"
#include "player/DialogRequests.h"

class DisplayObject;
class ZButton;

class EnterToPointDialog : public DialogFor<EnterLevel, LevelEntryDialog> {
public:
    EnterToPointDialog() {
        setViewClassNames("PopupsPack_1.PopupLevelStartV", "PopupsPack_1.PopupLevelStartH",
                          "PopupLevelStartAll.PopupLevelStart");
    }

private:
    static constexpr int REQUIREMENTS_MAX_COUNT = 4; // goals that can be seen

    int level() const override { return arguments().level; }
    void assignOwnParts() override;
    void unassignView() override;
    void updateOwnTexts() override;
    void allowStart(bool isAllowed) override;
    void starsShown() override;
    void setTasks();

    ZButton* _btnPlay = nullptr;
    std::vector<std::shared_ptr<DisplayObject>> _tasks, _icons;
};
