// What the statistics are told of the level that is played.
#pragma once

#include "platform/basics/Json.h"

class SystemManager;
struct HeroSkillUse;

namespace LevelStatistics {

std::string friendlyRussianLevelName(int level);
// The facts that the records of missions, boosters and skills share.
Json levelFacts(SystemManager& systemManager);
void trackMissionStarted(SystemManager& systemManager, int loadingSeconds);
void trackMissionWin(SystemManager& systemManager);
void trackMissionFailed(SystemManager& systemManager);
void trackMissionAbandoned(SystemManager& systemManager);
void trackLevelUp(int level);
void trackBoosterUsed(SystemManager& systemManager, const std::string& itemName);
void trackHeroSkill(SystemManager& systemManager, const HeroSkillUse& use);

}
