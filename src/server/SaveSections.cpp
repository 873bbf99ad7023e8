/*
 * Checks, repairs and merges the sections of the server's answers and of saves. An answer goes
 * through refuseWrong first, which brings odd but readable forms into the usual one and erases
 * what is still wrong, so that copyKept can take over the rest unchecked. A section is refused as
 * a whole, but a profile loses only its wrong values, and the save then keeps its own for them.
 * Lists of won levels are merged by level and score, and the level that is open follows from the
 * wins.
 */
#include "server/SaveSections.h"

#include "core/Log.h"
#include "core/utils/ObjectUtil.h"

#include <cmath>
#include <nlohmann/json.hpp>

namespace saveSections {

namespace {

constexpr const char* LOG = "saveSections";

// copyKept carries over only what is listed here, and eraseKept removes the same sections. A new
// section that has to outlive the answer must be added, and needs its check in isRight.
constexpr const char* KEPT[] = {PROFILE,     USER_LEVELS,     USER_BOOSTERS, HEROES,       COLOR_SKILLS,
                                RESOURCES,   CHESTS,          BRANCHES,      OPEN_CHESTS,  LIFE_RECOVER,
                                "time",      PREFAIL_REQUEST, PREFAIL_VIDEO, STARTER_PACK, STORE_ORDERS,
                                WHEEL_PRIZE, OWED_SPINS,      BOSS_POWER};

// Of a profile: moments.
constexpr std::string_view TIMES[] = {"life_time",   "last_life_time",        "refill_time", "register",
                                      "vip_expires", "infinite_life_expires", "last_visit"};

bool isTime(std::string_view key) {
    return key == "time" || key == LIFE_RECOVER || std::ranges::find(TIMES, key) != std::end(TIMES);
}

// Some servers count fractions of a second.
void roundDown(Json& section, const std::string& key) {
    // Below this bound a double holds whole numbers exactly and the cast to int64_t can't
    // overflow. 1700000000.9 becomes 1700000000, and -0.5 becomes -1, which checkTimes then
    // refuses. What can't be read as a number stays as it is for that check.
    constexpr double MOST = 1e15;
    const JsonReader reader(section, "");
    if (const double seconds = reader.number(key); reader.ok() && std::abs(seconds) < MOST)
        section[key] = static_cast<int64_t>(std::floor(seconds));
}

// Moments, and seconds between them.
void checkTimes(const JsonReader& section, std::initializer_list<const char*> keys) {
    for (const char* key : keys)
        if (int64_t time = section.longInteger(key, int64_t{0}); time < 0 || time > LAST_MOMENT)
            section.refuse(key, "a time");
}

// Whether the profile's value of this key can be read. A key that nobody reads may hold anything.
void checkProfileValue(const JsonReader& profile, const std::string& key) {
    constexpr std::string_view COUNTS[] = {"level", "coins", "life", "reserved_life", "paid", "vip_type"};
    if (std::ranges::find(COUNTS, key) != std::end(COUNTS)) {
        if (profile.integer(key) < 0)
            profile.refuse(key, "0 or more");
    } else if (key == "max_life") {
        if (profile.integer(key) < 1)
            profile.refuse(key, "1 or more");
    } else if (key == "jammed") {
        // The result isn't needed: reading a value of the wrong kind is what makes the reader's
        // ok() false.
        profile.flag(key);
    } else if (key == "ab_session") {
        profile.text(key);
    } else if (isTime(key)) {
        checkTimes(profile, {key.c_str()});
    }
}

void checkCounts(const JsonReader& counts) {
    for (auto& [key, count] : counts.members())
        if (count.integer() < 0)
            counts.refuse(key, "0 or more");
}

// Each record has these whole numbers.
void checkRecords(const JsonReader& document, const std::string& key,
                  std::initializer_list<const char*> numbers) {
    // One bad record is enough to refuse the whole list, since isRight asks the document as a
    // whole.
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
        // Only the shape counts here; refuseWrongValues looks at the values one by one later.
        document.object(key);
    } else if (key == USER_LEVELS) {
        for (const JsonReader& record : document.list(key)) {
            record.integer("score");
            if (record.integer("level") < 0)
                record.refuse("level", "0 or more");
        }
    } else if (key == OWED_SPINS || key == "updated_color_skill") {
        if (document.integer(key) < 0)
            document.refuse(key, "0 or more");
    } else if (key == COLOR_SKILLS || key == RESOURCES || key == BRANCHES || key == BOSS_POWER) {
        checkCounts(document.object(key));
    } else if (key == CHESTS) {
        checkChests(document.object(key));
    } else if (key == STARTER_PACK) {
        document.flag(key);
    } else if (key == PREFAIL_REQUEST || key == PREFAIL_VIDEO) {
        // The key must exist, as a const Json can't be asked for a missing one this way.
        // refuseWrong passes only keys that it has just found.
        if (data[key].is_structured())
            document.refuse(key, "a single value");
    } else if (key == HEROES) {
        checkRecords(document, key, {"id", "level"});
        // A player without heroes is refused, while an empty list of boosters is fine.
        if (document.list(key).empty())
            document.refuse(key, "at least one hero");
    } else if (key == USER_BOOSTERS) {
        checkRecords(document, key, {"booster_id", "amount"});
    } else if (key == OPEN_CHESTS || key == STORE_ORDERS) {
        document.list(key);
    } else if (isTime(key)) {
        checkTimes(document, {key.c_str()});
    }
    if (!document.ok())
        Log::error(LOG, "SaveSections", "refused:", document.problem());
    return document.ok();
}

}

void refuseWrongValues(Json& profile, std::string_view source) {
    for (auto member = profile.begin(); member != profile.end();) {
        // Null and empty text count as missing and go without a line in the log.
        const bool isMissing = member->is_null() || *member == "";
        if (!isMissing && isTime(member.key()))
            roundDown(profile, member.key());
        // A new reader for each value, so that one failure doesn't refuse the values after it. It
        // comes after the rounding, which changes the profile.
        const JsonReader reader(profile, source);
        if (!isMissing)
            checkProfileValue(reader, member.key());
        if (!reader.ok())
            Log::error(LOG, "SaveSections", "refused:", reader.problem());
        // erase returns the member after the erased one; stepping on from an erased member would
        // be undefined.
        member = isMissing || !reader.ok() ? profile.erase(member) : std::next(member);
    }
}

void refuseWrong(Json& data, std::string_view source) {
    // Collected first and erased after the loop, since erasing a section while the loop stands on
    // it would break the iteration.
    std::vector<std::string> wrong;
    for (auto& [key, section] : data.items()) {
        if (section.is_null() && std::ranges::find(KEPT, key) != std::end(KEPT)) {
            wrong.push_back(key);
            continue;
        }
        bool isObject = key == PROFILE || key == COLOR_SKILLS || key == RESOURCES || key == CHESTS ||
                        key == BRANCHES || key == BOSS_POWER;
        if (isObject && section.is_array() && section.empty()) // how some servers write an empty object
            section = Json::object();
        // Before isRight, whose checkTimes reads whole numbers and would refuse a fraction. The
        // key exists already, so this adds no member during the loop.
        if (isTime(key))
            roundDown(data, key);
        // The keys are dropped: {"a": {"id": 7, "level": 2}} becomes [{"id": 7, "level": 2}].
        if (key == HEROES && section.is_object()) // and some give each record a key
            section = std::vector<Json>(section.begin(), section.end());
        if (!isRight(data, key, source))
            wrong.push_back(key);
        else if (key == PROFILE)
            refuseWrongValues(section, source);
    }
    for (const std::string& key : wrong)
        data.erase(key);
}

Json& object(Json& save, std::string_view key) {
    // Asking for a missing key adds it as null, which the next step turns into an object. The
    // reference points into the save, so changes through it are changes of the save.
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
        // Merged value by value: {"coins": 5} put over {"coins": 3, "level": 9} gives 5 coins and
        // still level 9. Other sections are replaced whole.
        if (section != from.end() && key == PROFILE)
            object(to, PROFILE).update(*section);
        else if (section != from.end())
            to[key] = *section;
    }
}

void eraseKept(Json& data) {
    for (const char* key : KEPT)
        data.erase(key);
}

void addLevels(Json& levels, const Json& others) {
    std::map<int, size_t> places;
    for (size_t place = 0; place < levels.size(); ++place)
        places.emplace(ObjectUtil::integer(levels[place], "level"), place);
    for (const Json& record : others) {
        // The size before push_back is the place that a new record gets, so a level which comes
        // twice in `others` is found the second time. With 5:100 (level:score) known, adding 5:80,
        // 6:40 and 6:60 leaves 5:100 and 6:60. An equal score keeps the old record.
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
    // Against a known 5:100 (level:score), 5:100 goes and 5:120 stays, as the better score is
    // still news.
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

static int levelAfterAll(const Json& levels) {
    // Stays 0 for an empty list or wins beside the main map alone, so a caller that takes the
    // greater level keeps its own. Wins of 14 and 10003 give 15.
    int level = 0;
    for (const Json& win : levels)
        level = std::max(level, levelAfter(ObjectUtil::integer(win, "level")));
    return level;
}

void addWins(Json& save, const Json& levels) {
    Json& profile = object(save, PROFILE);
    // Winning an old level again doesn't lower it: at level 20, a win of level 7 gives 8, and 20
    // stays.
    profile["level"] = std::max(ObjectUtil::integer(profile, "level"), levelAfterAll(levels));
    addLevels(list(save, USER_LEVELS), levels);
}

}
