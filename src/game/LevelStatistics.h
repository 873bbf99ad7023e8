// What the statistics are told of the level that is played.
#pragma once

#include "platform/basics/Json.h"

class SystemManager;
struct HeroSkillUse;

namespace LevelStatistics {

std::string friendlyRussianLevelName(int level);
// From "missionName" to "replay": the facts of everything that is used in a level, with the player's lives.
Json levelFacts(SystemManager& systemManager);
void trackMissionStarted(SystemManager& systemManager, int loadingSeconds);
void trackMissionWin(SystemManager& systemManager);
void trackMissionFailed(SystemManager& systemManager);
void trackMissionAbandoned(SystemManager& systemManager);
void trackLevelUp(int level);
void trackBoosterUsed(SystemManager& systemManager, const std::string& itemName);
void trackHeroSkill(SystemManager& systemManager, const HeroSkillUse& use);

}
