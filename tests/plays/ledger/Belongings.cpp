/*
 * Turns a save into a flat map of names and counts, subtracts one such map from another and prints
 * it, so that an expected change can be written as a short list. The other half puts fixed
 * belongings into an existing save: the veteran's, and on top of those the newcomer's. The names
 * built here, such as "booster 2", are the ones that the table of deeds must use.
 */
#include "plays/ledger/Belongings.h"

#include "core/utils/ObjectUtil.h"

#include <nlohmann/json.hpp>

using ObjectUtil::integer, ObjectUtil::text, ObjectUtil::valueOf;

// Things that are there or not count as 1 or 0. A stock with booster_id 2 and amount 4 becomes
// "booster 2" with 4; if an id came twice, the later amount would replace the earlier.
Sums belongingsIn(const Json& save) {
    const Json& profile = valueOf(save, "profile");
    Sums sums = {{"coins", integer(profile, "coins")},
                 {"lives", integer(profile, "life")},
                 {"level", integer(profile, "level")},
                 {"VIP", integer(profile, "vip_type")},
                 {"endless lives", ObjectUtil::isTrue(valueOf(profile, "infinite_life_expires"))},
                 {"wins", static_cast<int>(valueOf(save, "user_levels").size())},
                 {"turns", integer(save, "owed_spins")},
                 {"prizes", valueOf(save, "wheel_prize").is_object()},
                 {"starter packs", ObjectUtil::isTrue(valueOf(save, "starter_pack"))}};
    for (const Json& stock : valueOf(save, "user_boosters"))
        sums["booster " + text(stock, "booster_id")] = integer(stock, "amount");
    for (const Json& hero : valueOf(save, "heroes"))
        sums["hero " + text(hero, "id")] = integer(hero, "level");
    for (const Json& chest : valueOf(save, "open_chests"))
        sums["chest " + text(chest, "location")] = 1;
    for (const auto& [id, count] : valueOf(save, "resources").items())
        sums["resource " + id] = ObjectUtil::toInteger(count);
    for (const auto& [id, charge] : valueOf(save, "color_skills").items())
        sums["skill " + id] = ObjectUtil::toInteger(charge);
    for (const auto& [level, power] : valueOf(save, "boss_power").items())
        sums["power in " + level] = ObjectUtil::toInteger(power);
    // An amount of 0 and a missing entry must give equal sums.
    std::erase_if(sums, [](const auto& sum) { return sum.second == 0; });
    return sums;
}

Sums difference(const Sums& before, const Sums& after) {
    Sums grown = after;
    // A name that is missing afterwards starts at 0 here, so one bow before and none after gives
    // "booster 1" with -1.
    for (const auto& [name, count] : before)
        grown[name] -= count;
    std::erase_if(grown, [](const auto& sum) { return sum.second == 0; });
    return grown;
}

std::string asText(const Sums& sums) {
    std::string text;
    for (const auto& [name, count] : sums)
        text += (text.empty() ? "" : ", ") + name + " " + std::to_string(count);
    return text.empty() ? "nothing" : text;
}

void makeVeteran(Json& save) {
    save["profile"].update({{"level", 12},
                            {"coins", 1000},
                            {"life", ALL_LIVES},
                            {"max_life", ALL_LIVES},
                            {"life_time", 0},
                            {"reserved_life", 0},
                            {"vip_type", 0},
                            {"vip_expires", 0},
                            {"infinite_life_expires", 0},
                            {"paid", 0}});
    save["user_levels"] = Json::array();
    // Wins in levels 1 to 11 fit the profile's level 12.
    for (int won = 1; won < 12; ++won)
        save["user_levels"].push_back({{"level", won}, {"score", 3000}, {"stars", 1}});
    save["user_boosters"] = Json::array();
    for (const char* id : {"1", "2", "3"})
        save["user_boosters"].push_back({{"booster_id", id}, {"amount", 4}});
    for (Json& hero : save["heroes"])
        hero["level"] = "1";
    // Each of these keys is replaced whole, whereas the profile above keeps the fields that aren't
    // named.
    save.update({{"resources", {{"1", 20}, {"2", 20}, {"3", 20}, {"6", 20}}},
                 {"color_skills", {{"1", 0}, {"2", 0}, {"3", 0}, {"4", 0}, {"5", 0}, {"6", 0}}},
                 {"boss_power", {{"5", 20}}},
                 {"store_orders", Json::array({"first_login_coins"})},
                 {"open_chests", Json::array()},
                 {"owed_spins", 0},
                 {"wheel_prize", false},
                 {"starter_pack", 0}});
}

// Lives and heroes stay as the veteran has them, so they don't show in the difference between the
// two.
void makeNewcomer(Json& save) {
    makeVeteran(save);
    save["profile"].update({{"level", 1}, {"coins", 0}});
    for (const char* list : {"user_levels", "user_boosters"})
        save[list] = Json::array();
    for (const char* counts : {"resources", "boss_power"})
        for (Json& count : save[counts])
            count = 0;
}
