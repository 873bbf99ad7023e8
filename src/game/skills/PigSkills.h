// What the three little pigs can do.
#pragma once

#include "game/skills/AbstractHeroSkillCommand.h"
#include "game/skills/PigSkillAnimations.h"

// Clears a chain of neighbouring gems of one colour. A tap chooses its first gem, and a second stroke draws
// it.
class PigsDestroySkillCommand : public AbstractHeroSkillCommand {
public:
    using AbstractHeroSkillCommand::AbstractHeroSkillCommand;

    bool keepsFinger() const override { return _isDrawing; }

private:
    enum class Stroke { NONE, FIRST, SECOND };

    std::unique_ptr<BaseBoosterBehaviorPattern> createPattern() override;
    void executeExt() override;
    void destroyExt() override;
    void moveCursor(CellModel* cell, Point global) override;
    void updateHoverState(CellModel*) override {}
    void applyToCell(CellModel* cell) override;
    void released(CellModel* cell, Point global) override;
    void givenUp() override;

    CellModel* cellOfTouch(CellModel* cell, Point global) const;
    void moveChain(CellModel& cell);
    void join(CellModel& cell);
    void dropLast();
    void explode();
    void dimOthers(bool isDim);

    std::vector<CellModel*> _chain;
    Stroke _stroke = Stroke::NONE;
    bool _isDrawing = false; // with a finger that came down on the board
    bool _hasDimmed = false;
    std::optional<PigDestroySkillAnimation> _view; // none where nobody looks on
};

// Freezes the counter: for some seconds moves and time cost nothing. It goes on while the player plays.
class PigsUsefulSkillCommand : public ISkillCommand {
public:
    PigsUsefulSkillCommand(const PlayStage& stage, int seconds) : _stage(stage), _seconds(seconds) {}

    bool targetable() const override { return false; }
    bool needToRun() const override { return true; }
    void run() override;

private:
    static constexpr int ADD_TO_BOMBS_TIMER = 3;

    void end();

    const PlayStage& _stage;
    int _seconds;
    std::unique_ptr<BaseBoosterBehaviorPattern> _freeze;
    std::optional<PigUsefulSkillAnimation> _view; // none where nobody looks on
};
