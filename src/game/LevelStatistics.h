// What the statistics are told of the level that is played.
#pragma once

#include "platform/Json.h"

class SystemManager;
struct HeroSkillUse;

namespace LevelStatistics {

std::string friendlyRussianLevelName(int level);
// From "missionName" to "replay": the facts of everything that is used in a level, with the player's lives.
Json levelFacts(SystemManager& systemManager);
void trackHeroSkill(SystemManager& systemManager, const HeroSkillUse& use);

}
