#include "server/SaveSections.h"

#include "core/Log.h"
#include "core/utils/ObjectUtil.h"

#include <nlohmann/json.hpp>

namespace saveSections {

namespace {

constexpr const char* LOG = "saveSections";

constexpr const char* KEPT[] = {PROFILE,   USER_LEVELS,     USER_BOOSTERS, HEROES,      COLOR_SKILLS,
                                RESOURCES, CHESTS,          BRANCHES,      OPEN_CHESTS, LIFE_RECOVER,
                                "time",    PREFAIL_REQUEST, PREFAIL_VIDEO, STARTER_PACK};

// Moments, and seconds between them.
void checkTimes(const JsonReader& section, std::initializer_list<const char*> keys) {
    constexpr int64_t LAST = 100'000'000'000; // more than three thousand years
    for (const char* key : keys)
        if (int64_t time = section.longInteger(key, int64_t{0}); time < 0 || time > LAST)
            section.refuse(key, "a time");
}

void checkProfile(const JsonReader& profile) {
    for (const char* key : {"level", "coins", "life", "max_life", "reserved_life", "paid", "vip_type"})
        if (profile.integer(key, 0) < 0)
            profile.refuse(key, "0 or more");
    if (profile.integer("max_life", 1) < 1)
        profile.refuse("max_life", "1 or more");
    checkTimes(profile, {"life_time", "register", "vip_expires", "infinite_life_expires", "last_visit"});
}

void checkCounts(const JsonReader& counts) {
    for (auto& [key, count] : counts.members())
        if (count.integer() < 0)
            counts.refuse(key, "0 or more");
}

// Each record has these whole numbers.
void checkRecords(const JsonReader& document, const std::string& key,
                  std::initializer_list<const char*> numbers) {
    for (const JsonReader& record : document.list(key))
        for (const char* number : numbers)
            record.integer(number);
}

void checkChests(const JsonReader& chests) {
    for (auto& [location, chest] : chests.members()) {
        chest.integer("levelToUnlock");
        chest.object("drop");
    }
}

bool isRight(const Json& data, const std::string& key, std::string_view source) {
    JsonReader document(data, source);
    if (key == PROFILE) {
        checkProfile(document.object(key));
    } else if (key == USER_LEVELS) {
        for (const JsonReader& record : document.list(key)) {
            record.integer("score");
            if (record.integer("level") < 0)
                record.refuse("level", "0 or more");
        }
    } else if (key == COLOR_SKILLS || key == RESOURCES || key == BRANCHES) {
        checkCounts(document.object(key));
    } else if (key == CHESTS) {
        checkChests(document.object(key));
    } else if (key == STARTER_PACK) {
        document.flag(key);
    } else if (key == PREFAIL_REQUEST || key == PREFAIL_VIDEO) {
        if (data[key].is_structured())
            document.refuse(key, "a single value");
    } else if (key == HEROES) {
        checkRecords(document, key, {"id", "level"});
        if (document.list(key).empty())
            document.refuse(key, "at least one hero");
    } else if (key == USER_BOOSTERS) {
        checkRecords(document, key, {"booster_id", "amount"});
    } else if (key == OPEN_CHESTS || key == STORE_ORDERS) {
        document.list(key);
    } else if (key == "time" || key == LIFE_RECOVER || key == "infinite_life_expires") {
        checkTimes(document, {key.c_str()});
    }
    if (!document.ok())
        Log::error(LOG, "SaveSections", "refused:", document.problem());
    return document.ok();
}

bool isFurther(const Json& save, const Json& other) {
    auto progress = [](const Json& save) {
        return std::pair(ObjectUtil::toInteger(ObjectUtil::getValueByKeys(save, {PROFILE, "level"})),
                         ObjectUtil::getValueByKeys(save, {USER_LEVELS}).size());
    };
    return progress(save) > progress(other);
}

}

void refuseWrong(Json& data, std::string_view source) {
    std::vector<std::string> wrong;
    for (auto& [key, section] : data.items()) {
        bool isObject =
            key == PROFILE || key == COLOR_SKILLS || key == RESOURCES || key == CHESTS || key == BRANCHES;
        if (isObject && section.is_array() && section.empty()) // how some servers write an empty object
            section = Json::object();
        if (key == HEROES && section.is_object()) // and some give each record a key
            section = std::vector<Json>(section.begin(), section.end());
        if (!isRight(data, key, source))
            wrong.push_back(key);
    }
    for (const std::string& key : wrong)
        data.erase(key);
}

Json& object(Json& save, std::string_view key) {
    Json& section = save[std::string(key)];
    if (!section.is_object())
        section = Json::object();
    return section;
}

Json& list(Json& save, std::string_view key) {
    Json& section = save[std::string(key)];
    if (!section.is_array())
        section = Json::array();
    return section;
}

void copyKept(const Json& from, Json& to) {
    for (const std::string_view key : KEPT) {
        const auto section = from.find(key);
        if (section != from.end() && key == PROFILE)
            object(to, PROFILE).update(*section);
        else if (section != from.end())
            to[key] = *section;
    }
}

void addLevels(Json& levels, const Json& others) {
    std::map<int, size_t> places;
    for (size_t place = 0; place < levels.size(); ++place)
        places.emplace(ObjectUtil::integer(levels[place], "level"), place);
    for (const Json& record : others) {
        auto [known, isNew] = places.emplace(ObjectUtil::integer(record, "level"), levels.size());
        if (isNew)
            levels.push_back(record);
        else if (ObjectUtil::integer(record, "score") > ObjectUtil::integer(levels[known->second], "score"))
            levels[known->second] = record;
    }
}

void removeKnown(Json& levels, const Json& known) {
    std::map<int, int> scores;
    for (const Json& record : known)
        scores.emplace(ObjectUtil::integer(record, "level"), ObjectUtil::integer(record, "score"));
    Json unknown = Json::array();
    for (const Json& record : levels)
        if (auto found = scores.find(ObjectUtil::integer(record, "level"));
            found == scores.end() || found->second < ObjectUtil::integer(record, "score"))
            unknown.push_back(record);
    levels = std::move(unknown);
}

Json winOf(const Json& levelEnd) {
    return Json::array({{{"level", ObjectUtil::integer(levelEnd, "id")},
                         {"score", ObjectUtil::integer(levelEnd, "score")},
                         {"stars", ObjectUtil::integer(levelEnd, "stars")}}});
}

int levelAfterAll(const Json& levels) {
    int level = 0;
    for (const Json& win : levels)
        level = std::max(level, levelAfter(ObjectUtil::integer(win, "level")));
    return level;
}

void addWins(Json& save, const Json& levels) {
    Json& profile = object(save, PROFILE);
    profile["level"] = std::max(ObjectUtil::integer(profile, "level"), levelAfterAll(levels));
    addLevels(list(save, USER_LEVELS), levels);
}

void forgetUnsent(Json& save, const Json& levels, int coins) {
    removeKnown(list(save, UNSENT_LEVELS), levels);
    save[UNSENT_COINS] = std::max(0, ObjectUtil::integer(save, UNSENT_COINS) - coins);
}

Json merged(const Json& ours, const Json& theirs) {
    using ObjectUtil::integer, ObjectUtil::valueOf;
    Json save = ours;
    Json& orders = list(save, STORE_ORDERS);
    for (const Json& order : valueOf(theirs, STORE_ORDERS))
        if (std::ranges::find(orders, order) == orders.end())
            orders.push_back(order);

    if (isFurther(theirs, ours)) {
        copyKept(theirs, save);
        // Their coins lack those of the orders that they have not heard of.
        if (orders.size() > valueOf(theirs, STORE_ORDERS).size() &&
            valueOf(theirs, PROFILE).contains("coins"))
            save[PROFILE]["coins"] = int64_t{integer(save[PROFILE], "coins")} + integer(ours, UNSENT_COINS);
    }
    addLevels(list(save, USER_LEVELS), valueOf(ours, USER_LEVELS));
    addLevels(save[USER_LEVELS], valueOf(theirs, USER_LEVELS));
    return save;
}

}
