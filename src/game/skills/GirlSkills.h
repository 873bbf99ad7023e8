// What the girl in the red hood can do.
#pragma once

#include "game/skills/AbstractHeroSkillCommand.h"

// Bursts three gems of the player's choice.
class GirlDestroySkillCommand : public AbstractHeroSkillCommand {
public:
    using AbstractHeroSkillCommand::AbstractHeroSkillCommand;

private:
    static constexpr int MAX_TO_REMOVE = 3;

    std::unique_ptr<BaseBoosterBehaviorPattern> createPattern() override;
    void destroyExt() override;
    void touched(CellModel* cell) override;
    void burst();

    std::vector<CellModel*> _picked;
    std::vector<std::shared_ptr<SkillEffect>> _marks;
};

// Mends a hole in the board: gems fall into the new cell.
class GirlUsefulSkillCommand : public AbstractHeroSkillCommand {
public:
    using AbstractHeroSkillCommand::AbstractHeroSkillCommand;

private:
    std::unique_ptr<BaseBoosterBehaviorPattern> createPattern() override;
    void executeExt() override;
    void destroyExt() override;
    void touched(CellModel* cell) override;
    void fly(CellModel& cell, std::function<void()> landed);

    std::shared_ptr<Container> _holes; // shown while the player chooses
};
