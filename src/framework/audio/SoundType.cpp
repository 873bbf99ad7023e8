/*
 * Finds a sound's row by using its id as the index, so a lookup is one range check and one array
 * access. Lookups go through a span that starts on the game's own table; setup() points it at
 * another and empty() points it back. The span is shared by the whole program and has no lock, so
 * tables must not be swapped while another thread looks sounds up.
 */
#include "framework/audio/SoundType.h"

#include "core/Log.h"

namespace {

// The lookup treats it like any other key: getType() returns such a row without a line in the log,
// and the caller gets "?" as the name to play.
constexpr const char* NO_FILE = "?"; // no pack holds it, so nothing is heard

// A row gives id and name for the base, then the key, then the music flag, which is false where it
// is left out. Two ids may share a file, as ACTIVATE_H_BOMB and ACTIVATE_V_BOMB do.
constexpr SoundType TYPES[] = {
    {{SoundType::NO_SOUND, "NO_SOUND"}, ""},
    {{SoundType::MUSIC_LOBBY, "MUSIC_LOBBY"}, AudioName::LOBBY_MUSIC, true},
    {{SoundType::MUSIC_GAME, "MUSIC_GAME"}, AudioName::GAME_MUSIC, true},
    {{SoundType::MUSIC_BONUS_TIME, "MUSIC_BONUS_TIME"}, AudioName::BONUS_TRACK, true},
    {{SoundType::BUTTON_CLICK, "BUTTON_CLICK"}, AudioName::BUTTON_CLICK},
    {{SoundType::WINDOW_SHOW, "WINDOW_SHOW"}, NO_FILE},
    {{SoundType::WINDOW_HIDE, "WINDOW_HIDE"}, NO_FILE},
    {{SoundType::GET_PROGRESS_STAR, "GET_PROGRESS_STAR"}, NO_FILE},
    {{SoundType::VICTORY_STAR_1, "VICTORY_STAR_1"}, NO_FILE},
    {{SoundType::VICTORY_STAR_2, "VICTORY_STAR_2"}, NO_FILE},
    {{SoundType::VICTORY_STAR_3, "VICTORY_STAR_3"}, NO_FILE},
    {{SoundType::BONUS_TIME_START, "BONUS_TIME_START"}, AudioName::BONUS_TIME},
    {{SoundType::WIN, "WIN"}, AudioName::WIN},
    {{SoundType::LOSE, "LOSE"}, AudioName::LOSE},
    {{SoundType::SELECT_BOOSTER, "SELECT_BOOSTER"}, NO_FILE},
    {{SoundType::ACTIVATE_BOOSTER_1, "ACTIVATE_BOOSTER_1"}, AudioName::ACTIVATE_BOOSTER_1},
    {{SoundType::ACTIVATE_BOOSTER_2, "ACTIVATE_BOOSTER_2"}, AudioName::ACTIVATE_BOOSTER_2},
    {{SoundType::ACTIVATE_BOOSTER_3, "ACTIVATE_BOOSTER_3"}, NO_FILE},
    {{SoundType::ACTIVATE_BOOSTER_4, "ACTIVATE_BOOSTER_4"}, NO_FILE},
    {{SoundType::ACTIVATE_BOOSTER_5, "ACTIVATE_BOOSTER_5"}, NO_FILE},
    {{SoundType::APPLY_BOOSTER_1, "APPLY_BOOSTER_1"}, AudioName::APPLY_BOOSTER_1},
    {{SoundType::APPLY_BOOSTER_2, "APPLY_BOOSTER_2"}, AudioName::APPLY_BOOSTER_2},
    {{SoundType::APPLY_BOOSTER_3, "APPLY_BOOSTER_3"}, AudioName::APPLY_BOOSTER_3},
    {{SoundType::APPLY_BOOSTER_4, "APPLY_BOOSTER_4"}, NO_FILE},
    {{SoundType::APPLY_BOOSTER_5, "APPLY_BOOSTER_5"}, NO_FILE},
    {{SoundType::CANCEL_BOOSTER, "CANCEL_BOOSTER"}, NO_FILE},
    {{SoundType::UPLINE_1, "UPLINE_1"}, AudioName::UPLINE_1},
    {{SoundType::UPLINE_2, "UPLINE_2"}, AudioName::UPLINE_2},
    {{SoundType::UPLINE_3, "UPLINE_3"}, AudioName::UPLINE_3},
    {{SoundType::UPLINE_4, "UPLINE_4"}, AudioName::UPLINE_4},
    {{SoundType::FALL_GEM, "FALL_GEM"}, AudioName::FALL_GEM},
    {{SoundType::ACTIVATE_H_BOMB, "ACTIVATE_H_BOMB"}, AudioName::ACTIVE_LINE},
    {{SoundType::ACTIVATE_V_BOMB, "ACTIVATE_V_BOMB"}, AudioName::ACTIVE_LINE},
    {{SoundType::ACTIVATE_CROSS_BOMB, "ACTIVATE_CROSS_BOMB"}, AudioName::ACTIVE_L},
    {{SoundType::ACTIVATE_X_CROSS_BOMB, "ACTIVATE_X_CROSS_BOMB"}, AudioName::ACTIVE_T},
    {{SoundType::ACTIVATE_AROUND_BOMB, "ACTIVATE_AROUND_BOMB"}, NO_FILE},
    {{SoundType::ACTIVATE_BIG_AROUND_BOMB, "ACTIVATE_BIG_AROUND_BOMB"}, AudioName::ACTIVE_SUPER},
    {{SoundType::ACTIVATE_COLOR_BOMB, "ACTIVATE_COLOR_BOMB"}, NO_FILE},
    {{SoundType::COLLECT_BUTTERFLY, "COLLECT_BUTTERFLY"}, AudioName::AMULET_TRANSFORMATION},
    {{SoundType::TRANSFORM_BUTTERFLY, "TRANSFORM_BUTTERFLY"}, AudioName::AMULET_MATCH},
    {{SoundType::TRANSFORM_LT4SQUARE, "TRANSFORM_LT4SQUARE"}, NO_FILE},
    {{SoundType::TRANSFORM_5_LINE, "TRANSFORM_5_LINE"}, NO_FILE},
    {{SoundType::ACTIVATE_CHAIN_STEP, "ACTIVATE_CHAIN_STEP"}, NO_FILE},
    {{SoundType::ACTIVATE_PAINTER_BOMB, "ACTIVATE_PAINTER_BOMB"}, NO_FILE},
    {{SoundType::HERO_SKILL_FREEZE_TIME, "HERO_SKILL_FREEZE_TIME"}, AudioName::SKILL_PIGS},
    {{SoundType::COLLECT_SKILL_COMPLETE, "COLLECT_SKILL_COMPLETE"}, AudioName::HERO_SKILL},
    {{SoundType::SKILL_HAT_1, "SKILL_HAT_1"}, AudioName::SKILL_HAT1},
    {{SoundType::SKILL_HAT_2, "SKILL_HAT_2"}, AudioName::SKILL_HAT2},
};

// getType() doesn't compare ids, so a misplaced row would quietly give another sound. With WIN and
// LOSE swapped, index 12 would hold id 13 and the build would stop here. Only rows are walked: a
// new constant needs its row added by hand.
static_assert(
    [] {
        for (int id = 0; id < static_cast<int>(std::size(TYPES)); ++id)
            if (TYPES[id].id != id)
                return false;
        return true;
    }(),
    "each sound stands at the place of its id");

}

static std::span<const SoundType> installedTypes = TYPES;

// Only a span is kept, so the rows must outlive their use here. Their order is not checked.
void SoundType::setup(std::span<const SoundType> table) {
    installedTypes = table;
}

void SoundType::empty() {
    installedTypes = TYPES;
}

const SoundType& SoundType::getType(int id) {
    // The limit is the installed table's size: with a table of 10 rows, id 12 goes on to the log
    // line and NO_SOUND.
    if (id >= 0 && id < std::ssize(installedTypes))
        return installedTypes[id];
    Log::info("SoundTypeDictionary", TypeKey::of<SoundType>(),
              "getType() : no sound registered to this type :", id);
    // Taken from the game's own table, because an installed one may have no rows at all.
    return TYPES[NO_SOUND];
}

std::string SoundType::toString() const {
    return "[" + std::to_string(id) + ":" + name + ":" + assetKey + "]";
}
