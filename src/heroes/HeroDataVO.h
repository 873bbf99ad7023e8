// What the game server knows of one hero of the player: how far it has come, and what it costs.
#pragma once

#include "heroes/HeroTypes.h"

#include <string>

class JsonReader;

struct HeroSkillVO {
    int id = 0;       // in the shop, and of its charges on the server
    int price = 0;    // of a full charge, in coins
    int count = 0;    // the charges that fill it
    int coolDown = 0; // the seconds that the pigs' freeze lasts
};

struct HeroLevelCost {
    int idResources = 0, countResources = 0;         // the hero's own resource
    int idViralResource = 0, countViralResource = 0; // the one that friends send
};

struct HeroDataVO {
    static constexpr const char* LOG = "HeroDataVO";
    static constexpr int MAX_LEVEL = 3;

    // What is missing costs more than anybody has. Wrong values are told by the reader.
    static HeroDataVO read(const JsonReader& record);

    const HeroSkillVO& skill(HeroTypes::SkillKind kind) const {
        return kind == HeroTypes::DESTROY_SKILL ? destroySkill : usefulSkill;
    }
    // Of the next level.
    const HeroLevelCost& nextLevelCost() const { return level == 1 ? level2 : level3; }
    std::string toString() const;

    int id = 1;
    int level = 1;        // 1 to 3
    int minLevelUser = 0; // open to players above this level
    int passive = 0;      // what a hero of the last level adds to every game
    HeroSkillVO destroySkill, usefulSkill;
    HeroLevelCost level2, level3;
};
