// What the three little pigs can do.
#pragma once

#include "game/skills/AbstractHeroSkillCommand.h"

class Text;

// Clears a chain that the player draws through neighbouring gems of one colour.
class PigsDestroySkillCommand : public AbstractHeroSkillCommand {
public:
    using AbstractHeroSkillCommand::AbstractHeroSkillCommand;

private:
    std::unique_ptr<BaseBoosterBehaviorPattern> createPattern() override;
    void destroyExt() override;
    std::vector<CellModel*> reachedFrom(CellModel&) override;
    void moveCursor(CellModel* cell, Point global) override;
    void touched(CellModel* cell) override;
    void released(CellModel* cell) override;
    void showChain();
    void dimOthers(bool dim);

    std::vector<CellModel*> _chain;
    std::vector<std::shared_ptr<DisplayObject>> _links; // between its gems, and the light behind each
    bool _isDrawing = false;                            // the finger is down
};

// A tea break: for some seconds moves and time cost nothing. It goes on while the player plays.
class PigsUsefulSkillCommand : public ISkillCommand {
public:
    PigsUsefulSkillCommand(const PlayStage& stage, int seconds) : _stage(stage), _seconds(seconds) {}
    ~PigsUsefulSkillCommand() override;

    bool targetable() const override { return false; }
    bool needToRun() const override { return true; }
    void run() override;

private:
    static constexpr int ADD_TO_BOMBS_TIMER = 3;

    void showBreak();
    void showCounter(int secondsLeft);
    void end();

    const PlayStage& _stage;
    int _seconds;
    std::unique_ptr<BaseBoosterBehaviorPattern> _freeze;
    std::shared_ptr<Container> _cosy; // over the number of moves
    std::shared_ptr<Text> _countdown;
    Clock* _clock = nullptr;
    Alive _break;
};
