// The villain of a boss level.
#pragma once

#include "framework/components/Component.h"
#include "game/figures/FigureAnimators.h"
#include "hud/widgets/CircularProgressBar.h"

// The villain as a still picture, as on the map. A label rises from it when it heals.
class BossView : public Component {
public:
    BossView(Pack pictures, BossLevelModel& boss) : _pictures(std::move(pictures)), _boss(boss) {}

protected:
    void assignView() override;
    void unassignView() override;
    virtual void showBoss() { showPicture(); }
    void showPicture(bool isMirrored = false);

    const Pack& pictures() const { return _pictures; }
    BossLevelModel& boss() const { return _boss; }
    virtual Point top() const; // of its head, in the view

private:
    void healed();

    const Pack _pictures;
    BossLevelModel& _boss;
    std::shared_ptr<DisplayObject> _picture;
};

// The villain as a puppet beside the board, or as a mirrored picture where the packs lack the puppet.
class BossAnimatedView : public BossView {
public:
    BossAnimatedView(Pack pictures, GameFieldModel& board)
        : BossView(std::move(pictures), *board.bossLevelModel()),
          _board(board) {}

private:
    void showBoss() override;
    void unassignView() override;
    Point top() const override;

    GameFieldModel& _board;
    std::unique_ptr<CharacterAnimation> _figure;
    std::unique_ptr<BossAnimator> _animator;
};

// Counts the turns until the villain uses its skill: a ring that fills, with a thorn for each turn.
class BossSkillCounter : public Component {
public:
    BossSkillCounter(Pack pictures, BossLevelModel& boss) : _pictures(std::move(pictures)), _boss(boss) {}

private:
    void assignView() override;
    void unassignView() override;
    void addThorns(int count);
    void showTurns();

    const Pack _pictures;
    BossLevelModel& _boss;
    std::shared_ptr<CircularProgressBar> _ring;
    std::vector<std::shared_ptr<DisplayObject>> _added; // to the view, which outlasts a restart
};
