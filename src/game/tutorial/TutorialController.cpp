/*
 * Keeps at most one lesson and takes it from creation through activation to its end, with
 * statistics on the way. A lesson for a level is activated when the board waits for a swap, others
 * by a call to activateTutorial(), which may even come before the lesson is created. _isActivated
 * is true only while _current is set, and the methods that report to the statistics read _current,
 * so they have to run before it is released. Other methods tell from level records, heroes and
 * progress what there is to learn.
 */
#include "game/tutorial/TutorialController.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "core/utils/ObjectUtil.h"
#include "game/GameController.h"
#include "game/LevelStatistics.h"
#include "game/LevelsModel.h"
#include "game/tutorial/LessonStep.h"
#include "heroes/HeroesController.h"
#include "match3/turn/TQSwapGamePlayController.h"
#include "player/PlayerController.h"
#include "server/ServerConnection.h"
#include "statistics/Statistics.h"

#include <nlohmann/json.hpp>

TutorialController::TutorialController(SystemManager& systemManager) : _systemManager(systemManager) {
    _swapListener = systemManager.getController<TQSwapGamePlayController>()->on(
        TQSwapGamePlayController::WAITS_FOR_SWAP, [this] { boardWaits(); });
    // The next player's heroes have learnt other things. A level's lesson goes on with its level.
    _playerListener =
        systemManager.getController<PlayerController>()->on(PlayerController::PLAYER_CHANGED, [this] {
            if (_current && _current->tutorialLocation() == CustomTutorial::LOCATION_MAP)
                destroyTutorial();
        });
    auto& server = *systemManager.getController<ServerConnection>();
    server.registerServiceEvent("tutor", REPLAY_CHANGE);
    // A null value leaves the setting as it was; otherwise only 1 turns replay on, and any other
    // number turns it off.
    _replayListener = server.on(REPLAY_CHANGE, [this](const Json& value) {
        if (!value.is_null())
            _isReplayEnabled = ObjectUtil::toInteger(value) == 1;
    });
}

// What there is to learn

bool TutorialController::isFinished(int level) const {
    // With replay enabled no level counts as finished, so its lesson is offered again after
    // completion.
    return !_isReplayEnabled && _systemManager.getModel<LevelsModel>()->isLevelCompleted(level);
}

bool TutorialController::hasFieldTutorial(const GameFieldModel& board) const {
    const auto& steps = board.level().tutorial;
    return steps && steps->is_array() && !steps->empty() && !isFinished(board.id());
}

std::optional<HeroTypes::SkillKind> TutorialController::hasTutorialForSkillByLevel(int level) const {
    const auto record = _systemManager.getModel<LevelsModel>()->getLevelById(level);
    if (!record || !record->tutorial || isFinished(level))
        return std::nullopt;
    // The first step that highlights a skill decides: if step 2 names the second skill and step 5
    // the first, the answer is USEFUL_SKILL. Here the key's value must be true, whereas
    // LessonStep::has() asks only whether the key is there.
    for (const Json& step : *record->tutorial) {
        if (ObjectUtil::isTrue(ObjectUtil::getValueByKeys(step, {"highlightHeroPanelSkill1"})))
            return HeroTypes::DESTROY_SKILL;
        if (ObjectUtil::isTrue(ObjectUtil::getValueByKeys(step, {"highlightHeroPanelSkill2"})))
            return HeroTypes::USEFUL_SKILL;
    }
    return std::nullopt;
}

bool TutorialController::isAvailableHeroLevelUpTutorial() const {
    const auto* heroes = _systemManager.getController<HeroesController>();
    const HeroDataVO* cat = heroes ? heroes->getHeroByName(HeroTypes::CAT_NAME) : nullptr;
    // A missing cat means no lesson, as does one above level 1, who has had his first upgrade.
    return cat && cat->level == 1;
}

bool TutorialController::isSkillTutorial() const {
    constexpr int SKILL_LESSON_LEVEL = 3;
    return hasAnyTutorial() &&
           _systemManager.getController<GameController>()->currentLevel() == SKILL_LESSON_LEVEL;
}

// Without a lesson, or while it has no mask, no point counts as a hit.
bool TutorialController::tutorialHitTest(Point global) const {
    return _current && _current->mask() && _current->mask()->isOnObject(global);
}

// The lesson

void TutorialController::createTutorial(std::shared_ptr<CustomTutorial> tutorial) {
    // A running lesson is never replaced, and the new one is dropped. One that is created but not
    // yet activated gives way.
    if (_isActivated)
        return;
    _current = std::move(tutorial);
    Log::warn(LOG, this, "Tutorial type", _current->logName(), "created!");
    // The mark is cleared as it is read, so one early request starts one lesson only.
    if (std::exchange(_isMarkedForActivation, false))
        activateTutorial();
}

bool TutorialController::activateTutorial() {
    if (_isActivated)
        return false;
    // The request is remembered for createTutorial(), and true is returned although nothing has
    // started yet.
    if (!_current)
        return _isMarkedForActivation = true;
    Log::warn(LOG, this, "Tutorial type", _current->logName(), "activated!");
    // Set before the drawing, because drawTutorial() may end the lesson and destroyTutorial() then
    // sets it back to false. Set afterwards, it would stay true with no lesson, and boardWaits()
    // would call into null.
    _isActivated = true;
    Statistics::track(StatisticsEvents::TUTORIAL_STARTED, facts());
    // The copy keeps the lesson alive until its method returns, even if destroyTutorial() empties
    // _current meanwhile.
    std::shared_ptr(_current)->drawTutorial(); // it may end at once
    return true;
}

// A level's lesson begins with the first move, and its steps come between moves.
void TutorialController::boardWaits() {
    if (_isActivated)
        std::shared_ptr(_current)->boardWaits();
    else if (_current && _current->tutorialLocation() == CustomTutorial::LOCATION_LEVEL)
        activateTutorial();
}

void TutorialController::completeTutorial() {
    Log::warn(LOG, this, "Tutorial type", _current->logName(), "completed!");
    // Sent while _current still exists, so listeners can ask about the lesson that was completed.
    // A lesson must be there when this method is called.
    dispatch(COMPLETE_TUTORIAL);
    destroyTutorial(true);
}

void TutorialController::destroyTutorial(bool trackComplete) {
    // Cleared even when there is no lesson, so that an activation still waiting for one is
    // cancelled too.
    _isMarkedForActivation = false;
    if (!_current)
        return;
    if (trackComplete)
        Statistics::track(StatisticsEvents::TUTORIAL_COMPLETED, facts());
    Log::warn(LOG, this, "Tutorial type", _current->logName(), "destroyed!");
    _isActivated = false;
    // _current is already null when the lesson's destructor runs, so whatever that calls finds no
    // lesson here. HIDE_TUTORIAL follows last, when the lesson has been released.
    std::exchange(_current, nullptr).reset();
    dispatch(HIDE_TUTORIAL);
}

// The statistics

void TutorialController::trackTutorialStep() const {
    // The number is read from the lesson, so a lesson has to advance its step before it calls
    // this.
    const int step = _current->currentStep();
    Json told = facts();
    told["tutorialStepNumber"] = step;
    told["tutorialStepName"] = "Tutorial step :: number " + std::to_string(step);
    Statistics::track(StatisticsEvents::TUTORIAL_STEP, std::move(told));
}

// The braces build a JSON object, since each element is a pair that begins with a string.
// tutorialNumber joins two values: level 12 and a location of value 1 give 121. The level is the
// player's own, while the mission is the level played last.
Json TutorialController::facts() const {
    const int level = _systemManager.getController<PlayerController>()->mePlayerModel().level();
    const int mission = _systemManager.getController<GameController>()->lastLevelPlayed();
    const auto location = _current->tutorialLocation();
    return {{"userLevel", level},
            {"tutorialType", location == CustomTutorial::LOCATION_LEVEL ? "LEVEL" : "MAP"},
            {"tutorialName", _current->tutorialName()},
            {"tutorialNumber", level * 10 + location},
            {"missionName", LevelStatistics::friendlyRussianLevelName(mission)},
            {"missionNumber", mission}};
}
