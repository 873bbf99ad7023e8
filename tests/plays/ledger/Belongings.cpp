#include "plays/ledger/Belongings.h"

#include "core/utils/ObjectUtil.h"

#include <nlohmann/json.hpp>

using ObjectUtil::integer, ObjectUtil::text, ObjectUtil::valueOf;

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
    std::erase_if(sums, [](const auto& sum) { return sum.second == 0; });
    return sums;
}

Sums difference(const Sums& before, const Sums& after) {
    Sums grown = after;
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
