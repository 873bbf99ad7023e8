// What the player can press beside the board: the boosters with their bar, and the hero's two skills.
#pragma once

#include "game/PlayStage.h"
#include "game/boosters/BoosterPanel.h"
#include "game/boosters/ConfirmBoosterPanel.h"
#include "game/skills/HeroSkillParticleLauncher.h"

class BoardControls : public Component, public PlayStage {
public:
    static constexpr const char* LOG = "GameScreen";
    static constexpr Event<> BOARD_RESTS{"boardRests"};

    // Its view is that of the whole game screen. `leave` must be called before the board's picture goes.
    void join(TQGameFieldView& field, const Pack& pictures, bool hasHero);
    void leave();

    bool isBoardBusy() const { return _state == State::AIMS || _state == State::PLAYS; }
    // A lesson keeps them from the player until they are needed.
    [[nodiscard]] Hold holdBoosters(std::string who) { return _boostersLock.hold(std::move(who)); }
    [[nodiscard]] Hold holdSkills(std::string who) { return _skillsLock.hold(std::move(who)); }
    BoosterPanel& boosterPanel() const { return *_boosters; }

    const Pack& pictures() const override { return _pictures; }
    bool isBoosterTouch(Point place) const override { return _boosterBar->isContainPoint(place); }
    bool isLessonRunning() const override;
    Hold greyOutBoosters() override { return holdBoosters("skill"); }
    std::optional<Point> getBoosterButtonPositionByID(const std::string& id) const override;
    std::optional<Point> usefulButtonPosition() const override;
    std::optional<Rect> movesCounter() const override;

private:
    enum class State {
        RESTS,
        COLLECTS, // an item flies to its goal, perhaps before its cascade begins: the back key waits
        AIMS,     // a booster is in the player's hand: the screen doesn't turn
        PLAYS,    // both wait, and so do the buttons
    };

    void assignView() override;
    void unassignView() override;
    void addSkills();
    void followSkills();
    void activateSkill(HeroTypes::SkillKind skill);
    void showAimedSkill();
    void setState(State state);
    void updateButtons();

    Pack _pictures;
    GameFieldModel* _board = nullptr;
    std::shared_ptr<BoosterPanel> _boosters = makeComponent<BoosterPanel>();
    std::shared_ptr<ConfirmBoosterPanel> _boosterBar = makeComponent<ConfirmBoosterPanel>(*this);
    std::vector<std::shared_ptr<HeroItemSpell>> _skills;
    std::unique_ptr<HeroSkillParticleLauncher> _sparks;
    std::vector<Listener> _boardListeners;
    State _state = State::RESTS;
    Hold _rotationHold, _backHold; // they follow from the state
    Lock _boostersLock{[this](bool) { updateButtons(); }}, _skillsLock{[this](bool) { updateButtons(); }};
};
