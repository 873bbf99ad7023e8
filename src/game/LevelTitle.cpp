/*
 * Works out the number under which a level is shown and the localised title that contains it.
 */
#include "game/LevelTitle.h"

#include "core/SystemManager.h"
#include "framework/texts/LanguageManager.h"
#include "game/LevelsModel.h"

static bool isOfEvent(int level) {
    return level > LevelsModel::MIN_BONUS_LOCATION_LEVEL;
}

int shownLevelNumber(int level) {
    constexpr int LEVELS_OF_PHASE = 5;
    const int number = LevelsModel::convertLevelID(level);
    // Event levels are counted in fives: 5, 6 and 7 show as 5, 1 and 2. Taking 1 off before the
    // remainder keeps the fifth from showing as 0.
    return isOfEvent(level) ? (number - 1) % LEVELS_OF_PHASE + 1 : number;
}

std::string levelTitle(int level) {
    const char* key = level >= LevelsModel::MIN_LEVEL ? "secret_way_text" : "level_text";
    return SystemManager::getInstance()->languageManager()->get(key, {shownLevelNumber(level)});
}
