// The daily present, the wheel, the event, the sale, news and the quest.
#include "backstage/Products.h"
#include "backstage/server/Methods.h"
#include "core/utils/ObjectUtil.h"
#include "server/SaveSections.h"

namespace backstage {

namespace {

using ObjectUtil::integer;

struct Prize {
    const char* type;
    int id, count;

    Json toJson() const { return {{"type", type}, {"id", id}, {"count", count}}; }
};

// The sections that a prize may have changed.
Json belongings(Call& call) {
    return call.save.answerWith({"profile", "user_boosters", "resources", "time_life_recover"})["data"];
}

// ---- The daily present

constexpr Prize LADDER[] = {
    {"coins", 0, 10}, {"booster", 1, 1}, {"coins", 0, 20}, {"booster", 3, 1}, {"coins", 0, 50}};

// The clamp turns a number outside the ladder into its first or last rung, so LADDER[day - 1]
// stays within the array.
int dueDay(Call& call) {
    return std::clamp(integer(call.record["daily"], "day"), 1, int{std::size(LADDER)});
}

// A record without "opens" counts as 0, so a new player's present is open at once. A moment that
// has passed gives 0, not a negative number.
int64_t secondsUntilPresent(Call& call) {
    return std::max<int64_t>(0, call.record["daily"].value("opens", int64_t{0}) - call.now());
}

Json ladderSection(Call& call) {
    Json rungs = Json::array();
    for (const Prize& prize : LADDER) {
        rungs.push_back(prize.toJson());
        // The size is taken after the push, so the days count from 1, as dueDay does.
        rungs.back()["day"] = rungs.size();
    }
    return {{"list", rungs}, {"active", dueDay(call)}, {"time_unlock_bonus", secondsUntilPresent(call)}};
}

Json acceptDailyPresent(Call& call) {
    if (secondsUntilPresent(call) > 0)
        throw Refusal{"today's present was taken"};
    // The day must be read before the record moves on to the next one, because the prize belongs
    // to the old day.
    const int day = dueDay(call);
    call.save.addPrize(LADDER[day - 1].type, LADDER[day - 1].id, LADDER[day - 1].count);
    // After the fifth rung the ladder starts over: 5 % 5 + 1 = 1. The next present opens at the
    // next whole multiple of DAY, not a full DAY after this one: taken at 10.5 DAY, it opens at 11
    // DAY. Days that were missed don't set the ladder back, since only the stored number counts.
    call.record["daily"] = {{"day", day % std::size(LADDER) + 1}, {"opens", (call.now() / DAY + 1) * DAY}};
    Json data = belongings(call);
    data["daily_bonus"] = ladderSection(call);
    return data;
}

// ---- The wheel

// A rehearsal's wheel stops at its sectors in turn.
constexpr Prize SECTORS[] = {{"coins", 1, 30},  {"booster", 2, 1}, {"coins", 15, 60}, {"booster", 1, 1},
                             {"service", 4, 1}, {"coins", 2, 100}, {"booster", 3, 1}, {"coins", 16, 1000}};

Json wheelStatus(Call& call) {
    return {{"wheel_fortune_status",
             {{"cool_down", 0},
              {"free_wheel_tries", 0},
              {"payed_rolls", integer(call.record["wheel"], "rolls")},
              {"real_pack_id", WHEEL_PACK}}}};
}

// A turn that was paid for is used up. It may be tried once more, for a friend's help or a video.
Json rollWheel(Call& call) {
    constexpr int ONCE_MORE = 3;
    const bool isPaid = call.number("roll_type") == 0;
    // The refusal comes before any change, so a refused turn neither moves the wheel on nor lowers
    // the count of owed turns.
    if (isPaid && integer(call.save.sections(), saveSections::OWED_SPINS) == 0)
        throw Refusal{"no turn is owed"};
    if (isPaid)
        call.save.addOwedSpins(-1);
    // Paid and repeated turns share one counter, and the remainder wraps it around the eight
    // sectors: after 9 earlier rolls, 9 % 8 = 1 gives the second sector. A negative count must
    // become 0 before the conversion to size_t, or it would turn into a huge number.
    const size_t rolls = std::max(0, integer(call.record["wheel"], "rolls"));
    call.record["wheel"]["rolls"] = rolls + 1;
    // The prize is only noted in the save here and not yet added to the player's belongings. A new
    // roll replaces the one noted before.
    const Json& prize = call.save.sections()["wheel_prize"] = SECTORS[rolls % std::size(SECTORS)].toJson();
    return {{"wheel_fortune_roll", {{"prize", prize}, {"cached", isPaid ? ONCE_MORE : 0}}},
            {saveSections::OWED_SPINS, call.save.sections()[saveSections::OWED_SPINS]}};
}

Json resetWheel(Call& call) {
    call.save.sections()["wheel_prize"] = false;
    return {{"wheel_prize", false}};
}

// ---- The event

constexpr int EVENT = 1, EVENT_LEVELS = 10, BEFORE_EVENT_LEVELS = 1'000'000'000 + EVENT * 10'000;
// In the record's "event", a reward that waits is an array of prizes and a taken one is the number
// TAKEN. acceptEventReward tells them apart by that type.
constexpr int TAKEN = 1, TWO_ENDLESS_HOURS = 13, FISH = 3;
// No chest of the first lands gives the cat the fish for his last level, so the event does.
const std::map<int, std::vector<Prize>> EVENT_REWARDS = {
    {5, {{"booster", 1, 2}, {"booster", 3, 1}, {"resource", FISH, 30}}},
    {10, {{"booster", 2, 2}, {"service", TWO_ENDLESS_HOURS, 1}, {"resource", FISH, 100}}},
};

// Level 5 of the event becomes "1000010005". The same offset is added in ordinaryRequest, so a win
// saved under that id matches the key of its reward.
std::string eventLevelKey(int number) {
    return std::to_string(BEFORE_EVENT_LEVELS + number);
}

// What the wins have earned waits until it is taken, whether a win was told at once or in a save.
const Json& rewardsStatus(Call& call, const Json& rewards) {
    Json& status = call.record["event"];
    // A level enters the status only if it has no entry yet. The TAKEN mark therefore stays, and
    // the same win doesn't bring its reward back on the next call.
    for (const Json& win : saveSections::list(call.save.sections(), saveSections::USER_LEVELS))
        if (const std::string key = ObjectUtil::text(win, "level");
            rewards.contains(key) && !status.contains(key))
            status[key] = rewards[key];
    return status;
}

// The event lasts a week from the moment in which the player first hears of it. Gives the seconds that are
// left. After the week it begins again: nothing of it is won, and only what was not taken yet still waits.
int64_t secondsLeftOfEvent(Call& call) {
    constexpr int64_t WEEK = 7 * DAY;
    // emplace inserts only if the key is absent, so the first call starts the week and later calls
    // read the stored start.
    const int64_t since = call.record.emplace("event_since", call.now()).first->get<int64_t>();
    // If the clock was set back behind the start, the age counts as 0 and a full week is left.
    const int64_t age = std::max<int64_t>(0, call.now() - since);
    if (age >= WEEK) {
        // The new start keeps the rhythm of whole weeks, however many have passed. After 10 days
        // it is set to 3 days ago, and 4 days are left.
        call.record["event_since"] = call.now() - age % WEEK;
        Json waiting = Json::object(), wins = Json::array();
        for (const auto& [level, reward] : call.record["event"].items())
            if (reward != TAKEN)
                waiting[level] = reward;
        call.record["event"] = std::move(waiting);
        // Event wins have to go together with the TAKEN marks dropped above. If they stayed,
        // rewardsStatus would find them without an entry and hand out the same rewards again.
        for (const Json& win : saveSections::list(call.save.sections(), saveSections::USER_LEVELS))
            if (integer(win, "level") <= BEFORE_EVENT_LEVELS)
                wins.push_back(win);
        call.save.sections()[saveSections::USER_LEVELS] = std::move(wins);
    }
    return WEEK - age % WEEK;
}

Json eventStatus(Call& call) {
    // Without the event the answer has 0 seconds left, and the record is not touched, so no week
    // starts.
    if (!call.world.programme.event)
        return {{"event_status", {{"event_id", EVENT}, {"expires", 0}}}};
    Json rewards = Json::object();
    for (const auto& [number, prizes] : EVENT_REWARDS)
        for (const Prize& prize : prizes)
            rewards[eventLevelKey(number)].push_back(prize.toJson());
    // This has to run before rewardsStatus: when a week is over it clears old wins and marks,
    // which would otherwise be reported as the new week's.
    const int64_t secondsLeft = secondsLeftOfEvent(call);
    return {{"event_status",
             {{"event_id", EVENT},
              {"expires", secondsLeft},
              {"levels_config", "mother-holle"},
              {"levels_url", call.world.address + "/content/events/mother-holle.json"},
              {"rewards", rewards},
              {"rewards_status", rewardsStatus(call, rewards)}}}};
}

// An event's request with the `id` that the methods of ordinary levels expect.
Json ordinaryRequest(const Call& call) {
    const int number = call.number("level_id");
    if (!call.world.programme.event || call.number("action_id") != EVENT || number < 1 ||
        number > EVENT_LEVELS)
        throw Refusal{"no such action_id or level_id"};
    // The values are copied because the call is const; "level_id" stays in the copy beside the new
    // "id", which is 1000010005 for level 5.
    Json request = call.values;
    request["id"] = BEFORE_EVENT_LEVELS + number;
    return request;
}

Json startEventLevel(Call& call) {
    return call.answerAsTheGame("level/start", ordinaryRequest(call));
}

Json endEventLevel(Call& call) {
    // The level is ended first, so that the sections read below, and the rewards that eventStatus
    // derives from the saved wins, come from the save as it is afterwards.
    Json data = call.answerAsTheGame("level/end", ordinaryRequest(call));
    data["user_levels"] = call.save.sections()["user_levels"];
    data.update(eventStatus(call));
    return data;
}

Json acceptEventReward(Call& call) {
    // Called for its effect on the record: it begins a new week if one is due and enters rewards
    // for wins that have none yet. Its answer is dropped.
    eventStatus(call);
    // The map is ordered, so the reward of level 5 goes out before that of level 10. Each call
    // hands out one level's prizes and returns; a second waiting reward needs another request.
    for (const auto& [number, prizes] : EVENT_REWARDS) {
        if (!ObjectUtil::valueOf(call.record["event"], eventLevelKey(number)).is_array())
            continue;
        call.record["event"][eventLevelKey(number)] = TAKEN;
        for (const Prize& prize : prizes)
            call.save.addPrize(prize.type, prize.id, prize.count);
        // Both parts of the answer are read after the change, so they hold the new belongings and
        // the TAKEN mark.
        Json data = belongings(call);
        data.update(eventStatus(call));
        return data;
    }
    throw Refusal{"no reward waits"};
}

// ---- The sale

Json packsSection() {
    Json packs = Json::array();
    for (const Product& product : PRODUCTS) {
        if (product.pack == 0)
            continue;
        // The price before the sale is that of the product with "_old" after its id. Without such
        // a product both prices are equal.
        const Product* old = findProduct(std::string(product.id) + "_old");
        // Prices go from cents to whole units, 199 to 1.99. Packs numbered from
        // FIRST_PURCHASE_PACK on are listed but not visible; firstPurchaseSection offers that pack
        // by itself.
        packs.push_back({{"id", product.pack},
                         {"type", 1},
                         {"count", product.coins},
                         {"price", product.cents / 100.0},
                         {"old_price", (old ? old : &product)->cents / 100.0},
                         {"currency", "USD"},
                         {"visible", product.pack < FIRST_PURCHASE_PACK},
                         {"one_purchase", product.pack == STARTER_PACK ? 1 : 0}});
    }
    return packs;
}

Json firstPurchaseSection(Call& call) {
    // The offer ends with the first nonzero "paid", so a member of the cast whose new save already
    // has "paid" set to 1 doesn't get it.
    const bool isOffered = call.world.programme.sale && integer(call.save.profile(), "paid") == 0;
    return {{"enabled", isOffered ? 1 : 0},
            {"time", DAY - call.now() % DAY},
            {"real_pack_id", FIRST_PURCHASE_PACK},
            {"friends", Json::array({{{"user_id", "vasilisa"}}})},
            {"random", Json::array({{{"user_id", "a stranger"}}})}};
}

// ---- News and the quest

constexpr int NEWS = 1, NEWS_COINS = 10, QUEST_INVITES = 2, QUEST_LEVEL = 10, QUEST_COINS = 25;

Json getNews(Call& call) {
    const Json item = {{"desc", "rehearsal_news_text"},
                       {"banner", call.world.address + "/content/backstage/poster.jpg"},
                       {"gift", Prize{"coins", 0, NEWS_COINS}.toJson()}};
    return {{"news", {{"id", NEWS}, {"status", call.record.value("news", "new")}, {"data", item}}}};
}

Json markNewsViewed(Call& call) {
    if (call.number("id") != NEWS)
        throw Refusal{"no such id of news"};
    // Only a missing status becomes "viewed". Overwriting "accepted" would let the gift be taken a
    // second time.
    if (!call.record.contains("news"))
        call.record["news"] = "viewed";
    return getNews(call);
}

Json acceptNewsGift(Call& call) {
    if (call.number("id") != NEWS || call.record.value("news", "") == "accepted")
        throw Refusal{"no gift waits"};
    // The mark is set before getNews builds the answer, which therefore says "accepted".
    call.record["news"] = "accepted";
    call.save.addCoins(NEWS_COINS);
    Json data = belongings(call);
    data.update(getNews(call));
    return data;
}

Json getQuest(Call& call) {
    // A record without "invited" gives a null, whose size is 0. Both goals must be met: with one
    // invitation and level 12, "complete" is still 0.
    const int invited = call.record["invited"].size(), level = integer(call.save.profile(), "level");
    auto goal = [](const char* type, int have, int need) {
        return Json{{"need", {{type, need}}}, {"have", {{type, have}}}, {"reward", {{"count", QUEST_COINS}}}};
    };
    return {{"viral_quest",
             {{"payed", integer(call.record, "quest_paid")},
              {"complete", invited >= QUEST_INVITES && level >= QUEST_LEVEL ? 1 : 0},
              {"conditions",
               {{"1", goal("invite", invited, QUEST_INVITES)}, {"2", goal("level", level, QUEST_LEVEL)}}}}}};
}

// The game adds the coins to what it shows, so the answer has no profile.
Json payQuest(Call& call) {
    // The state comes from getQuest, so what is shown and what is paid follow the same conditions.
    // The sum is one QUEST_COINS for each of the two goals, 50 in all, and "quest_paid" keeps it
    // from being paid twice.
    const Json quest = getQuest(call)["viral_quest"];
    if (quest["complete"] == 0 || quest["payed"] == 1)
        throw Refusal{"no reward waits"};
    call.record["quest_paid"] = 1;
    call.save.addCoins(2 * QUEST_COINS);
    return {{"viral_quest", {{"reward", 2 * QUEST_COINS}}}};
}

Json notePromotion(Call& call) {
    call.record["has_seen_promotion"] = true;
    return Json::object();
}

}

// With the event in the programme this is not a mere reading: eventStatus starts the player's week
// if it has not begun and may enter rewards in the record.
Json presentSections(Call& call) {
    Json sections = {{"real_packs", packsSection()}, {"first_pay", firstPurchaseSection(call)}};
    sections.update(wheelStatus(call));
    if (call.world.programme.dailyPresent)
        sections["daily_bonus"] = ladderSection(call);
    if (call.world.programme.event)
        sections.update(eventStatus(call));
    return sections;
}

std::span<const Method> presentMethods() {
    // Static, because the returned span only points to the array and would dangle if it ended with
    // the call.
    static const Method METHODS[] = {
        {"main/acceptdailybonus", acceptDailyPresent},
        {"wheel-fortune/getwheelstatus", wheelStatus},
        {"wheel-fortune/rollwheel", rollWheel, {"roll_type"}},
        {"wheel-fortune/takeprize",
         [](Call& call) { return call.answerAsTheGame(call.method, call.values); }},
        {"wheel-fortune/resetWheel", resetWheel},
        {"event/getstatus", eventStatus},
        {"event/startlevel", startEventLevel, {"action_id", "location_id", "level_id"}},
        {"event/endlevel",
         endEventLevel,
         {"action_id", "location_id", "level_id", "score", "stars", "complete"},
         {"skill_id", "count"}},
        {"event/acceptreward", acceptEventReward, {"action_id"}},
        {"main/getnews", getNews},
        {"main/marknewsviewed", markNewsViewed, {"id"}},
        {"main/acceptgift", acceptNewsGift, {"id"}},
        {"quest/getviral", getQuest, {}, {"condition"}},
        {"quest/setreward", payQuest},
        {"main/setCrossPromo", notePromotion},
    };
    return METHODS;
}

}
