// Holds the lesson that goes on, of which there is never more than one: on a level's board, or around the
// heroes. Whoever has something to teach creates it, and says when it may begin.
#pragma once

#include "game/tutorial/CustomTutorial.h"
#include "heroes/HeroTypes.h"
#include "platform/basics/Json.h"

class GameFieldModel;
class SystemManager;

class TutorialController : public EventDispatcher {
public:
    static constexpr const char* LOG = "Tutorial::";
    static constexpr Event<> SHOW_TUTORIAL{"tutorShowEvent"}; // a step is on the screen
    static constexpr Event<> HIDE_TUTORIAL{"tutorHideEvent"}; // none is
    static constexpr Event<> COMPLETE_TUTORIAL{"tutorCompleteEvent"};
    static constexpr Event<Json> REPLAY_CHANGE{"eventTutorialChange"};

    // The heroes and the board's controller must be registered before.
    explicit TutorialController(SystemManager& systemManager);

    // A level that was won teaches nothing any more, unless the server wants it to.
    bool hasFieldTutorial(const GameFieldModel& board) const;
    bool isTutorialReplayEnabled() const { return _isReplayEnabled; }
    // The hero's skill that a level teaches, so that a hero who has it goes along.
    std::optional<HeroTypes::SkillKind> hasTutorialForSkillByLevel(int level) const;
    bool isAvailableHeroLevelUpTutorial() const;

    bool hasAnyTutorial() const { return _current != nullptr; }
    bool isSkillTutorial() const; // the one that leads through buying a charge, which then costs nothing
    CustomTutorial* getCurrentTutorial() const { return _current.get(); }
    bool isActivated() const { return _isActivated; }
    // Whether the point of the stage belongs to what the step is about.
    bool tutorialHitTest(Point global) const;

    // Replaces a lesson that has not begun, and does nothing while one goes on.
    void createTutorial(std::shared_ptr<CustomTutorial> tutorial);
    // False when it has begun before. Asked for too early, it begins as soon as it is created.
    bool activateTutorial();
    void destroyTutorial(bool trackComplete = false);

    // Called by the lessons.
    void trackTutorialStep() const;
    void completeTutorial();

private:
    void boardWaits();
    bool isFinished(int level) const;
    Json facts() const; // for the statistics

    SystemManager& _systemManager;
    std::shared_ptr<CustomTutorial> _current;
    bool _isActivated = false, _isMarkedForActivation = false, _isReplayEnabled = false;
    Listener _replayListener, _swapListener, _playerListener;
};
