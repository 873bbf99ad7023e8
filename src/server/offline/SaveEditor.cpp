/*
 * Changes a save in place: a prize becomes coins, boosters, resources, lives or VIP, partly by way
 * of the shop's records. Lives rest on stored moments instead of a running timer: takeLife() and
 * startRefill() are separate steps, and countLives() later turns the time gone by into lives.
 * Refills are reckoned from now(), but endless lives and VIP from askedAt(), so for a request that
 * has waited setAskedAt() must come first.
 */
#include "server/offline/SaveEditor.h"

#include "core/utils/ObjectUtil.h"
#include "server/SaveSections.h"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <climits>

namespace {

constexpr const char *NEXT_LIFE = "life_time", *LAST_LIFE = "last_life_time", *REFILL = "refill_time",
                     *ENDLESS_LIVES = "infinite_life_expires";

// No count becomes negative or overflows, whatever is added.
void addCount(Json& record, const std::string& key, int64_t count) {
    record[key] = std::clamp<int64_t>(ObjectUtil::integer(record, key) + count, 0, INT_MAX);
}

// Gives the first match, or else a static null, so that the reference outlives the call and
// callers can test is_null().
template <class Test> const Json& findRecord(const Json& records, Test test) {
    static const Json NONE;
    const auto found = std::ranges::find_if(records, test);
    return found == records.end() ? NONE : *found;
}

}

Json& SaveEditor::profile() {
    return saveSections::object(_save, saveSections::PROFILE);
}

int64_t SaveEditor::moment(const char* key) {
    return JsonReader(profile(), saveSections::PROFILE).longInteger(key, int64_t{0});
}

const Json& SaveEditor::shopItem(std::string_view type, int id) const {
    return findRecord(_rules.shopItems, [&](const Json& item) {
        return ObjectUtil::text(item, "type") == type && ObjectUtil::integer(item, "id") == id;
    });
}

const Json& SaveEditor::shopItem(std::string_view name) const {
    return findRecord(_rules.shopItems,
                      [&](const Json& item) { return ObjectUtil::text(item, "name") == name; });
}

Json SaveEditor::answerWith(std::initializer_list<const char*> sections) const {
    Json data = Json::object();
    for (const char* section : sections)
        if (const auto found = _save.find(section); found != _save.end())
            data[section] = *found;
    return {{"data", std::move(data)}};
}

// ---- Goods

void SaveEditor::addCoins(int64_t count) {
    addCount(profile(), "coins", count);
}

bool SaveEditor::addBoosters(int id, int count) {
    const Json& item = shopItem("booster", id);
    if (item.is_null())
        return false;
    Json& stock = saveSections::list(_save, saveSections::USER_BOOSTERS);
    const auto known = std::ranges::find_if(
        stock, [&](const Json& record) { return ObjectUtil::integer(record, "booster_id") == id; });
    if (known == stock.end())
        stock.push_back({{"booster_id", id}, {"amount", count}, {"name", ObjectUtil::text(item, "name")}});
    else
        addCount(*known, "amount", count);
    return true;
}

void SaveEditor::addResource(int id, int count) {
    addCount(saveSections::object(_save, "resources"), std::to_string(id), count);
}

void SaveEditor::addOwedSpins(int count) {
    addCount(_save, saveSections::OWED_SPINS, count);
}

void SaveEditor::addPrize(std::string_view type, int id, int count) {
    if (type == "coins")
        return addCoins(count);
    if (type == "resource")
        return addResource(id, count);
    if (type == "booster") {
        addBoosters(id, count);
        return;
    }
    // The other types are looked up in the shop, where the record's name decides what is given. A
    // name that fits none of the cases below gives nothing.
    const Json& item = shopItem(type, id);
    const std::string name = ObjectUtil::text(item, "name");
    const int seconds = ObjectUtil::integer(item, "duration");
    if (name == "add_life")
        fillLives();
    else if (name.starts_with("infinite_life"))
        addEndlessLives(seconds);
    else if (name.starts_with("vip_"))
        addVip(ObjectUtil::integer(item, "vip_type"), seconds);
}

// ---- Lives

int SaveEditor::missingLives() {
    return std::max(0, ObjectUtil::integer(profile(), "max_life") - ObjectUtil::integer(profile(), "life"));
}

// Lives above the maximum bring a last_life_time that lies ahead nearer. With one life missing,
// three given, 1800 seconds for each and that moment 5000 seconds ahead, the two left over move it
// to 1400 seconds ahead. The surplus must be reckoned before the lives are added.
void SaveEditor::addLives(int count) {
    // This one is told late, and would have come before the last of those that are back.
    if (const int64_t surplus = int64_t{count} - missingLives(); surplus > 0 && moment(LAST_LIFE) > now())
        profile()[LAST_LIFE] = std::max(now(), moment(LAST_LIFE) - surplus * _rules.lifeRecover);
    addCount(profile(), "life", std::min(count, missingLives()));
    if (missingLives() == 0)
        setNextLife(0);
}

void SaveEditor::fillLives() {
    addLives(missingLives());
}

void SaveEditor::addEndlessLives(int seconds) {
    // Terms overlap instead of adding up: with 600 seconds left, another 1800 end 1800 seconds
    // after askedAt(), not 2400.
    profile()[ENDLESS_LIVES] = std::max(moment(ENDLESS_LIVES), askedAt() + seconds);
    fillLives();
}

bool SaveEditor::takeLife() {
    if (moment(ENDLESS_LIVES) > askedAt())
        return true;
    if (ObjectUtil::integer(profile(), "life") <= 0)
        return false;
    addCount(profile(), "life", -1);
    return true;
}

void SaveEditor::startRefill() {
    if (moment(NEXT_LIFE) != 0)
        return;
    if (missingLives() == 0)
        return setNextLife(0);
    const int64_t last = moment(LAST_LIFE);
    if (now() > last) // else it is told late, and the same refill goes on
        profile()[REFILL] = now();
    // The wait runs from the last life if that lies ahead: at 1000, with the last life at 1300 and
    // 1800 seconds for each, it is 2100 seconds and ends at 3100.
    setNextLife(std::max<int64_t>(0, last - now()) + _rules.lifeRecover);
}

void SaveEditor::setNextLife(int64_t seconds) {
    // A plain 0 means that no life is awaited; now() in its place would read as a life that is
    // due.
    profile()[NEXT_LIFE] = seconds == 0 ? 0 : now() + seconds;
    _save[saveSections::LIFE_RECOVER] = seconds;
}

void SaveEditor::countLives() {
    for (const char* key : {LAST_LIFE, REFILL})
        if (moment(key) > now()) // by a clock that was ahead
            profile()[key] = now();
    if (moment(NEXT_LIFE) == 0)
        return;
    // It divides below, so it must not be 0.
    const int recover = std::max(1, _rules.lifeRecover);
    // A device whose clock was set back waits no longer than for any other life.
    int64_t left = std::min<int64_t>(moment(NEXT_LIFE) - now(), recover);
    if (left <= 0) {
        // One life is due at the awaited moment and one more for each full interval since. With
        // 1800 seconds for each and that moment 4000 seconds ago, three are back and the next
        // comes in 1400 seconds.
        const int64_t back = std::min<int64_t>(1 - left / recover, missingLives());
        addLives(static_cast<int>(back));
        left += back * recover;
    }
    profile()[LAST_LIFE] = now() + left - recover;
    setNextLife(missingLives() > 0 ? left : 0);
}

// ---- VIP

void SaveEditor::setVip(int type, int64_t seconds) {
    profile().update({{"vip_type", type}, {"vip_expires", askedAt() + seconds}});
}

int64_t SaveEditor::vipLeft() {
    return std::max<int64_t>(0, moment("vip_expires") - askedAt());
}

void SaveEditor::addVip(int type, int64_t seconds) {
    const int64_t left = vipLeft();
    // Time left is kept together with the higher type: one day of type 2 and three days of type 1
    // make four days of type 2. Once VIP has ended, the old type no longer counts.
    setVip(left > 0 ? std::max(type, ObjectUtil::integer(profile(), "vip_type")) : type, left + seconds);
}

void SaveEditor::addVipPrize() {
    const Json &prize = shopItem("vip_3"), &longest = shopItem("vip_30");
    if (prize.is_null())
        return;
    const int type = ObjectUtil::integer(profile(), "vip_type");
    const int64_t seconds = ObjectUtil::integer(prize, "duration"), left = vipLeft();
    if (longest.is_null() || type != ObjectUtil::integer(longest, "vip_type"))
        return setVip(ObjectUtil::integer(prize, "vip_type"), std::max(left, seconds));
    const int64_t most = ObjectUtil::integer(longest, "duration");
    // The limit stops the prize but doesn't shorten what the player has: with records of 3 and 30
    // days, 29 days left become 30, and 40 stay 40.
    setVip(type, std::max(left, std::min(left + seconds, most)));
}
