// Who and what stands beside the board: the hero with two skills, the boosters, and the villain of a boss
// level. All of it goes with the board's turns.
#pragma once

#include "game/boosters/BoosterPanel.h"
#include "game/boosters/ConfirmBoosterPanel.h"
#include "game/figures/BossViews.h"
#include "game/figures/HeroLayer.h"
#include "game/skills/HeroSkillParticleLauncher.h"

class GameBoard;

class Companions : public Component {
public:
    // Once for the whole run of the game.
    Companions();

    // Those that the level's hero and boss need, besides the game screen's own.
    static std::vector<std::string> packNames(const FieldEditorVO* level);

    // The board is on the screen; before it leaves, everybody lets go of it. Its view is the game screen's.
    void join(GameBoard& board, const Pack& pictures);
    void leave();

    // A lesson keeps them from the player until they are needed.
    void enable(bool boosters, bool skills);
    std::shared_ptr<HeroItemSpell> skillButton(HeroTypes::SkillKind skill) const; // none without a hero

private:
    void assignView() override;
    void unassignView() override;
    void addSkills(const Pack& pictures);
    void followSkills();
    void followBoard(GameFieldModel& board);
    void useSkill(HeroTypes::SkillKind skill);
    void lockBoosterAndSkillPanel(bool enabled);
    void enabledSkillButton(bool enabled);
    std::optional<Point> middleOf(const std::shared_ptr<Component>& button) const;

    BoosterPanel _boosters;
    ConfirmBoosterPanel _boosterBar;
    std::vector<std::shared_ptr<HeroItemSpell>> _skills;
    std::shared_ptr<ActivatedHeroLayer> _hero;
    std::shared_ptr<BossAnimatedView> _boss;
    std::shared_ptr<BossSkillCounter> _bossCounter;
    std::unique_ptr<HeroSkillParticleLauncher> _sparks;
    std::vector<Listener> _boardListeners;
    bool _isTeaBreak = false; // the pigs' skill goes on while the player plays
};
