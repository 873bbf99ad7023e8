// Every sound of the game, by the id that the board's rules and effects know it by:
//
//     const SoundType& sound = SoundType::getType(SoundType::FALL_GEM);
//     audioManager->playSound(sound.assetKey, sound.name);
#pragma once

#include "core/types/NamedType.h"

#include <span>

// An aggregate without constructors, which lets the table be written in braces and checked at
// compile time. The order of the fields is the order of the values in each row, so moving a field
// means changing the rows. The texts are plain pointers: whoever builds another table keeps its
// strings alive as long as the table.
struct SoundType : NamedType {
    const char* assetKey = ""; // the file's name in the packs; "?" where the game has none
    // A mark for the caller; getType() and toString() don't act on it. In the game's own table it
    // is set for ids 1 to 3.
    bool isMusic = false;
    // As the last field it can be given in a row only after isMusic. Its text differs from
    // AudioManager::SOUND_CHANNEL, so the two name different channels.
    const char* defaultChannel = "DEFAULT_CHANNEL"; // only a suggestion: whoever plays it chooses

    std::string toString() const; // "[12:WIN:win]"

    // NO_SOUND for an id that doesn't exist.
    static const SoundType& getType(int id);
    // Another table, each row at the place of its id, until `empty` brings the game's own back. Nothing
    // uses that yet.
    static void setup(std::span<const SoundType> table);
    // Leaves the game's own rows in place, not an empty table. Call it before a table given to
    // setup() is destroyed.
    static void empty();

    // Unscoped and based on int, so a constant can be passed to getType() as it is. The values
    // count up from 0 and are the indexes of the table's rows, so both lists must keep the same
    // order. A constant put in the middle moves all later ones: one before WIN would turn it from
    // 12 into 13.
    enum : int {
        NO_SOUND,
        MUSIC_LOBBY,
        MUSIC_GAME,
        MUSIC_BONUS_TIME,
        BUTTON_CLICK,
        WINDOW_SHOW,
        WINDOW_HIDE,
        GET_PROGRESS_STAR,
        VICTORY_STAR_1,
        VICTORY_STAR_2,
        VICTORY_STAR_3,
        BONUS_TIME_START,
        WIN,
        LOSE,
        SELECT_BOOSTER,
        // Each numbered group is in sequence, so an id can be computed: ACTIVATE_BOOSTER_1 is 15,
        // and the third is 15 + 2 = 17. This holds only while nothing is put between them.
        ACTIVATE_BOOSTER_1,
        ACTIVATE_BOOSTER_2,
        ACTIVATE_BOOSTER_3,
        ACTIVATE_BOOSTER_4,
        ACTIVATE_BOOSTER_5,
        APPLY_BOOSTER_1,
        APPLY_BOOSTER_2,
        APPLY_BOOSTER_3,
        APPLY_BOOSTER_4,
        APPLY_BOOSTER_5,
        CANCEL_BOOSTER,
        UPLINE_1,
        UPLINE_2,
        UPLINE_3,
        UPLINE_4,
        FALL_GEM,
        ACTIVATE_H_BOMB,
        ACTIVATE_V_BOMB,
        ACTIVATE_CROSS_BOMB,
        ACTIVATE_X_CROSS_BOMB,
        ACTIVATE_AROUND_BOMB,
        ACTIVATE_BIG_AROUND_BOMB,
        ACTIVATE_COLOR_BOMB,
        COLLECT_BUTTERFLY,
        TRANSFORM_BUTTERFLY,
        TRANSFORM_LT4SQUARE,
        TRANSFORM_5_LINE,
        ACTIVATE_CHAIN_STEP,
        ACTIVATE_PAINTER_BOMB,
        HERO_SKILL_FREEZE_TIME,
        COLLECT_SKILL_COMPLETE,
        SKILL_HAT_1,
        // The last id is 47, so the table has 48 rows and 48 is the first id to get NO_SOUND.
        // Adding a sound after this one, with its row at the table's end, leaves the earlier
        // numbers alone.
        SKILL_HAT_2
    };
};

// The sounds' files, for those who play them by name.
namespace AudioName {
// The text has to match a sound's name in a pack, while the constant may be called anything. Those
// down to SKILL_HAT2 are used by the game's own table.
inline constexpr const char* LOBBY_MUSIC = "lobby";
inline constexpr const char* GAME_MUSIC = "level";
inline constexpr const char* BONUS_TRACK = "bonus_track";
inline constexpr const char* BUTTON_CLICK = "click";
// Belongs to BONUS_TIME_START, id 11; the music of MUSIC_BONUS_TIME, id 3, is BONUS_TRACK.
inline constexpr const char* BONUS_TIME = "bonus_time";
inline constexpr const char* WIN = "win";
inline constexpr const char* LOSE = "lose";
inline constexpr const char* ACTIVATE_BOOSTER_1 = "active_booster_1";
inline constexpr const char* ACTIVATE_BOOSTER_2 = "active_booster_2_mirror";
inline constexpr const char* APPLY_BOOSTER_1 = "magic_bow";
inline constexpr const char* APPLY_BOOSTER_2 = "mirror";
inline constexpr const char* APPLY_BOOSTER_3 = "fireball";
inline constexpr const char* UPLINE_1 = "upline_1";
inline constexpr const char* UPLINE_2 = "upline_2";
inline constexpr const char* UPLINE_3 = "upline_3";
inline constexpr const char* UPLINE_4 = "upline_4";
inline constexpr const char* FALL_GEM = "fall_rock";
// Shared by the horizontal and vertical ids 31 and 32, so another file here changes both.
inline constexpr const char* ACTIVE_LINE = "active_line_rock";
inline constexpr const char* ACTIVE_L = "active_l_rock";
inline constexpr const char* ACTIVE_T = "active_t_rock";
inline constexpr const char* ACTIVE_SUPER = "active_superrock";
inline constexpr const char* AMULET_TRANSFORMATION = "amulet_transformation";
inline constexpr const char* AMULET_MATCH = "amulet_match";
inline constexpr const char* SKILL_PIGS = "skill_3_pig";
inline constexpr const char* HERO_SKILL = "open_skill";
inline constexpr const char* SKILL_HAT1 = "skill_hat1";
inline constexpr const char* SKILL_HAT2 = "skill_hat2";
// From here on the names have no row in the game's own table, so they are reached by name and not
// through getType().
inline constexpr const char* SWAP = "change";
inline constexpr const char* CHOOSE = "choose";
inline constexpr const char* HIT_BOSS = "hit_boss";
inline constexpr const char* COLLECT = "collect";
inline constexpr const char* GET_STAR_1 = "get_star_1";
inline constexpr const char* GET_STAR_2 = "get_star_2";
inline constexpr const char* GET_STAR_3 = "get_star_3";
inline constexpr const char* DEST_BOMB = "dest_bomb";
inline constexpr const char* BOOM_BOMB = "boom_bomb";
inline constexpr const char* THORN_DESTROY = "dest_grass";
inline constexpr const char* OPEN_POINT = "open_point";
inline constexpr const char* HERO_LEVELUP = "levelup";
inline constexpr const char* CHEST_OPEN = "open_chest";
inline constexpr const char* SKILL_CAT2 = "skill_cat2";
inline constexpr const char* CANNON_FIRE = "cannon_fire";
inline constexpr const char* STONE_DESTROY = "stone_destroy";
inline constexpr const char* SAND_APPEAR = "sand_appear";
inline constexpr const char* SAND_DESTROY = "sand_destroy";
}
