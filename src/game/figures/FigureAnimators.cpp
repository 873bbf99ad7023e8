/*
 * Translates events of the board, the boosters, the skills and the boss into moods of a figure.
 * The hero's animator arms a flag at a match and spends it on one attack when an objective or the
 * boss's life changes; alongside, it adds up what a cascade collects. The listeners hold
 * references to the figure and the animator, so both must stay in place while these live.
 */
#include "game/figures/FigureAnimators.h"

#include "core/SystemManager.h"
#include "game/boosters/BoostersController.h"
#include "heroes/SkillsController.h"
#include "match3/board/level/BossLevelModel.h"

using Mood = CharacterAnimation::Mood;

static int collectedOn(const GameFieldModel& board) {
    int collected = 0;
    for (const ObjectivePtr& objective : board.objectives())
        collected += objective->currentCount();
    return collected;
}

HeroAnimator::HeroAnimator(CharacterAnimation& figure, GameFieldModel& board)
    : _figure(figure),
      _board(board),
      _previouslyCollectedObjectives(collectedOn(board)) { // a turned phone makes a new one in mid-level
    const SystemManager& systemManager = *SystemManager::getInstance();
    const auto feel = [this](Mood mood) { return [this, mood] { _figure.play(mood); }; };
    _listeners.push_back(systemManager.getController<SkillsController>()->on(
        HeroSkillEvent::ANIMATION_TRIGGER, feel(Mood::ULT)));
    _listeners.push_back(systemManager.getController<BoostersController>()->on(
        BoostersController::BOOSTER_TARGET, feel(Mood::ULT)));
    _listeners.push_back(board.on(BaseGameFieldEvent::GAME_IS_WON, feel(Mood::HAPPY)));
    _listeners.push_back(board.on(BaseGameFieldEvent::GAME_IS_LOST, feel(Mood::UPSET)));
    _listeners.push_back(
        board.on(BaseGameFieldEvent::MATCHED_COMBINATION, [this] { _isListenForObjectiveChange = true; }));
    _listeners.push_back(board.on(BaseGameFieldEvent::GAME_TOTALOBJECTIVE_CHANGE, [this] {
        countCollected();
        goalCameCloser();
    }));
    _listeners.push_back(board.on(BaseGameFieldEvent::CASCADE_COMPLETE, [this] { cascadeEnded(); }));
    if (BossLevelModel* boss = board.bossLevelModel())
        _listeners.push_back(boss->on(BossEvent::DAMAGE_CHANGE, [this] { goalCameCloser(); }));
}

void HeroAnimator::goalCameCloser() {
    // The test for idle comes first, so a busy figure leaves the flag set and a later change can
    // still start the attack.
    if (_figure.isIdle() && std::exchange(_isListenForObjectiveChange, false))
        _figure.play(Mood::ATTACK);
}

void HeroAnimator::countCollected() {
    const int collected = collectedOn(_board);
    // Adds the growth since the last count: going from 12 to 15 and then to 19 adds 3 and 4, so 7
    // in this cascade.
    _collectedInCascade += collected - std::exchange(_previouslyCollectedObjectives, collected);
}

void HeroAnimator::cascadeEnded() {
    // The sum starts again at zero whatever it was; 7 brings a cheer and 6 does not. There is no
    // wait for idle, so the cheer replaces a running attack.
    if (std::exchange(_collectedInCascade, 0) > CASCADE_SIZE_TO_PLAY_ANIMATION)
        _figure.play(Mood::HAPPY);
}

BossAnimator::BossAnimator(CharacterAnimation& figure, GameFieldModel& board) {
    _listeners.push_back(board.on(BaseGameFieldEvent::GAME_IS_WON, [&figure] { figure.play(Mood::UPSET); }));
    _listeners.push_back(board.on(BaseGameFieldEvent::GAME_IS_LOST, [&figure] { figure.play(Mood::HAPPY); }));
    // Precondition: the board belongs to a boss level.
    BossLevelModel& boss = *board.bossLevelModel();
    // It has just used its skill, and counts anew.
    _listeners.push_back(boss.on(BossEvent::COOLDOWN_CHANGED, [&figure, &boss] {
        if (boss.cooldownCounter() == boss.cooldown() && !boss.isKilled())
            figure.play(Mood::ATTACK);
    }));
    for (const ObjectivePtr& objective : board.objectives())
        _listeners.push_back(objective->on(BaseGameFieldEvent::GAME_COUNT_UI_UPDATE, [this, &figure, &boss] {
            // Once beaten it sulks at once, and through the whole bonus round.
            const bool isJustBeaten = boss.isKilled() && !std::exchange(_isBeaten, boss.isKilled());
            // The beaten flag flips once, at the first update after the kill, and that update
            // breaks into a running move; later ones wait for idle.
            if (figure.isIdle() || isJustBeaten)
                figure.play(_isBeaten ? Mood::UPSET : Mood::DAMAGE);
        }));
}
