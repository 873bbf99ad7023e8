// The lesson of a level. Each of its steps dims all gems but those it is about, points at what to touch, says
// a few words where it must, and waits until the player has done it. The screen doesn't turn meanwhile.
#pragma once

#include "core/Lock.h"
#include "game/tutorial/BubbleText.h"
#include "game/tutorial/CustomTutorial.h"
#include "game/tutorial/HelpArrow.h"
#include "game/tutorial/LessonStep.h"
#include "heroes/HeroTypes.h"
#include "platform/motion/Clock.h"

class GameFieldModel;
class GameScreen;
class GemView;
class TutorialController;

class GameFieldTutorial : public CustomTutorial {
public:
    static constexpr const char* LOG = "GameFieldTutorial";
    static constexpr const char* TUTORIAL_NAME = "gameFieldTutorial";

    // Of the level that the screen shows; it must end before the level does. Where there are callbacks, one
    // is called as the second step is drawn and one when the steps have run out.
    GameFieldTutorial(TutorialController& lessons, GameScreen& screen,
                      std::function<void()> onSecondStep = nullptr,
                      std::function<void()> onComplete = nullptr);
    ~GameFieldTutorial() override;

    void drawTutorial() override;
    void boardWaits() override;
    void onResize() override;

    int currentStep() const override;
    const char* tutorialName() const override { return TUTORIAL_NAME; }
    const char* logName() const override { return "[GameFieldTutorial]"; }
    Location tutorialLocation() const override { return LOCATION_LEVEL; }

    // Whether the step on the screen teaches this skill.
    bool isTutorialBySkillType(HeroTypes::SkillKind skill) const;
    // Whether the lesson leads through the dialog that sells a charge, and has not come to its button yet.
    bool holdsBuyButton() const;

private:
    struct Highlight; // a part of the screen that a step may be about

    void allow(bool boosters, bool skills);
    bool beginStep(const LessonStep& step);
    void showGems(const LessonStep& step);
    void dimThorns(const std::shared_ptr<DisplayObject>& thorns, float alpha);
    void releaseGems();
    void waitForGems();
    void showHighlights(const LessonStep& step);
    bool canBeUsed(const Highlight& highlight) const;
    void waitFor(const Highlight& highlight);
    void waitForChargeDialog();
    void showPresent();
    void waitForPurchase();

    void layOut();
    void showMask();
    void showArrow();
    void showBubble();
    void makeArrow();

    void wait(Listener listener) { _answers.push_back(std::move(listener)); }
    void endStepAfter(double seconds);
    void clear();

    const LessonStep& stepBefore() const { return _steps[std::max(0, currentStep() - 1)]; }
    const Pack& pack() const;
    std::shared_ptr<DisplayObject> partOfScreen(std::string_view path) const;
    Point stagePlace(CellPosition cellAtStart) const;

    TutorialController& _lessons;
    GameScreen& _screen;
    GameFieldModel& _board;
    const std::vector<LessonStep> _steps;
    std::function<void()> _onSecondStep, _onComplete;
    int _unlockStep = 0;
    bool _isUnlocking = false; // the next step gives boosters and skills back
    bool _isDue = false;       // the next step waits for the board
    CallId _pause = 0;
    Hold _rotationHold, _boostersHold, _skillsHold;

    // Of the step on the screen
    const LessonStep* _step = nullptr;
    TutorialMask::Objects _highlighted;
    std::shared_ptr<DisplayObject> _pointed;
    std::string_view _anchor; // the step's name where the bubble stands beside what is pointed at
    bool _hasGems = false;    // among what is highlighted
    std::vector<std::weak_ptr<GemView>> _heldGems; // all that the step has dimmed, locked or marked
    std::vector<std::weak_ptr<DisplayObject>> _dimmedThorns;
    std::vector<Listener> _answers;
    std::unique_ptr<BubbleText> _bubble;
    std::unique_ptr<HelpArrow> _arrow;

    std::weak_ptr<DisplayObject> _chargeDialog; // its view, while the lesson leads through it
    Hold _backHold;
};
