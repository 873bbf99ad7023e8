#include "server/SaveSections.h"

#include "core/Log.h"
#include "core/ObjectUtil.h"
#include "server/Timestamp.h"

#include <nlohmann/json.hpp>

namespace saveSections {

namespace {

constexpr const char* LOG = "saveSections";
constexpr const char* NEXT_LIFE = "life_time"; // in a profile: the moment it is there, or 0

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
    checkTimes(profile, {"register", "vip_expires", "infinite_life_expires", "last_visit"});
}

void checkCounts(const JsonReader& counts) {
    for (auto& [key, count] : counts.members())
        if (count.integer() < 0)
            counts.refuse(key, "0 or more");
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
    } else if (key == "color_skills" || key == "resources") {
        checkCounts(document.object(key));
    } else if (key == "heroes" || key == "user_boosters" || key == "open_chests") {
        document.list(key);
    } else if (key == "time" || key == "time_life_recover" || key == "infinite_life_expires") {
        checkTimes(document, {key.c_str()});
    }
    if (!document.ok())
        Log::error(LOG, "refused:", document.problem());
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
        bool isObject = key == PROFILE || key == "color_skills" || key == "resources";
        if (isObject && section.is_array() && section.empty()) // how some servers write an empty object
            section = Json::object();
        if (key == "heroes" && section.is_object()) // and some give each record a key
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

void setNextLife(Json& save, int seconds) {
    object(save, PROFILE)[NEXT_LIFE] = seconds == 0 ? 0 : Timestamp::time() + seconds;
    save["time_life_recover"] = seconds;
}

int64_t nextLife(const Json& save) {
    return JsonReader(ObjectUtil::getValueByKeys(save, {PROFILE}), PROFILE)
        .longInteger(NEXT_LIFE, int64_t{0});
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

Json merged(const Json& ours, const Json& theirs) {
    Json save = ours;
    Json& levels = list(save, USER_LEVELS);
    const Json& theirLevels = ObjectUtil::getValueByKeys(theirs, {USER_LEVELS});
    if (isFurther(theirs, ours)) {
        for (auto& [key, section] : theirs.items())
            if (key == PROFILE)
                object(save, PROFILE).update(section); // it may lack something
            else if (key != USER_LEVELS)
                save[key] = section;
    }
    addLevels(levels, theirLevels);
    return save;
}

}
