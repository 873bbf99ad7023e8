/*
 * Builds the JSON records of a level's course and hands them to Statistics::track. levelFacts
 * gathers the common fields from the game controller, the levels model and the player;
 * missionFacts adds to them, and the track functions then erase or overwrite fields where their
 * own record differs. Booster and skill records start from levelFacts directly, and a level-up
 * needs none of it. Nothing is kept between calls, so a record shows the models as they stand at
 * that moment, which makes the time of the call part of its meaning.
 */
#include "game/LevelStatistics.h"

#include "core/SystemManager.h"
#include "game/GameController.h"
#include "game/LevelsModel.h"
#include "heroes/HeroSkillEvent.h"
#include "heroes/HeroesController.h"
#include "match3/board/level/LevelTypes.h"
#include "player/PlayerController.h"
#include "statistics/Statistics.h"

#include <nlohmann/json.hpp>

namespace LevelStatistics {

std::string friendlyRussianLevelName(int level) {
    if (level <= LevelsModel::MIN_LEVEL)
        return "Уровень " + std::to_string(level);
    // Above MIN_LEVEL an id packs two numbers: the quotient is the location and the remainder the
    // path within it, so 3 * MIN_LEVEL + 7 gives location 3 and path 7.
    return "Локация " + std::to_string(level / LevelsModel::MIN_LEVEL) + " тайная тропа " +
           std::to_string(level % LevelsModel::MIN_LEVEL);
}

static const char* typeName(int levelType) {
    // Every type but these two is reported as MOVES, an unknown one too.
    return levelType == LevelType::ERA_OF_TRANSITION ? "ENEMY_DEFEAT"
           : levelType == LevelType::TIME            ? "TIME"
                                                     : "MOVES";
}

// What was collected beyond a goal makes up for nothing that another one lacks.
static int completeTasksPercent(const GameFieldModel& board) {
    int64_t collected = 0, wanted = 0;
    for (const ObjectivePtr& goal : board.objectives()) {
        // Each goal is capped at its own target before the sum. With two goals of 10, of which 15
        // and 5 are collected, this adds 10 + 5 and gives 75 percent, where the raw sum would
        // claim 100.
        collected += std::min(goal->currentCount(), goal->objectiveCount());
        wanted += goal->objectiveCount();
    }
    // The division rounds down, so 199 of 200 is still 99 and only a full set of goals gives 100.
    // A board without goals counts as 0 percent, which also keeps the division from a zero
    // divisor.
    return wanted > 0 ? static_cast<int>(100 * collected / wanted) : 0;
}

Json levelFacts(SystemManager& systemManager) {
    const LevelPlayedInfoVO& played = systemManager.getController<GameController>()->lastLevelPlayedInfoVO();
    const LevelsModel& levels = *systemManager.getModel<LevelsModel>();
    // Null when no board is in play. The level's number and type come from the last played info
    // instead, so they are still reported then, with no moves and all tasks incomplete.
    const GameFieldModel* board = levels.gameSessionFieldModel().get();
    const MePlayerModel& player = systemManager.getController<PlayerController>()->mePlayerModel();
    return {{"missionName", friendlyRussianLevelName(played.level)},
            {"missionNumber", played.level},
            {"movesRemaining", board ? board->count() : 0},
            {"maximumMoves", board ? board->startCount() : 0},
            {"missionType", typeName(played.levelType)},
            {"incompleteTasks", board ? 100 - completeTasksPercent(*board) : 100},
            {"replay", levels.getLevelReplayAmount(played.level)},
            {"livesBalance", player.lifeCount() + player.reservedLives()}};
}

// The shared facts, and two more that only the missions' records have.
static Json missionFacts(SystemManager& systemManager) {
    const GameFieldModel* board = systemManager.getModel<LevelsModel>()->gameSessionFieldModel().get();
    Json facts = levelFacts(systemManager);
    facts["isTutorial"] = systemManager.getController<GameController>()->lastLevelPlayedInfoVO().hasTutorial;
    // Looked up again here because levelFacts returns only the JSON and not the board; without one
    // the bonus is 0.
    facts["movesBonus"] = board ? board->additionalCount() : 0;
    return facts;
}

void trackMissionStarted(SystemManager& systemManager, int loadingSeconds) {
    Json facts = missionFacts(systemManager);
    facts.erase("incompleteTasks");
    facts["missionLoadTime"] = loadingSeconds;
    Statistics::track(StatisticsEvents::MISSION_STARTED, std::move(facts));
}

// The player has had the win since the goals were reached: the life that the level took is back already, and
// the next level may be open.
void trackMissionWin(SystemManager& systemManager) {
    const LevelsModel& levels = *systemManager.getModel<LevelsModel>();
    const MePlayerModel& player = systemManager.getController<PlayerController>()->mePlayerModel();
    Json facts = missionFacts(systemManager);
    facts.erase("incompleteTasks");
    // Overwrites the sum from levelFacts, which includes the lives in reserve.
    facts["livesBalance"] = player.lifeCount();
    // If the win has just opened the player's current level, the record names the one before: with
    // level and unlockLevel both 12 it says 11. Once unlockLevel differs, the level goes out as it
    // is.
    facts["userLevel"] = player.level() - (player.level() == levels.unlockLevel ? 1 : 0);
    // Needs the board of the won level, with no fallback as in missionFacts, so a win must be
    // tracked before the session is cleared.
    facts["movesRemaining"] = levels.gameSessionFieldModel()->countAfterWin();
    Statistics::track(StatisticsEvents::MISSION_COMPLETED, std::move(facts));
}

void trackMissionFailed(SystemManager& systemManager) {
    // The one mission record that goes out just as missionFacts builds it, with the incomplete
    // tasks and the lives in reserve.
    Statistics::track(StatisticsEvents::MISSION_FAILED, missionFacts(systemManager));
}

void trackMissionAbandoned(SystemManager& systemManager) {
    Json facts = missionFacts(systemManager);
    facts.erase("livesBalance"); // the statistics fill in the lives without those in reserve
    facts["missionLoadTime"] = 0;
    Statistics::track(StatisticsEvents::MISSION_ABANDONED, std::move(facts));
}

void trackLevelUp(int level) {
    Statistics::track(StatisticsEvents::LEVEL_UP, {{"levelUpName", "LevelUp " + std::to_string(level)}});
}

// Unlike the missions' records, this one takes the board's own share of the goals, and no lives in reserve.
void trackBoosterUsed(SystemManager& systemManager, const std::string& itemName) {
    Json facts = levelFacts(systemManager);
    facts.erase("livesBalance");
    facts.update({{"itemType", "BOOSTER"}, {"itemName", itemName}});
    // The board's own percentage may pass 100 where goals are exceeded, so 120 would give -20
    // without the lower bound of 0. With no board the 100 from levelFacts stays.
    if (const auto& board = systemManager.getModel<LevelsModel>()->gameSessionFieldModel())
        facts["incompleteTasks"] = std::max(0, 100 - board->completeTasksPercent());
    Statistics::track(StatisticsEvents::BOOSTER_USED, std::move(facts));
}

void trackHeroSkill(SystemManager& systemManager, const HeroSkillUse& use) {
    // Keeps the lives and the capped task share of levelFacts, both of which the booster record
    // changes.
    Json facts = levelFacts(systemManager);
    facts.update({{"featureType", "SKILL"},
                  {"featureID", HeroesController::getFeatureID(use.name, use.skill)},
                  {"featureName", HeroesController::friendlyRussianFeatureName(use.name, use.skill)},
                  {"featureUseType", "USE"}});
    Statistics::track(StatisticsEvents::FEATURE_USED, std::move(facts));
}

}
