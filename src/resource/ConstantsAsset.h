// The names of the packs and animations that many screens and dialogs share.
#pragma once

namespace ConstantsAsset {

inline constexpr const char *TUTORIAL = "Tutorial", *COMMON_ELEMENTS = "CommonElements",
                            *COMMON_ELEMENTS_BOX = "CommonElementsBox";

inline constexpr const char* GAME_FIELDS_ANIMATIONS_NAME = "AnimFieldElements";
inline constexpr const char* GAME_FIELDS_ANIMATIONS[] = {GAME_FIELDS_ANIMATIONS_NAME};
// Puppets of that pack, by a gem's colour.
inline constexpr const char* IDLE_GEM_ANIMATIONS[] = {"AnimIdleRed",   "AnimIdleOrange", "AnimIdleYellow",
                                                      "AnimIdleGreen", "AnimIdleBlue",   "AnimIdlePink"};
// Nothing loads these two: what they name lies in the pack above.
inline constexpr const char* GEM_SUB_MATCH_ANIMATIONS[] = {"AnimSpecElement", "AnimSplashSmallDots"};

enum Hero { CAT, GIRL, PIGS };
inline constexpr const char* HEROES_AND_SKILLS_ANIMATIONS[] = {"AnimPersAndSkill_1", "AnimPersAndSkill_2",
                                                               "AnimPersAndSkill_3"};

}
