#include "server/SaveChange.h"

#include "core/utils/ObjectUtil.h"
#include "server/SaveSections.h"
#include "server/offline/SaveEditor.h"

#include <nlohmann/json.hpp>

#include <climits>
#include <set>

namespace saveChange {

namespace {

using namespace saveSections;
using ObjectUtil::integer, ObjectUtil::valueOf;

// Parts of the profile that grow and shrink, and those that a deed sets.
constexpr const char *COUNTS[] = {"coins", "life", "reserved_life", "paid"},
                     *VALUES[] = {"max_life", "vip_type", "vip_expires", "infinite_life_expires"};
// When each of these ends, and how long the longest lasts that a player can get. Two devices may have got
// one; the longer one counts, unless 0 says that it is gone.
constexpr int64_t HOUR = 3600, DAY = 24 * HOUR;
constexpr struct {
    const char *kind, *end;
    int64_t longest;
} TICKETS[] = {{"vip_type", "vip_expires", 30 * DAY},
               {"infinite_life_expires", "infinite_life_expires", 2 * HOUR}};
// Lists of records, with the key that tells them apart.
constexpr std::pair<const char*, const char*> LISTS[] = {
    {HEROES, "id"}, {USER_BOOSTERS, "booster_id"}, {OPEN_CHESTS, "location"}, {USER_LEVELS, "level"}};
// Charges by their ids. One that was used up is 0.
constexpr const char* CHARGES[] = {COLOR_SKILLS, BOSS_POWER};
// What a deed replaces as a whole; false stands for what is gone.
constexpr const char* SINGLE[] = {STARTER_PACK, WHEEL_PRIZE};
// What a player begins with comes as whole sections, for a save that lacks them.
constexpr const char* FIRST = "first";

void addCount(Json& record, const std::string& key, int64_t count) {
    record[key] = std::clamp<int64_t>(int64_t{integer(record, key)} + count, INT_MIN, INT_MAX);
}

const Json& recordOf(const Json& records, const char* key, const Json& wanted) {
    static const Json NONE;
    for (const Json& record : records)
        if (ObjectUtil::text(record, key) == ObjectUtil::text(wanted, key))
            return record;
    return NONE;
}

Json profileBetween(const Json& before, const Json& after) {
    Json change = Json::object();
    for (const char* key : COUNTS)
        if (const int64_t grown = int64_t{integer(after, key)} - integer(before, key); grown != 0)
            change[key] = grown;
    for (const char* key : VALUES)
        if (after.contains(key) && (before.contains(key) ? before[key] != after[key] : after[key] != 0))
            change[key] = after[key];
    if (integer(after, "level") > integer(before, "level"))
        change["level"] = after["level"];
    return change;
}

Json countsBetween(const Json& before, const Json& after) {
    Json change = Json::object();
    for (const auto& [key, count] : after.items())
        if (const int64_t grown = int64_t{ObjectUtil::toInteger(count)} - integer(before, key); grown != 0)
            change[key] = grown;
    return change;
}

Json listBetween(std::string_view section, const char* key, const Json& before, const Json& after) {
    Json change = Json::array();
    size_t place = 0; // most records stand where they stood, so a long list is not searched for each
    for (const Json& record : after) {
        const size_t here = place++;
        if (before.is_array() && here < before.size() && before[here] == record)
            continue;
        const Json& known = recordOf(before, key, record);
        if (known == record)
            continue;
        change.push_back(record);
        if (section == USER_BOOSTERS)
            change.back()["amount"] = int64_t{integer(record, "amount")} - integer(known, "amount");
    }
    return change;
}

int64_t moment(const Json& profile, const char* key) {
    return JsonReader(profile, PROFILE).longInteger(key, int64_t{0});
}

void addProfile(Json change, Json& profile) {
    for (const auto& [kind, end, longest] : TICKETS)
        if (const int64_t told = moment(change, end); told > 0 && told < moment(profile, end)) {
            change.erase(kind);
            change.erase(end);
        }
    for (const auto& [key, value] : change.items())
        if (std::ranges::find(COUNTS, key) != std::end(COUNTS))
            addCount(profile, key, ObjectUtil::toInteger(value));
        else if (key == "level")
            profile[key] = std::max(integer(profile, key), ObjectUtil::toInteger(value));
        else if (std::ranges::find(VALUES, key) != std::end(VALUES))
            profile[key] = value;
}

void addRecord(std::string_view section, const char* key, const Json& record, Json& records) {
    if (!record.is_object())
        return;
    const auto known = std::ranges::find_if(records, [&](const Json& other) {
        return ObjectUtil::text(other, key) == ObjectUtil::text(record, key);
    });
    if (known == records.end())
        records.push_back(record);
    else if (section == USER_BOOSTERS)
        addCount(*known, "amount", integer(record, "amount"));
    else if (section == USER_LEVELS)
        addLevels(records, Json::array({record}));
    else if (section != HEROES)
        *known = record;
    else if (integer(*known, "level") < integer(record, "level"))
        (*known)["level"] = record["level"];
}

// What each player gets only once.
void addOrders(const Json& more, Json& orders) {
    std::set<Json> known(orders.begin(), orders.end());
    for (const Json& order : more)
        if (known.insert(order).second)
            orders.push_back(order);
}

void add(const Json& change, Json& to) {
    if (const Json& profile = valueOf(change, PROFILE); profile.is_object())
        addProfile(profile, object(to, PROFILE));
    for (const auto& [id, count] : valueOf(change, RESOURCES).items())
        addCount(object(to, RESOURCES), id, ObjectUtil::toInteger(count));
    for (const char* section : CHARGES)
        for (const auto& [id, charge] : valueOf(change, section).items())
            object(to, section)[id] = charge;
    for (const auto& [section, key] : LISTS)
        for (const Json& record : valueOf(change, section))
            addRecord(section, key, record, list(to, section));
    for (const char* section : SINGLE)
        if (change.contains(section))
            to[section] = change[section];
    if (change.contains(OWED_SPINS))
        addCount(to, OWED_SPINS, integer(change, OWED_SPINS));
    if (change.contains(STORE_ORDERS))
        addOrders(change[STORE_ORDERS], list(to, STORE_ORDERS));
}

// Else a phone whose clock was set ahead while it had no network would have got a ticket for years.
void limitTickets(Json& change, const Json& save, int64_t now) {
    for (const auto& [kind, end, longest] : TICKETS)
        if (const int64_t last = std::max(now, moment(valueOf(save, PROFILE), end)) + longest;
            moment(valueOf(change, PROFILE), end) > last)
            change[PROFILE][end] = last;
}

int64_t timeOf(const Json& entry) {
    return std::clamp<int64_t>(JsonReader(entry, "an entry").longInteger("time", int64_t{0}), 0, LAST_MOMENT);
}

// Counts lives as of that time. Nothing is bought through it, so it knows no prices.
SaveEditor editorAt(int64_t time, Json& save, int lifeRecover) {
    static const Json NO_ITEMS = Json::array();
    return {save, {time, lifeRecover, NO_ITEMS}};
}

// Another device may tell in the morning which lives it lost in the evening. Where the player has lost others
// since, the first ones came back one after the other, and only those count that were still missing when the
// others began to go. `allBack` goes on from entry to entry: it is when all that were lost so far are back.
void countMissing(Json& entry, const Json& profile, int64_t& allBack, int lifeRecover) {
    const char* refill = profile.contains("refill_time") ? "refill_time" : "last_life_time";
    const int64_t time = timeOf(entry), recover = std::max(1, lifeRecover), began = moment(profile, refill);
    Json& change = entry["change"];
    if (time >= began || !valueOf(change, PROFILE).contains("life"))
        return;
    const auto missing = [&] { return std::max<int64_t>(0, (allBack - began + recover - 1) / recover); };
    const int64_t before = missing();
    allBack = std::max(time, std::max(allBack, time) - integer(change[PROFILE], "life") * recover);
    change[PROFILE]["life"] = before - missing();
}

// Another device has done what can be done only once: raised a hero, opened a chest, turned the wheel that
// was paid for, taken its prize. `mayBeSkipped` tells for which changes this can be true.
bool isDoneAlready(const Json& change, const Json& save) {
    for (const Json& hero : valueOf(change, HEROES))
        if (const Json& known = recordOf(valueOf(save, HEROES), "id", hero);
            known.is_object() && integer(known, "level") >= integer(hero, "level"))
            return true;
    for (const Json& chest : valueOf(change, OPEN_CHESTS))
        if (const Json& known = recordOf(valueOf(save, OPEN_CHESTS), "location", chest);
            known.is_object() && integer(known, "timeout") != 0)
            return true;
    const bool isTurnUsed = integer(change, OWED_SPINS) < 0 && integer(save, OWED_SPINS) <= 0;
    return isTurnUsed ||
           (valueOf(change, WHEEL_PRIZE) == Json(false) && !valueOf(save, WHEEL_PRIZE).is_object());
}

// No count is below 0, and there are never more lives than the player can have.
void putRight(Json& save) {
    Json& profile = object(save, PROFILE);
    for (const char* key : COUNTS)
        if (integer(profile, key) < 0)
            profile[key] = 0;
    if (profile.contains("max_life"))
        profile["life"] = std::min(integer(profile, "life"), integer(profile, "max_life"));
    for (Json& count : object(save, RESOURCES))
        count = std::max(0, ObjectUtil::toInteger(count));
    for (Json& record : list(save, USER_BOOSTERS))
        if (record.is_object())
            record["amount"] = std::max(0, integer(record, "amount"));
    if (integer(save, OWED_SPINS) < 0)
        save[OWED_SPINS] = 0;
}

}

Json between(const Json& before, const Json& after) {
    Json change = {{PROFILE, profileBetween(valueOf(before, PROFILE), valueOf(after, PROFILE))}};
    if (before.contains(RESOURCES))
        change[RESOURCES] = countsBetween(before[RESOURCES], valueOf(after, RESOURCES));
    for (const char* section : CHARGES)
        for (const auto& [id, charge] : valueOf(after, section).items())
            if (valueOf(valueOf(before, section), id) != charge)
                change[section][id] = charge;
    for (const auto& [section, key] : LISTS)
        if (before.contains(section) || section != std::string_view(HEROES))
            change[section] = listBetween(section, key, valueOf(before, section), valueOf(after, section));
    for (const char* section : {HEROES, RESOURCES})
        if (!before.contains(section) && after.contains(section))
            change[FIRST][section] = after[section];
    for (const char* section : SINGLE)
        if (valueOf(before, section) != valueOf(after, section))
            change[section] = after.contains(section) ? after[section] : Json(false);
    if (const int grown = integer(after, OWED_SPINS) - integer(before, OWED_SPINS); grown != 0)
        change[OWED_SPINS] = grown;
    if (const Json &orders = valueOf(after, STORE_ORDERS), &known = valueOf(before, STORE_ORDERS);
        orders != known)
        std::ranges::copy_if(orders, std::back_inserter(list(change, STORE_ORDERS)), [&](const Json& order) {
            return std::ranges::find(known, order) == known.end();
        });

    for (auto section = change.begin(); section != change.end();)
        section = section->is_structured() && section->empty() ? change.erase(section) : std::next(section);
    return change;
}

Json takeBelongings(Json& save) {
    const Json before = save;
    const auto take = [](Json& count) {
        if (ObjectUtil::toInteger(count) != 0)
            count = 0;
    };
    Json& profile = object(save, PROFILE);
    for (const char* key : {"coins", "reserved_life", "vip_type", "vip_expires", "infinite_life_expires"})
        if (moment(profile, key) != 0)
            profile[key] = 0;
    for (const char* section : {RESOURCES, BOSS_POWER})
        for (Json& count : object(save, section))
            take(count);
    for (Json& stock : list(save, USER_BOOSTERS))
        if (stock.is_object())
            take(stock["amount"]);
    if (save.contains(OWED_SPINS))
        take(save[OWED_SPINS]);
    if (valueOf(save, WHEEL_PRIZE).is_object())
        save[WHEEL_PRIZE] = false;
    if (between(save, before).empty() && valueOf(save, USER_LEVELS).empty())
        return Json::object();
    for (Json& charge : object(save, COLOR_SKILLS))
        take(charge);

    // The lives are no belongings: everybody has their own.
    const Json nothing = {
        {PROFILE, {{"life", integer(profile, "life")}, {"max_life", valueOf(profile, "max_life")}}},
        {HEROES, Json::array()},
        {RESOURCES, Json::object()}};
    return between(nothing, before);
}

void postpone(Json& change, int64_t seconds) {
    if (!valueOf(change, PROFILE).is_object())
        return;
    Json& profile = change[PROFILE];
    for (const auto& [kind, end, longest] : TICKETS)
        if (const int64_t known = moment(profile, end); known > 0)
            profile[end] = known + seconds;
}

bool mayBeSkipped(const Json& change) {
    return change.contains(HEROES) || change.contains(OPEN_CHESTS) || change.contains(WHEEL_PRIZE) ||
           integer(change, OWED_SPINS) < 0;
}

Json together(Json first, const Json& second) {
    Json sections = valueOf(second, FIRST);
    if (sections.is_object()) {
        sections.update(object(first, FIRST));
        first[FIRST] = sections;
    }
    add(second, first);
    return first;
}

void apply(const Json& entry, Json& save, int lifeRecover) {
    if (const std::string once = ObjectUtil::text(entry, "once"); !once.empty()) {
        Json& orders = list(save, STORE_ORDERS);
        if (std::ranges::find(orders, Json(once)) != orders.end())
            return;
        orders.push_back(once);
    }
    const int64_t time = timeOf(entry);
    SaveEditor editor = editorAt(time, save, lifeRecover);
    // Lives that came back later than this deed are counted by whoever looks at the save later.
    if (const int64_t next = moment(editor.profile(), "life_time"); next > 0 && next <= time)
        editor.countLives();
    const Json& change = valueOf(entry, "change");
    for (const auto& [section, value] : valueOf(change, FIRST).items())
        if (!save.contains(section))
            save[section] = value;
    add(change, save);
    const int lives = integer(editor.profile(), "life");
    putRight(save);
    editor.addLives(std::max(0, lives - integer(editor.profile(), "life"))); // those that had no room
    // An older version's entry may join several lost lives, and tells how soon after it the next one comes.
    const int left = integer(change, LIFE_RECOVER);
    editorAt(left > 0 ? time - std::max(0, lifeRecover - left) : time, save, lifeRecover).startRefill();
}

void applyUnseen(Json entries, Json& seen, Json& save, int64_t now, int lifeRecover) {
    int64_t allBack = 0, latest = now;
    for (const Json& entry : entries)
        latest = std::max(latest, timeOf(entry));
    for (Json& entry : entries) {
        const std::string number = ObjectUtil::text(entry, "number");
        if (number.empty() || std::ranges::find(seen, Json(number)) != seen.end())
            continue;
        limitTickets(entry["change"], save, now);
        if (timeOf(entry) > now) // by a clock that was ahead, and lives came back between its deeds
            entry["time"] = timeOf(entry) - (latest - now);
        countMissing(entry, valueOf(save, PROFILE), allBack, lifeRecover);
        if (entry.contains("once") || !isDoneAlready(entry["change"], save))
            apply(entry, save, lifeRecover);
        remember(seen, number);
    }
    save.erase(LIFE_RECOVER); // seconds from now, and the save may be told much later
}

void remember(Json& seen, const std::string& number) {
    constexpr size_t REMEMBERED = 1000;
    seen.push_back(number);
    if (seen.size() > REMEMBERED)
        seen.erase(0);
}

}
