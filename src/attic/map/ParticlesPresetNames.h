// The names by which a burst is asked for. They must match letter for letter, odd spellings included.
#pragma once

#include <string_view>

// Holds the keys that createParticles passes on to ParticlesPreset::find; a key that finds nothing
// ends in a log entry and no burst. A constant's name is no guide to its text: FLASH_GREEN is
// "smokeGreem" and GROUP_STARS_2 is "proupStars2", so use the constants rather than typing the
// text. FullMapPoint does spell out "ConvertMovesToScore", so a change to that key has to be made
// there too. The last key begins with the Cyrillic letter U+0441, which looks like a Latin c but
// does not equal it, and the escape keeps that visible.
struct ParticlesPresetNames {
    // clang-format off
    static constexpr std::string_view
        BOOSTER_CURSOR_DUST = "BoosterCursorDust", SEEDS_SALE_DUST = "SeedsSaleDust",
        BOOSTER_CURSOR_FISH = "BoosterCursorFish", BOOSTER_PICK_HIT = "BoosterPickHit",
        LOCUST_TRAIN = "LocustTrain", MISTY_TRAIN = "MistyTrain", GREEN_MISTY_TRAIN = "GreenMistyTrain",
        BLUE_MISTY_TRAIN = "BlueMistyTrain", BLUE_SEEDS_BOOM = "BlueSeedsBoom",
        GET_PROGRESS_STAR_IN_GAME = "GetProgressStarInGame",
        GET_PROGRESS_STAR_IN_RESULT = "GetProgressStarInResult",
        PROGRESS_STAR_RESULT_MIST = "ProgressStarResultMist", CONVERT_MOVES_TO_SCORE = "ConvertMovesToScore",
        MAGIC_DIALOG = "MagicDialog", SAND_WORM_CREEPING_SOIL = "SandWormCreepingSoil",
        SAND_WORM_CREEPING_DUST = "SandWormCreepingDust", WEB_DUST = "WebDust",
        STARFALL_BLUE = "StarfallBlue", STARFALL_GREEN = "StarfallGreen", STARFALL_ORANGE = "StarfallOrange",
        STARFALL_RED = "StarfallRed", STARFALL_MAGENTA = "StarfallMagenta",
        STARFALL_YELLOW = "StarfallYellow", SNOWBALL_SPARKS = "SnowballSparks",
        SNOWBALL_TAIL = "SnowballTail", DESTRUCTION_ICE = "destructionIce",
        DESTRUCTION_SNOWBALL = "destructionSnowball", PRECIOUS_BOOSTER_SMOKE = "preciousBoosterSmoke",
        PRECIOUS_STARS_SPLASH = "preciousStarsSplash", PRECIOUS_STAR = "preciousStar",
        GOLD_SHINE_STAR = "goldShineStar", PRECIOUS_STAR_UNBALANCED = "preciousStarUnbalanced",
        WAND_STARS = "wandStars", BOOSTER_UNLOCK_FIREWORK = "boosterUnlockFirework",
        PRAISE_WORD_STARS = "praizeWordStars", PRECIOUS_STARS_COLLECT_ALL = "preciousStarsCollectAll",
        WHEEL_FORTUNE_KICK = "setParamsWheelFortuneKick", TEST_1_PARTICLE = "test1Particle",
        TEST_16_PARTICLES = "test16Particles", DESTROY_BALL = "setParamsDestroyBall",
        DESTROY_T_BOMB = "setParamsDestroyTBomb", HOLIDAY_EFFECT = "setParamsHolydayEffect",
        BACKLIGHT_EFFECT = "setParamsBacklightEffect", GROUP_STARS = "setParamsToGroupStars",
        SWAMP_MIST = "swampMist", SWAMP_PARTICLES = "swampParticles", FLASH_RED = "smokeRed",
        FLASH_GREEN = "smokeGreem", SHARDS_GREEN_1 = "shardsGreen_1", SHARDS_GREEN_2 = "shardsGreen_2",
        SHARDS_RED_1 = "shardsRed_1", SHARDS_RED_2 = "shardsRed_2",
        NUCLEAR_EXPLOSION_GREEN = "nuclearExplosionGreen", NUCLEAR_EXPLOSION_RED = "nuclearExplosionRed",
        BULLET_HIT = "bulletHit", RED_SPRAY = "redSpray", GREEN_SPRAY = "greenSpray",
        BLUE_RIBBON = "blueRibbon", TINSEL_RIGHT = "tinsel_r", TINSEL_LEFT = "tinsel_l",
        GROUP_STARS_2 = "proupStars2", WOOD_SLIVER_BIG = "woodSliverBig",
        WOOD_SLIVER_SMALL = "woodSliverSmall", RAINBOW = "rainbow", BAD_CLOUD = "bad_cloud",
        RAINBOW_SPLASH = "rainbow_splash", BAD_CLOUD_SPLASH = "bad_cloud_splash", GOO_SPLASH = "goo_splash",
        COLLECT_HIT_SPARKLES = "\u0441ollectHitSparkles";
    // clang-format on
};
