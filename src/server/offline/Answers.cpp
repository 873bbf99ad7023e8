/*
 * Plays the part of the game server on the local save. answer() looks the method up in a table and
 * runs its handler, which checks the request, changes the save through the SaveEditor and returns
 * either the changed sections or an error. carryOut() brings the save in line with what a real
 * server has done: it takes prizes from the server's data and leaves the rest to the same
 * handlers. Handlers that can refuse do so before they change anything, or put the save back.
 */
#include "server/offline/Answers.h"

#include "core/utils/ObjectUtil.h"
#include "server/SaleItemVO.h"
#include "server/SaveSections.h"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <sstream>

namespace offline {

namespace {

using namespace saveSections;
using ObjectUtil::integer, ObjectUtil::valueOf;

Json refusal(const char* why) {
    return {{"error", why}};
}

// Answers with these sections of the save and changes nothing.
template <const char* const&... SECTIONS> Json tell(const Json&, SaveEditor& save) {
    return save.answerWith({SECTIONS...});
}

// ---- The player

Json auth(const Json&, SaveEditor& save) {
    save.startRefill(); // a life may have gone with a level that never ended
    Json data = save.sections();
    // The time goes into the copy, so the save's own sections don't get it from here.
    data["time"] = save.now();
    return {{"data", std::move(data)}};
}

Json addLifeForVideo(const Json&, SaveEditor& save) {
    save.addLives(1);
    save.setNextLife(0);
    save.startRefill();
    return save.answerWith({PROFILE, LIFE_RECOVER});
}

// The letters lie on the server, and those that are known stay.
Json getMail(const Json&, SaveEditor&) {
    return {{"data", Json::object()}};
}

// ---- Levels

// The power that was bought against the level's villain is his to feel now.
void meetVillain(const Json& request, SaveEditor& save) {
    const std::string level = ObjectUtil::text(request, "id");
    // A level without a bought power gets no entry. A spent power becomes 0 instead of being
    // erased, so the answer to the level's start shows that it is gone.
    if (Json& powers = object(save.sections(), BOSS_POWER); powers.contains(level))
        powers[level] = 0;
}

Json startLevel(const Json& request, SaveEditor& save) {
    // The life is taken first, so a refused start doesn't use up the power against the villain.
    if (!save.takeLife())
        return refusal("no life");
    meetVillain(request, save);
    return save.answerWith({PROFILE, COLOR_SKILLS, BOSS_POWER});
}

// "1;2" and "30;270" are the charges of two skills.
void keepCharges(const Json& request, SaveEditor& save) {
    constexpr int FULL_CHARGE = 270;
    std::istringstream skills(ObjectUtil::text(request, "skill_id")),
        counts(ObjectUtil::text(request, "count"));
    // Skills and counts are paired by position, and the shorter list ends the loop. "1;2" with
    // "30;400" stores 30 for skill 1 and 270 for skill 2, as counts are held between 0 and a full
    // charge.
    for (std::string skill, count; std::getline(skills, skill, ';') && std::getline(counts, count, ';');)
        object(save.sections(), COLOR_SKILLS)[skill] =
            std::clamp(ObjectUtil::toInteger(count), 0, FULL_CHARGE);
}

Json endLevel(const Json& request, SaveEditor& save) {
    keepCharges(request, save);
    // A win gives back the life that startLevel took. After a loss it stays spent, and the refill
    // starts. The charges are kept in both cases.
    if (integer(request, "complete") == 1) {
        save.addLives(1);
        addWins(save.sections(), winOf(request));
    } else {
        save.startRefill();
    }
    return save.answerWith({PROFILE, LIFE_RECOVER});
}

// A level of a timed event has a number within it, and one among all levels.
template <Json (*ANSWER)(const Json&, SaveEditor&)> Json ofEvent(const Json& request, SaveEditor& save) {
    constexpr int FIRST_EVENT = 1'000'000'000, LEVELS = 10'000;
    Json ordinary = request;
    // Event 7 and level 12 give 1,000,070,012. A level_id has to stay below 10,000, or it would
    // run into the numbers of the next event.
    ordinary["id"] = FIRST_EVENT + integer(request, "action_id") * LEVELS + integer(request, "level_id");
    return ANSWER(ordinary, save);
}

Json getTop(const Json&, SaveEditor&) {
    return {{"data", {{"level_top", Json::array()}}}};
}

Json removeBooster(const Json& request, SaveEditor& save) {
    // Records with nothing left are passed over, so a later one with the same id can still serve.
    // A record that reaches 0 stays in the list.
    for (Json& record : list(save.sections(), USER_BOOSTERS))
        if (integer(record, "booster_id") == integer(request, "booster_id") &&
            integer(record, "amount") > 0) {
            record["amount"] = integer(record, "amount") - 1;
            return save.answerWith({USER_BOOSTERS, PROFILE});
        }
    return refusal("no such booster");
}

// ---- Heroes

Json removeCharge(const Json& request, SaveEditor& save) {
    object(save.sections(), COLOR_SKILLS)[ObjectUtil::text(request, "skill_id")] = 0;
    return save.answerWith({});
}

// The next level costs what the hero's record says, all of it or nothing.
Json levelUpHero(const Json& request, SaveEditor& save) {
    Json& heroes = list(save.sections(), HEROES);
    const auto hero = std::ranges::find_if(
        heroes, [&](const Json& record) { return integer(record, "id") == integer(request, "heroes_id"); });
    if (hero == heroes.end() || !hero->is_object())
        return refusal("no such hero");
    const int level = integer(*hero, "level") + 1;
    // The costs are keyed by the level to be reached: a hero at level 3 pays what stands under
    // "4". A hero without such an entry can't go higher.
    const Json& cost = ObjectUtil::getValueByKeys(*hero, {RESOURCES, std::to_string(level)});
    if (!cost.is_object())
        return refusal("no such level");
    // All resources are checked before the first is taken; with a single loop, a shortage in the
    // second would leave the first already spent.
    for (const auto& [resource, count] : cost.items())
        if (integer(valueOf(save.sections(), RESOURCES), resource) < ObjectUtil::toInteger(count))
            return refusal("not enough resources");
    // A negative cost passes the check above and counts as 0 here, so a level never adds
    // resources.
    for (const auto& [resource, count] : cost.items())
        save.addResource(ObjectUtil::toInteger(resource), -std::max(0, ObjectUtil::toInteger(count)));
    (*hero)["level"] = level;
    return save.answerWith({HEROES, RESOURCES});
}

// ---- The shop

// How much a full charge of the skill is; 0 where no hero has that skill.
int fullCharge(const Json& save, int skill) {
    // The first hero whose active skills include this id decides. A save without heroes gives an
    // empty loop and so 0.
    for (const Json& hero : valueOf(save, HEROES))
        if (const Json& known = ObjectUtil::getValueByKeys(hero, {"skills", "active", std::to_string(skill)});
            known.is_object())
            return integer(known, "count");
    return 0;
}

// Gives the reason where it refuses. What is used at once, such as more moves or a booster that was bought on
// the board, leaves no trace in the save.
const char* sell(const Json& wanted, bool isInLevel, bool isOnSale, SaveEditor& save) {
    const JsonReader request(wanted, "shop/buy");
    const std::string type = request.text("type");
    const int id = request.integer("id"), count = request.integer("count", 1);
    const Json& item = save.shopItem(type, id);
    if (item.is_null() || count < 1)
        return "no such item";
    const int usual = integer(item, "price"),
              unit = isOnSale ? SaleItemVO(valueOf(item, "sale")).priceNow(usual, save.askedAt()) : usual;
    // Multiplied in 64 bits, since 50,000 coins times 100,000 pieces is more than an int holds. A
    // unit price below 0 counts as 0, so a purchase can't bring in coins.
    const int64_t price = int64_t{std::max(0, unit)} * count;
    if (integer(save.profile(), "coins") < price)
        return "not enough coins";

    if (type == "skills") {
        const int charge = fullCharge(save.sections(), id);
        if (charge <= 0)
            return "nothing to sell";
        object(save.sections(), COLOR_SKILLS)[std::to_string(id)] = charge;
    } else if (type != "booster" || !isInLevel) {
        save.addPrize(type, id, count);
    }
    // Paid last: each refusal above returns before anything has been given or taken.
    save.addCoins(-price);
    return nullptr;
}

// It lasts until the player meets the villain of that level.
void keepPower(const Json& request, SaveEditor& save) {
    const Json& item = save.shopItem(ObjectUtil::text(request, "type"), integer(request, "id"));
    // Runs after sell() has succeeded, so the power is paid for. An item with count 3 bought for
    // level "12" stores 3 under "12", and starting that level sets it to 0.
    if (const std::string level = ObjectUtil::text(request, "level");
        !level.empty() && ObjectUtil::text(item, "name").starts_with("damage_"))
        object(save.sections(), BOSS_POWER)[level] = integer(item, "count");
}

Json buy(const Json& request, SaveEditor& save) {
    if (const char* problem = sell(request, integer(request, "in_level") != 0, true, save))
        return refusal(problem);
    keepPower(request, save);
    if (ObjectUtil::text(request, "type") != "skills")
        return {{"data", save.sections()}};
    Json answer = save.answerWith({PROFILE});
    // The same amount that sell() has just stored as the charge. carryOut() reads this field when
    // it comes from a server.
    answer["data"]["updated_color_skill"] = fullCharge(save.sections(), integer(request, "id"));
    return answer;
}

// All of it or nothing. A sale is for single items.
Json buyMultiple(const Json& request, SaveEditor& save) {
    const Json before = save.sections();
    // With exceptions turned off, a text that isn't JSON gives a discarded value, which is no
    // array and is refused below.
    const Json items = Json::parse(ObjectUtil::text(request, "items"), nullptr, false);
    if (!items.is_array())
        return refusal("no items");
    for (const Json& wanted : items)
        if (const char* problem = sell(wanted, integer(request, "in_level") != 0, false, save)) {
            // Each sell() works on what the one before has left. With 100 coins and two items at
            // 60, the first leaves 40, the second is refused, and this brings back the 100 coins
            // and removes the first item.
            save.sections() = before;
            return refusal(problem);
        }
    return {{"data", save.sections()}};
}

// ---- Chests and the wheel

// It stays open.
void emptyChest(int location, const Json& drop, SaveEditor& save) {
    Json& opened = list(save.sections(), OPEN_CHESTS);
    const auto known = std::ranges::find_if(
        opened, [&](const Json& chest) { return integer(chest, "location") == location; });
    if (known != opened.end())
        opened.erase(known);
    // A timeout below 0 marks a chest that has been opened, and openChest() refuses it from then
    // on. The old record goes first, so that its countdown doesn't stand beside the new one.
    opened.push_back({{"location", location}, {"timeout", -1}});

    save.addCoins(integer(drop, "coins"));
    // A drop with "boosters": {"3": 2} gives two of booster 3. The keys are ids and the values are
    // counts.
    for (const auto& [kind, type] : {std::pair{"resources", "resource"}, {"boosters", "booster"}})
        for (const auto& [id, count] : valueOf(drop, kind).items())
            save.addPrize(type, ObjectUtil::toInteger(id), ObjectUtil::toInteger(count));
}

// The first time a chest holds what the list of chests says.
Json openChest(const Json& request, SaveEditor& save) {
    const int location = integer(request, "location");
    const Json drops =
        ObjectUtil::getValueByKeys(save.sections(), {CHESTS, std::to_string(location), "drop"});
    const bool isOpen = std::ranges::any_of(list(save.sections(), OPEN_CHESTS), [&](const Json& chest) {
        return integer(chest, "location") == location && integer(chest, "timeout") < 0;
    });
    if (!drops.is_object() || isOpen)
        return refusal("the chest is closed");
    // The drop is either listed under "1" or stands there directly.
    const Json& drop = drops.contains("1") ? drops["1"] : drops;
    emptyChest(location, drop, save);
    Json answer = save.answerWith({OPEN_CHESTS, RESOURCES, USER_BOOSTERS, PROFILE});
    answer["data"]["chest_drop"] = drop;
    return answer;
}

Json getChests(const Json&, SaveEditor& save) {
    return {{"data", {{OPEN_CHESTS, list(save.sections(), OPEN_CHESTS)}}}};
}

// Without the server's luck the wheel always gives one bow.
Json rollWheel(const Json& request, SaveEditor& save) {
    const Json bow = {{"id", 1}, {"type", "booster"}, {"count", 1}};
    // Rolling only notes the prize; takePrize() hands it over. A second roll before that replaces
    // it.
    save.sections()[WHEEL_PRIZE] = bow;
    if (integer(request, "roll_type") == 0)
        save.addOwedSpins(-1);
    return {{"data", {{"wheel_fortune_roll", {{"prize", bow}}}}}};
}

Json takePrize(const Json&, SaveEditor& save) {
    // A copy, because the section is overwritten before the prize is given. The false put there is
    // no object, so the same prize can't be taken twice.
    const Json prize = valueOf(save.sections(), WHEEL_PRIZE);
    if (!prize.is_object())
        return refusal("no prize");
    save.sections()[WHEEL_PRIZE] = false;
    if (const std::string type = ObjectUtil::text(prize, "type"); type == "service")
        save.addVipPrize();
    else
        save.addPrize(type, integer(prize, "id"), integer(prize, "count"));
    return save.answerWith({PROFILE, USER_BOOSTERS, WHEEL_PRIZE});
}

// Of the ladder of daily presents, which speaks of the next one already.
const Json& presentTaken(const Json& ladder) {
    static const Json NONE;
    const Json& rungs = valueOf(ladder, "list");
    const size_t next = std::max(0, integer(ladder, "active"));
    // With active at 5 the present taken was that of day 4. At 1 or below the ladder has begun
    // anew, so it was the last: day 7 in a list of 7.
    const size_t taken = next > 1 ? next - 1 : rungs.size();
    for (const Json& rung : rungs)
        if (integer(rung, "day") == static_cast<int>(taken))
            return rung;
    return NONE;
}

// Names are compared exactly. A handler listed under a name whose last part begins with "get" must
// not change the save, because onlyReads() goes by the name alone.
constexpr std::pair<std::string_view, Json (*)(const Json& request, SaveEditor& save)> ANSWERS[] = {
    {"auth", auth},
    {"auth/getprofile", tell<PROFILE, LIFE_RECOVER>},
    {"main/addLifeAdv", addLifeForVideo},
    {"mail/get", getMail},
    {"level/prepare", tell<>},
    {"level/start", startLevel},
    {"level/end", endLevel},
    {"event/startlevel", ofEvent<startLevel>},
    {"event/endlevel", ofEvent<endLevel>},
    {"level/gettop", getTop},
    {"level/removeCounterSkill", removeCharge},
    {"main/removebooster", removeBooster},
    {"heroes/get", tell<HEROES>},
    {"heroes/levelup", levelUpHero},
    {"resource/get", tell<RESOURCES>},
    {"shop/buy", buy},
    {"shop/buymultiple", buyMultiple},
    {"resource/openchest", openChest},
    {"resource/getchests", getChests},
    {"wheel-fortune/rollwheel", rollWheel},
    {"wheel-fortune/takeprize", takePrize},
};

}

std::optional<Json> answer(std::string_view method, const Json& parameters, SaveEditor& save) {
    for (const auto& [name, function] : ANSWERS)
        if (name == method) {
            // Comes before the handler, so that startLevel() meets lives already counted. A method
            // that isn't in the table leaves the save untouched.
            save.countLives();
            return function(parameters, save);
        }
    return std::nullopt;
}

bool onlyReads(std::string_view method) {
    // Without a slash rfind gives npos, and adding 1 wraps it to 0, so the whole name is looked
    // at. "level/gettop" counts as reading, "level/prepare" doesn't.
    return method.substr(method.rfind('/') + 1).starts_with("get");
}

void carryOut(std::string_view method, const Json& parameters, const Json& data, SaveEditor& save) {
    const auto give = [&](const Json& prize) {
        save.addPrize(ObjectUtil::text(prize, "type"), integer(prize, "id"), integer(prize, "count"));
    };
    // Goes past openChest(), whose own checks could refuse what the server has already granted and
    // whose drop may differ from the server's.
    if (method == "resource/openchest")
        return emptyChest(integer(parameters, "location"), valueOf(data, "chest_drop"), save);
    if (method == "main/acceptdailybonus")
        return give(presentTaken(valueOf(data, "daily_bonus")));
    if (method == "main/acceptgift")
        return give(ObjectUtil::getValueByKeys(data, {"news", "data", "gift"}));
    if (method == "quest/setreward")
        return save.addCoins(integer(valueOf(data, "viral_quest"), "reward"));

    // The handler's answer is dropped, even a refusal. What the server names is written
    // afterwards, so its wheel prize replaces the bow that rollWheel() has just noted, and its
    // charge replaces the one from buy().
    answer(method, parameters, save);
    if (const Json& prize = ObjectUtil::getValueByKeys(data, {"wheel_fortune_roll", "prize"});
        prize.is_object())
        save.sections()[WHEEL_PRIZE] = prize;
    if (data.contains("updated_color_skill"))
        object(save.sections(), COLOR_SKILLS)[ObjectUtil::text(parameters, "id")] =
            integer(data, "updated_color_skill");
}

Json newSave(int64_t now) {
    // Used for both the lives and their maximum, so a new player starts with all of them.
    constexpr int LIVES = 5;
    return {{"only_adv", "1"},
            {PROFILE,
             {{"level", 1},
              {"coins", 0},
              {"life", LIVES},
              {"max_life", LIVES},
              {"life_time", 0},
              {"register", now}}},
            {USER_LEVELS, Json::array()},
            {USER_BOOSTERS, Json::array()},
            {COLOR_SKILLS, {{"1", 0}, {"2", 0}, {"3", 0}, {"4", 0}, {"5", 0}, {"6", 0}}}};
}

}
