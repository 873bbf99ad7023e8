// What the cat with the feathered hat can do.
#pragma once

#include "game/boosters/TargetGlow.h"
#include "game/skills/AbstractHeroSkillCommand.h"
#include "game/skills/SkillAnimations.h"

// Clears the row and the column of one gem.
class CatDestroySkillCommand : public AbstractHeroSkillCommand {
public:
    using AbstractHeroSkillCommand::AbstractHeroSkillCommand;

private:
    std::unique_ptr<BaseBoosterBehaviorPattern> createPattern() override;
    void destroyExt() override;
    void updateHoverState(CellModel* cell) override;
    void applyToCell(CellModel* cell) override;

    TargetGlow _cross;
    const CellModel* _hoverCell = nullptr;
};

// Lets two gems anywhere change places.
class CatUsefulSkillCommand : public AbstractHeroSkillCommand {
public:
    using AbstractHeroSkillCommand::AbstractHeroSkillCommand;

private:
    std::unique_ptr<BaseBoosterBehaviorPattern> createPattern() override;
    void destroyExt() override;
    void applyToCell(CellModel* cell) override;
    void released(CellModel*, Point) override {}
    void pick(const CellModel& cell);
    void swap();

    std::optional<CatUsefulSkillAnimation> _animation; // none where nobody looks on
    bool _hasFirstGem = false;
};
