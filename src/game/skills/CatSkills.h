// What the cat with the feathered hat can do.
#pragma once

#include "game/skills/AbstractHeroSkillCommand.h"

// Clears the row and the column of one gem.
class CatDestroySkillCommand : public AbstractHeroSkillCommand {
public:
    using AbstractHeroSkillCommand::AbstractHeroSkillCommand;

private:
    std::unique_ptr<BaseBoosterBehaviorPattern> createPattern() override;
    std::vector<CellModel*> reachedFrom(CellModel&) override { return behaviorPattern().getTargetCells(); }
    void touched(CellModel* cell) override;
};

// Lets two gems anywhere change places.
class CatUsefulSkillCommand : public AbstractHeroSkillCommand {
public:
    using AbstractHeroSkillCommand::AbstractHeroSkillCommand;

private:
    std::unique_ptr<BaseBoosterBehaviorPattern> createPattern() override;
    void destroyExt() override;
    void touched(CellModel* cell) override;
    void mark(const CellModel& cell);
    void swap();

    std::vector<std::shared_ptr<SkillEffect>> _paws;
};
