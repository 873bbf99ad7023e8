// The lesson of a level. Each of its steps shows what it is about, and waits until the player has done it.
// The screen doesn't turn meanwhile.
#pragma once

#include "game/tutorial/CustomTutorial.h"
#include "game/tutorial/LessonView.h"
#include "game/tutorial/PurchaseLesson.h"
#include "heroes/HeroTypes.h"
#include "platform/motion/Clock.h"

#include <optional>

class GameFieldModel;
class GameScreen;
class TutorialController;

class GameFieldTutorial : public CustomTutorial {
public:
    static constexpr const char* LOG = "GameFieldTutorial";
    static constexpr const char* TUTORIAL_NAME = "gameFieldTutorial";

    // Of the level that the screen shows; it must end before the level does.
    GameFieldTutorial(TutorialController& lessons, GameScreen& screen);
    ~GameFieldTutorial() override;

    void drawTutorial() override;
    void boardWaits() override;
    void onResize() override;

    int currentStep() const override;
    const char* tutorialName() const override { return TUTORIAL_NAME; }
    const char* logName() const override { return "[GameFieldTutorial]"; }
    Location tutorialLocation() const override { return LOCATION_LEVEL; }
    const TutorialMask* mask() const override { return _view ? _view->mask() : nullptr; }

    // Whether the lesson leads through the dialog that sells a charge, and has not come to its button yet.
    bool holdsBuyButton() const;
    bool canFollow(const LessonStep& step) const;                 // the move that it shows is there
    bool isTutorialBySkillType(HeroTypes::SkillKind skill) const; // the step on the screen teaches it

private:
    struct Highlight; // a part of the screen that a step may be about

    void allow(bool boosters, bool skills);
    bool beginStep(const LessonStep& step);
    void showHighlights(const LessonStep& step);
    bool canBeUsed(const Highlight& highlight) const;
    void layOut();
    void clear();

    // What ends a step
    void waitFor(const Highlight& highlight);
    void waitForGems();
    void wait(Listener listener) { _answers.push_back(std::move(listener)); }
    void endStepAfter(double seconds);

    const LessonStep& stepBefore() const { return _steps[std::max(0, currentStep() - 1)]; }
    std::shared_ptr<DisplayObject> partOfScreen(std::string_view path) const;

    TutorialController& _lessons;
    GameScreen& _screen;
    GameFieldModel& _board;
    const std::vector<LessonStep> _steps;
    int _unlockStep = 0; // from which on boosters and skills can be taken again
    Hold _rotationHold, _boostersHold, _skillsHold;
    PurchaseLesson _purchase;

    // The step on the screen
    enum class Stage {
        WAITS,    // for the player
        ANSWERED, // it still shows
        DUE,      // the next one waits for the board
    };
    Stage _stage = Stage::ANSWERED;
    std::optional<LessonView> _view;
    std::vector<Listener> _answers;
    CallId _pause = 0;
    Alive _alive;
};
