// How each hero is shown and spoken of outside the levels.
#pragma once

#include "heroes/HeroTypes.h"

struct HeroLook {
    int id;
    const char* puppet;    // the number in the names of the hero's puppet and of its pack
    const char* skin;      // the view of the hero alone
    const char* picture;   // of the pack HeroSkins, as all here
    const char* teacher;   // the view of the hero with his skills
    const char* skills[3]; // the last one is passive
    const char* resource;
    const char* resourceTextForms; // for one and for more
    const char* skillTextKey;      // what the keys of the skills' words begin with

    // In the order in which they are met; the first one stands in for whoever is no hero.
    static const HeroLook& of(int heroID);
};

inline constexpr HeroLook HERO_LOOKS[] = {
    {HeroTypes::CAT_ID,
     "1",
     "HeroSkins.PersCat1",
     "ImagePersCat1",
     "HeroSkins.CatSkill1",
     {"ImageCatSkill_1", "ImageCatSkill_2", "ImageCatSkillPassive"},
     "ImageResource_2",
     "cat_resource_one,cat_resource,cat_resource",
     "skill_cat_"},
    {HeroTypes::GIRL_ID,
     "2",
     "HeroSkins.PersRed1",
     "ImagePersRed1",
     "HeroSkins.RedSkill1",
     {"ImageRedSkill_1", "ImageRedSkill_2", "ImageRadSkillPassive"},
     "ImageResource_4",
     "hat_resource_one,hat_resource,hat_resource",
     "skill_redhat_"},
    {HeroTypes::PIG_ID,
     "3",
     "HeroSkins.PersPigs2",
     "ImagePersPigs2",
     "HeroSkins.PigSkill1",
     {"ImagePigSkill_1", "ImagePigSkill_2", "ImagePigSkillPassive"},
     "ImageResource_3",
     "pig_resource_one,pig_resource,pig_resource",
     "skill_pig_"},
};

inline const HeroLook& HeroLook::of(int heroID) {
    for (const HeroLook& look : HERO_LOOKS)
        if (look.id == heroID)
            return look;
    return HERO_LOOKS[0];
}
