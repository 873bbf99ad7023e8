// The boss gives gems that the player needs other colours.
#pragma once

#include "match3/mechanics/boss/BossSKillCommand.h"

class ColorizeCellsCommand : public BossSKillCommand {
public:
    explicit ColorizeCellsCommand(BossSkillInfoVO& skill) : BossSKillCommand(skill) {}

protected:
    void executeExt() override;

private:
    // Also says which types are needed.
    std::vector<GemPtr> findNeededGems(std::vector<int>& needed);
    std::vector<int> findColors(std::vector<int> excluded);
    void colorizeGem(BaseGemModel& gem, std::vector<int> colors);
};
