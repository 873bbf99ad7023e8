// The heroes by number and name, their skills, and the colours that charge them.
#pragma once

#include "player/HeroIDs.h"

#include "match3/board/gems/SorvanithGemTypes.h"

#include <string_view>

namespace HeroTypes {

inline constexpr const char *PIG_NAME = "pig", *GIRL_NAME = "girl", *CAT_NAME = "cat",
                            *BURATINO_NAME = "buratino";
inline constexpr const char *THREE_PIG_NAME_TEXT = "three_pig_name", *RED_HAT_NAME_TEXT = "rad_hat_name",
                            *CAT_NAME_TEXT = "cat_name";

// Each hero has one skill of each kind. Its number is also the hero's level from which it can be used.
enum SkillKind { DESTROY_SKILL = 1, USEFUL_SKILL = 2 };
inline constexpr SkillKind SKILL_KINDS[] = {DESTROY_SKILL, USEFUL_SKILL};

inline constexpr int NO_COLOR = -1;
struct Skill {
    const char* name; // of its board command and of its place in the shop
    int color;        // gems of this colour charge it
};

struct Hero {
    int id;
    const char* name;
    const char* textKey;
    Skill destroySkill, usefulSkill;

    constexpr const Skill& skill(SkillKind kind) const {
        return kind == DESTROY_SKILL ? destroySkill : usefulSkill;
    }
};

inline constexpr Hero HEROES[] = {
    {PIG_ID,
     PIG_NAME,
     THREE_PIG_NAME_TEXT,
     {"pig_1", SorvanithGemTypes::ENTITY_ORANGE},
     {"pig_2", SorvanithGemTypes::ENTITY_BLUE}},
    {GIRL_ID,
     GIRL_NAME,
     RED_HAT_NAME_TEXT,
     {"redhat_1", SorvanithGemTypes::ENTITY_GREEN},
     {"redhat_2", SorvanithGemTypes::ENTITY_RED}},
    {CAT_ID,
     CAT_NAME,
     CAT_NAME_TEXT,
     {"cat_1", SorvanithGemTypes::ENTITY_YELLOW},
     {"cat_2", SorvanithGemTypes::ENTITY_VIOLET}},
    // He has a name and skills, but no record, so he is never open to the player.
    {NO_ID, BURATINO_NAME, "", {"buratino_1", NO_COLOR}, {"buratino_2", NO_COLOR}},
};

// None for whoever is no hero.
constexpr const Hero* find(int id) {
    for (const Hero& hero : HEROES)
        if (hero.id == id && id != NO_ID)
            return &hero;
    return nullptr;
}
constexpr const Hero* find(std::string_view name) {
    for (const Hero& hero : HEROES)
        if (hero.name == name)
            return &hero;
    return nullptr;
}

// "" and -1 for whoever is no hero.
constexpr const char* getName(int id) {
    const Hero* hero = find(id);
    return hero ? hero->name : "";
}
constexpr int getId(std::string_view name) {
    const Hero* hero = find(name);
    return hero ? hero->id : NO_ID;
}
constexpr bool hasNameOrID(int id) {
    return find(id) != nullptr;
}
constexpr bool hasNameOrID(std::string_view nameOrID) {
    return getId(nameOrID) != NO_ID || (nameOrID.size() == 1 && hasNameOrID(nameOrID[0] - '0'));
}

// A kind of skill as a text, and back. Whatever is not the useful skill counts as the destroy skill.
constexpr const char* getSkillNameById(int kind) {
    return kind == USEFUL_SKILL ? "USEFUL_SKILL" : "DESTROY_SKILL";
}
constexpr SkillKind getSkillIdByName(std::string_view kind) {
    return kind == getSkillNameById(USEFUL_SKILL) ? USEFUL_SKILL : DESTROY_SKILL;
}

}
