/*
 * Turns the server's record of one hero into plain values. Missing parts get prices and limits
 * that can't be met instead of zeros, which would make them free, and a null record is logged and
 * gives a hero with id 0 and level 0.
 */
#include "heroes/HeroDataVO.h"

#include "core/Log.h"
#include "core/TypeKey.h"
#include "core/utils/ObjectUtil.h"

#include <nlohmann/json.hpp>

#include <sstream>

using HeroTypes::VIRAL_RESOURCE_ID;

namespace {

// Used for prices and amounts, and also as the player's level a hero asks for.
constexpr int UNAFFORDABLE = 9999;

HeroSkillVO readSkill(int id, const JsonReader& skill) {
    return {id, skill.integer("price", 0), skill.integer("count", 0), skill.integer("cooldown", 0)};
}

// The destroy skill has the lower id.
void readSkills(HeroDataVO& hero, const JsonReader& skills) {
    // Sorted by number, since as texts "10" would come before "9" and the two skills would change
    // places.
    std::map<int, JsonReader> active;
    for (auto& [id, skill] : skills.object("active").members())
        active.emplace(ObjectUtil::toInteger(id), skill);
    // Ids beyond the second are dropped; with a single one the useful skill keeps its zeros.
    HeroSkillVO* const places[] = {&hero.destroySkill, &hero.usefulSkill};
    size_t place = 0;
    for (auto& [id, skill] : active)
        if (place < std::size(places))
            *places[place++] = readSkill(id, skill);
    hero.passive = skills.integer("passive", 0);
}

HeroLevelCost readCost(int heroID, const JsonReader& resources, const char* level) {
    // This stands only when the whole level is missing. A level that is listed but leaves out one
    // of the two resources costs 0 of it.
    HeroLevelCost cost{heroID, UNAFFORDABLE, VIRAL_RESOURCE_ID, UNAFFORDABLE};
    if (resources.has(level)) {
        const JsonReader amounts = resources.object(level);
        cost.countResources = amounts.integer(std::to_string(heroID), 0);
        cost.countViralResource = amounts.integer(std::to_string(VIRAL_RESOURCE_ID), 0);
    }
    return cost;
}

}

HeroDataVO HeroDataVO::read(const JsonReader& record) {
    if (record.json().is_null()) {
        Log::error(LOG, TypeKey::of<HeroDataVO>(), "HeroDataVO raw data in null");
        return {.id = 0, .level = 0};
    }
    HeroDataVO hero;
    hero.id = record.integer("id", 1);
    hero.level = record.integer("level", 1);
    hero.minLevelUser = record.integer("min_level", UNAFFORDABLE);
    if (record.has("skills"))
        readSkills(hero, record.object("skills"));
    else
        hero.destroySkill = hero.usefulSkill = {0, UNAFFORDABLE, UNAFFORDABLE, UNAFFORDABLE};
    if (record.has("resources")) {
        hero.level2 = readCost(hero.id, record.object("resources"), "2");
        hero.level3 = readCost(hero.id, record.object("resources"), "3");
    } else {
        // Both levels, so that `nextLevelCost` is out of reach whichever it picks.
        hero.level2 = hero.level3 = {0, UNAFFORDABLE, 0, UNAFFORDABLE};
    }
    return hero;
}

std::string HeroDataVO::toString() const {
    std::ostringstream text;
    text << "[ id:" << id << " level: " << level << " min_level_user: " << minLevelUser
         << " up2: " << level2.idResources << ':' << level2.countResources << " up3: " << level3.idResources
         << ':' << level3.countResources << " passive: " << passive << " active_1: " << destroySkill.price
         << ':' << usefulSkill.coolDown << " active_2: " << usefulSkill.price << ':' << destroySkill.coolDown
         << ']';
    return text.str();
}
