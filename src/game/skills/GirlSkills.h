// What the girl in the red hood can do.
#pragma once

#include "game/skills/AbstractHeroSkillCommand.h"
#include "game/skills/SkillAnimations.h"

// Bursts three gems of the player's choice.
class GirlDestroySkillCommand : public AbstractHeroSkillCommand {
public:
    using AbstractHeroSkillCommand::AbstractHeroSkillCommand;

private:
    static constexpr int MAX_TO_REMOVE = 3;

    std::unique_ptr<BaseBoosterBehaviorPattern> createPattern() override;
    void destroyExt() override;
    void applyToCell(CellModel* cell) override;
    void burst();

    std::optional<GirlDestroySkillAnimation> _animation; // none where nobody looks on
};

// Mends a hole in the board, and gems fall into the new cell.
class GirlUsefulSkillCommand : public AbstractHeroSkillCommand {
public:
    using AbstractHeroSkillCommand::AbstractHeroSkillCommand;

private:
    std::unique_ptr<BaseBoosterBehaviorPattern> createPattern() override;
    void executeExt() override;
    void destroyExt() override;
    void updateHoverState(CellModel* cell) override;
    void applyToCell(CellModel* cell) override;
    void released(CellModel*, Point) override { updateHoverState(nullptr); }
    void mend(CellModel& cell);

    std::optional<GirlUsefulSkillAnimation> _animation; // none where nobody looks on
    Hold _greyBoosters;                                 // during the flight
};
