// The lesson of a level. Each of its steps dims all gems but those it is about, points at what to touch, says
// a few words where it must, and waits until the player has done it.
#pragma once

#include "game/tutorial/BubbleText.h"
#include "game/tutorial/CustomTutorial.h"
#include "game/tutorial/HelpArrow.h"
#include "game/tutorial/LessonStep.h"
#include "heroes/HeroTypes.h"
#include "services/BackKey.h"

class CoinsPanel;
class Dialog;
class GameFieldModel;
class GameScreen;
class Tutorial;

class GameFieldTutorial : public CustomTutorial {
public:
    static constexpr const char* LOG = "GameFieldTutorial";
    static constexpr const char* TUTORIAL_NAME = "gameFieldTutorial";

    // Of the level that the screen shows; it must end before the level does.
    GameFieldTutorial(Tutorial& lessons, GameScreen& screen);
    ~GameFieldTutorial() override;

    void drawTutorial() override;
    void boardWaits() override;
    void onResize() override;
    void leaveView() override;

    int currentStep() const override;
    const char* tutorialName() const override { return TUTORIAL_NAME; }
    Location tutorialLocation() const override { return LOCATION_LEVEL; }

    // Whether the step on the screen teaches this skill.
    bool isTutorialBySkillType(HeroTypes::SkillKind skill) const;

private:
    struct Part; // of the screen, that a step may be about

    bool showStep(const LessonStep& step);
    void showGems(const LessonStep& step);
    void releaseGems();
    void showParts(const LessonStep& step);
    bool prepare(const Part& part);
    void waitFor(const Part& part);
    void waitForGems(const LessonStep& step);
    void showArrow(const LessonStep& step);
    void pointAt(const DisplayObject& thing);
    void showBubble(const LessonStep& step);
    void showMask();

    void wait(Listener listener) { _answers.push_back(std::move(listener)); }
    void later(double seconds);
    void clear();

    const LessonStep& stepBefore() const { return _steps[std::max(0, currentStep() - 1)]; }
    const Pack& pack() const;
    std::shared_ptr<DisplayObject> partOfScreen(std::string_view path) const;
    std::shared_ptr<DisplayObject> visiblePart(std::string_view path) const; // none where it can't be seen
    Point stagePlace(CellPosition cellAtStart) const;
    float cellSize() const;
    void setVisible(std::string_view path, bool isVisible);

    Tutorial& _lessons;
    GameScreen& _screen;
    GameFieldModel& _board;
    std::vector<LessonStep> _steps;
    int _unlockStep = 0, _toldSteps = 0;
    bool _isUnlocking = false; // the next step gives boosters and skills back
    bool _isShown = false;     // a step waits for its answer
    bool _isDue = false;       // the next step waits for the board
    CallId _pause = 0;

    // Of the present step
    TutorialMask::Objects _things;
    std::shared_ptr<DisplayObject> _pointed;
    bool _hasGems = false;
    std::vector<Listener> _answers;
    std::unique_ptr<BubbleText> _bubble;
    std::unique_ptr<HelpArrow> _arrow;

    Dialog* _dialog = nullptr; // that sells the skill's charge, while it is open
    Hold _backHold;
    std::shared_ptr<CoinsPanel> _coins; // while it is shown
};
