// The three boosters.
#pragma once

#include "game/boosters/AbstractBoosterCommand.h"

// Shoots whatever one cell holds. A butterfly grows by it, a button opens its doors.
class MagicBowBoosterCommand : public AbstractBoosterCommand {
public:
    explicit MagicBowBoosterCommand(const PlayStage& stage);

private:
    std::unique_ptr<BaseBoosterBehaviorPattern> createPattern() override;
    void use() override;
    void shoot();
};

// Draws in every gem of one colour.
class MirrorBoosterCommand : public AbstractBoosterCommand {
public:
    explicit MirrorBoosterCommand(const PlayStage& stage);

private:
    std::unique_ptr<BaseBoosterBehaviorPattern> createPattern() override;
    void hoverOnAnimation() override;
    void use() override;
    void collect();
};

// Sends sparks that turn three gems into bombs. Nobody aims it.
class MagicLampBoosterCommand : public AbstractBoosterCommand {
public:
    explicit MagicLampBoosterCommand(const PlayStage& stage);

    void readyToUse() override;
    bool hasTarget() const override;

private:
    static constexpr int COUNT_GEMS_FOR_TRANSFORM = 3;

    std::unique_ptr<BaseBoosterBehaviorPattern> createPattern() override;
    void beginAnimation() override;
    void use() override;
    void fire(CellModel& cell);
    void arrived(CellModel& cell);

    int _transformed = 0;
};
