// The boosters: whatever differs between them is said here. What one does to the board is its command's
// business.
#pragma once

#include <string_view>

namespace BoosterTypes {

inline constexpr const char *BOOSTER_MAGIC_BOW = "1", *BOOSTER_MAGIC_MIRROR = "2", *BOOSTER_MAGIC_LAMP = "3";
inline constexpr int BOW_BOOSTER_POINTS = 1500, MIRROR_BOOSTER_POINTS = 100;

struct Booster {
    std::string_view id, key;    // the key is its name in the shop
    const char *name, *hint;     // the keys of what is said about it
    const char* button;          // on the game screen
    const char *picture, *prize; // in a dialog, and as it flies out of a chest
    const char* sound;           // when it is taken in hand; none for silence
    int points;                  // for each gem that it clears
};

inline constexpr Booster BOOSTERS[] = {
    {BOOSTER_MAGIC_BOW, "bow", "booster_magicbow_name", "booster_fireball_hint", "BtnBoostersBow",
     "ImagesBooster_1", "ImageResourceBow", "active_booster_1", BOW_BOOSTER_POINTS},
    {BOOSTER_MAGIC_MIRROR, "mirror", "booster_mirror_name", "booster_lightning_hint", "BtnBoostersMirror",
     "ImagesBooster_2", "ImageResourceMirror", "active_booster_2_mirror", MIRROR_BOOSTER_POINTS},
    {BOOSTER_MAGIC_LAMP, "lamp", "booster_magiclamp_name", "booster_tornado_hint", "BtnBoostersLamp",
     "ImagesBooster_3", "ImageResourceLamp", nullptr, 0}};

// None for one that the shop or a server has and the game doesn't know.
constexpr const Booster* find(std::string_view id) {
    for (const Booster& booster : BOOSTERS)
        if (booster.id == id)
            return &booster;
    return nullptr;
}
constexpr const Booster* findByKey(std::string_view key) {
    for (const Booster& booster : BOOSTERS)
        if (booster.key == key)
            return &booster;
    return nullptr;
}
// An unknown booster is spoken of as the mirror.
constexpr const Booster& wordsOf(std::string_view id) {
    const Booster* booster = find(id);
    return booster ? *booster : *find(BOOSTER_MAGIC_MIRROR);
}

}
