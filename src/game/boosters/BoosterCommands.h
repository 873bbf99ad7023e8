// The three boosters.
#pragma once

#include "game/boosters/AbstractBoosterCommand.h"

class TQSwapGamePlayController;

// Makes them known to the turns by their ids.
void addBoosterCommands(TQSwapGamePlayController& play, const PlayStage::Finder& stage);

// Shoots whatever one cell holds. A butterfly grows by it, a button opens its doors.
class MagicBowBoosterCommand : public AbstractBoosterCommand {
public:
    static constexpr const char* LOG = "MagicBowBoosterCommand";

    explicit MagicBowBoosterCommand(PlayStage& stage);

private:
    std::unique_ptr<BaseBoosterBehaviorPattern> createPattern() override;
    void beginAnimation() override;
    void hoverOnAnimation() override;
    void hoverOffAnimation() override;
    void useAnimation() override;
    void aimArrow();
    void destroyGem();

    BoosterBowView* bow() const { return static_cast<BoosterBowView*>(_cursor.get()); }
};

// Draws in every gem of one colour.
class MirrorBoosterCommand : public AbstractBoosterCommand {
public:
    explicit MirrorBoosterCommand(PlayStage& stage);

private:
    std::unique_ptr<BaseBoosterBehaviorPattern> createPattern() override;
    void updateHoverState(CellModel* cell) override;
    void onTargetIsLost() override;
    void beginAnimation() override;
    void hoverOnAnimation() override;
    void hoverOffAnimation() override;
    void useAnimation() override;
    void endAnimation() override;
    void collect();
    void drawIn(const GemView& gem);

    BoosterMirrorView* mirror() const { return static_cast<BoosterMirrorView*>(_cursor.get()); }
};

// Sends sparks that turn three gems into bombs. Nobody aims it.
class MagicLampBoosterCommand : public AbstractBoosterCommand {
public:
    static constexpr const char* LOG = "MagicLampBoosterCommand";
    static constexpr int COUNT_GEMS_FOR_TRANSFORM = 3;

    explicit MagicLampBoosterCommand(PlayStage& stage);

    // Whether the board has enough plain gems for the lamp to be taken.
    static bool hasEnoughGems(const GameFieldModel& board);

    void readyToUse() override;
    bool hasTarget() const override;
    void apply() override;

private:
    std::unique_ptr<BaseBoosterBehaviorPattern> createPattern() override;
    void touchBegan(CellModel*, Point) override;
    void onResize() override;
    void beginAnimation() override;
    void useAnimation() override;
    void endAnimation() override;
    void fire(CellModel& cell);
    void arrived(CellModel& cell);

    BoosterLampView* lamp() const { return static_cast<BoosterLampView*>(_cursor.get()); }

    int _transformed = 0;
};
