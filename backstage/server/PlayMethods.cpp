// Logins, levels, the shop and saves. Where the game can answer a method itself, its own answer is used.
#include "backstage/Products.h"
#include "backstage/server/Methods.h"
#include "core/utils/ObjectUtil.h"
#include "platform/basics/Codec.h"
#include "server/SaveChange.h"
#include "server/SaveSections.h"
#include "server/offline/Answers.h"

namespace backstage {

namespace {

using namespace saveSections;
using ObjectUtil::integer, ObjectUtil::valueOf;

// Passes name and values on unchanged. It stands in the table by itself and is also the base of
// methods that add to the game's answer.
Json asTheGame(Call& call) {
    return call.answerAsTheGame(call.method, call.values);
}

Json nothing(Call&) {
    return Json::object();
}

// ---- Chests

// Gives the seconds until each opened chest is full again. One that was opened without a connection begins to
// fill now.
Json updateChestTimers(Call& call) {
    // The record keeps the moment at which a chest is full, the save only the seconds that are
    // left. A chest with a timeout of 3600 opened at 1000 is full at 4600, so at 2000 the save
    // gets 2600.
    Json& moments = call.record["chests"];
    Json& opened = list(call.save.sections(), OPEN_CHESTS);
    for (const Json& chest : opened) {
        const std::string location = ObjectUtil::text(chest, "location");
        // A chest that the configuration doesn't know gets no moment, and so drops out of the list
        // below.
        const Json& rule = valueOf(call.world.players.config("chests"), location);
        // A known moment is kept, so calling this often doesn't prolong the wait; a timeout below
        // 0 starts it anew.
        if (rule.is_object() && (!moments.contains(location) || integer(chest, "timeout") < 0))
            moments[location] = call.now() + integer(rule, "timeout");
    }
    // The list in the save is built again from the moments, which also brings back a chest that
    // the save had lost.
    opened = Json::array();
    // Seconds stop at 0, for a number below it would be taken for a newly opened chest by the next
    // call.
    for (const auto& [location, moment] : moments.items())
        opened.push_back({{"location", ObjectUtil::toInteger(location)},
                          {"timeout", std::max<int64_t>(0, moment.get<int64_t>() - call.now())}});
    return opened;
}

Json getChests(Call& call) {
    return {{OPEN_CHESTS, updateChestTimers(call)}};
}

// A chest that was opened before holds its second set of prizes.
Json openChest(Call& call) {
    const std::string location = std::to_string(call.number("location"));
    // A copy, since its prizes may be exchanged below and the configuration has to stay as it is.
    Json chest = valueOf(call.world.players.config("chests"), location);
    const bool isUnlocked =
        std::ranges::any_of(list(call.save.sections(), USER_LEVELS), [&](const Json& win) {
            return integer(win, "level") == integer(chest, "levelToUnlock");
        });
    const Json& moment = valueOf(call.record["chests"], location);
    // No moment means that the chest was never opened. Otherwise it opens from that second on: one
    // that is full at 4600 is refused at 4599 and opens at 4600.
    if (!chest.is_object() || !isUnlocked || (!moment.is_null() && moment > call.now()))
        throw Refusal{"the chest is closed"};
    // The inner copy is made first, because the new value lies inside the one that it replaces.
    if (!moment.is_null() && chest["drop"].contains("2"))
        chest["drop"] = Json(chest["drop"]["2"]);

    // The chest is lent to the save for this one answer and taken out again, so that it isn't kept
    // with the player's sections.
    call.save.sections()["chests"][location] = chest;
    Json data = asTheGame(call);
    call.save.sections().erase("chests");
    // Now that the chest is open, its own timer goes into the answer in place of whatever list the
    // game gave.
    data[OPEN_CHESTS] = updateChestTimers(call);
    return data;
}

// ---- The player

Json wholeSave(Call& call) {
    // Before the answer is made, so that the save in it has the present seconds.
    updateChestTimers(call);
    return call.answerAsTheGame("auth", Json::object());
}

// The record holds bare numbers, and the answer wraps each in an object, in the shape that entries
// have in a save.
Json countedEntries(const Call& call) {
    Json entries = Json::array();
    for (const Json& number : call.record["seen"])
        entries.push_back({{"number", number}});
    return entries;
}

Json logIn(Call& call) {
    const Json presents = presentSections(call); // an event that begins again takes its wins out of the save
    Json data = wholeSave(call);
    // Each update replaces keys that are there already, so the sections added later win over those
    // of the save.
    data.update({{"chests", call.world.players.config("chests")},
                 {"branches", call.world.players.config("branches")},
                 {"prefail_request", 1},
                 {"prefail_video", 1},
                 {"strokes", 1},
                 {"variables", Json::object()}});
    data.update(friendSections(call));
    data.update(presents);
    data[ENTRIES] = countedEntries(call);
    return data;
}

Json withMail(Call& call) {
    Json data = asTheGame(call);
    data["mail"] = mailSection(call);
    return data;
}

Json getProfile(Call& call) {
    // Comes before the answer is made, which then shows the lives as they are after it.
    call.save.startRefill();
    return withMail(call);
}

// ---- Levels

// A life in reserve replaces one that is lost. The help for a stuck player is used up by one level.
Json endLevel(Call& call) {
    // Refused before the reserve is touched, so a wrong request costs nothing.
    if (call.number("id") < 1 || call.number("score") < 0)
        throw Refusal{"no such level or score"};
    const int reserve = integer(call.save.profile(), "reserved_life");
    // With 2 in reserve a lost level leaves 1 and adds a life, and the game's own answer is made
    // from that. A won level, or a reserve of 0, changes nothing here.
    if (call.number("complete") != 1 && reserve > 0) {
        call.save.profile()["reserved_life"] = reserve - 1;
        call.save.addLives(1);
    }
    Json data = withMail(call);
    // Taken after the game has answered, so that the level just ended is counted in it.
    data[USER_LEVELS] = call.save.sections()[USER_LEVELS];
    // One assignment sets both the record and the answer to 0.
    data["jammed_help"] = call.record["jammed_help"] = 0;
    return data;
}

Json getTop(Call& call) {
    Json top = Json::array();
    for (const std::string& id : call.ids("friends_list")) {
        if (!findPerson(id))
            continue;
        // A copy of the friend's record: what list may do to one without levels isn't kept.
        Json record = call.world.players.record(id, call.network);
        // A friend who hasn't won this level is left out, and the top follows the order of
        // friends_list, not the scores.
        for (const Json& win : list(record["save"], USER_LEVELS))
            if (integer(win, "level") == call.number("id"))
                top.push_back({{"user_id", id}, {"score", integer(win, "score")}});
    }
    return {{"level_top", top}};
}

// ---- The shop

// An answer may be the whole save.
Json withOrderId(Call& call, Json data) {
    // Only an answer that has the chests gets their timers; the others stay as short as they are.
    if (data.contains(OPEN_CHESTS))
        data[OPEN_CHESTS] = updateChestTimers(call);
    // Counts up in the record, so a player with 7 orders gets 8 here and 9 the next time.
    data["shop_order_id"] = call.record["orders"] = integer(call.record, "orders") + 1;
    return data;
}

Json buy(Call& call) {
    return withOrderId(call, asTheGame(call));
}

Json buyMultiple(Call& call) {
    // The items come as text and are handed on as the list that this text holds.
    const Json order = {{"items", call.json("items")}, {"in_level", call.number("in_level")}};
    return withOrderId(call, call.answerAsTheGame(call.method, order));
}

Json verifyPurchase(Call& call) {
    // The signature is over the receipt's text to the letter, so it is checked before the text is
    // read as JSON.
    if (call.text("signature") != call.world.seal.sign("receipt;" + call.text("receipt")))
        throw Refusal{"wrong signature"};
    const Json receipt = call.json("receipt");
    const Product* product = findProduct(ObjectUtil::text(receipt, "productId"));
    const std::string item = call.text("item"), order = call.text("order_id");
    // The item and the order are named both in the request and in the signed receipt, and a
    // receipt for one purchase can't serve for another.
    if (!product || product->id != item || ObjectUtil::text(receipt, "orderId") != order)
        throw Refusal{"the receipt is for another item or order_id"};
    const std::string salt = ObjectUtil::text(call.world.players.settings(), "purchase_salt");
    // The digest is over "order;item;nonce;salt" in this order. The nonce ties it to this one
    // request, and whoever has the same salt can work it out again.
    return {{"status", "success"},
            {"item", item},
            {"digest", sha1(order + ";" + item + ";" + call.text("nonce") + ";" + salt)}};
}

Json checkPayment(Call& call) {
    return {{"payment_status", integer(valueOf(call.save.sections(), PROFILE), "paid") > 0 ? 1 : 0}};
}

// The same for every player; the keys are pack names, and each holds a list, as a pack may bring
// more than coins.
Json packBonuses(Call&) {
    auto coins = [](int count) { return Json{{"type", "coins"}, {"count", count}, {"id", 0}}; };
    const Json endlessLives = {{"type", "service"}, {"count", 1}, {"id", 13}};
    return {{"real_pack_bonus",
             {{"coins_pack_575", Json::array({coins(50)})},
              {"coins_pack_1475", Json::array({coins(200)})},
              {"coins_pack_3125", Json::array({coins(500), endlessLives})}}}};
}

Json paidType(Call& call) {
    const std::string network = call.text("sn_name"), id = call.text("social_id");
    // Without a known person and network the answer is about the caller's own record.
    const bool isKnown = findPerson(id) && isNetwork(network);
    const Json record = isKnown ? call.world.players.record(id, network) : call.record;
    // The record is const here, and reading a missing key of a const object with [] is undefined,
    // whereas at throws.
    if (integer(valueOf(record.at("save"), PROFILE), "paid") == 0)
        return Json::object(); // some servers don't mention what is 0
    return {{"paid_type", 1}};
}

// ---- Saves

// Only what belongs to the player, and not the device's own notes.
Json ownSections(const Json& save) {
    // Copies just the listed sections and leaves out those that the save doesn't have. The entries
    // aren't among them: of these the record keeps the numbers.
    Json own = Json::object();
    for (const char* section :
         {PROFILE, USER_LEVELS, USER_BOOSTERS, HEROES, COLOR_SKILLS, RESOURCES, OPEN_CHESTS, LIFE_RECOVER,
          STORE_ORDERS, WHEEL_PRIZE, OWED_SPINS, saveSections::STARTER_PACK, BOSS_POWER})
        if (save.contains(section))
            own[section] = save[section];
    return own;
}

Json sentSave(const Call& call) {
    Json save = call.json("save");
    if (!save.is_object())
        throw Refusal{"save is no object"};
    // A section of the wrong shape is taken out by refuseWrong, and the count shows it: 9 sections
    // before and 8 after refuse the whole save.
    const size_t sections = save.size();
    refuseWrong(save, "a save that was sent");
    if (save.size() != sections)
        throw Refusal{"save has a section of the wrong shape"};
    if (!save.contains(PROFILE))
        throw Refusal{"save has no profile"};
    return save;
}

// What another device has done meanwhile stays, and so does what the player begins with on this one.
void addEntries(Call& call, const Json& sent) {
    if (!valueOf(sent, ENTRIES).is_array())
        throw Refusal{"save has no entries"};
    // Of the save that was sent only the entries are used. The numbers in "seen" tell which were
    // counted before, so a save sent twice doesn't count twice.
    saveChange::applyUnseen(sent[ENTRIES], call.record["seen"], call.save.sections(), call.now(),
                            LIFE_RECOVER_SECONDS);
}

Json takeSave(Call& call) {
    const Json sent = sentSave(call);
    updateChestTimers(call); // a chest that is full again may have been opened again
    addEntries(call, sent);
    // Goes over the chest timers once more, now that the entries may have changed the chests.
    return wholeSave(call);
}

// The save of a device that isn't known yet has all its entries in it.
Json synchronizeGuest(Call& call) {
    const Json sent = sentSave(call);
    Json &kept = call.save.sections(), &seen = call.record["seen"];
    // The sent save replaces the kept one when there is none yet or when the game asks for it;
    // otherwise just its new entries are added.
    if (!kept.contains(PROFILE) || call.number("rewrite") == 1 || call.number("reset") == 1) {
        kept = ownSections(sent);
        // What these entries did is in the sections already. Only their numbers are noted, or the
        // next save with the same entries would apply them again.
        for (const Json& entry : valueOf(sent, ENTRIES))
            saveChange::remember(seen, ObjectUtil::text(entry, "number"));
    } else {
        addEntries(call, sent);
    }
    // Before the copy is made, so that the save that is kept and the one that is sent have the
    // same lives.
    call.save.countLives();
    // A copy, as the entries are meant for the answer and not for the kept save.
    Json save = kept;
    save[ENTRIES] = countedEntries(call);
    return {{"save", std::move(save)}};
}

// ---- For developers

Json setProfile(Call& call, const char* key, const char* parameter) {
    if (call.number(parameter) < 0)
        throw Refusal{std::string(parameter) + " is below 0"};
    call.save.profile()[key] = call.number(parameter);
    return wholeSave(call);
}

Json reset(Call& call) {
    // Both fills the player's save and names it, so the loop below writes into the save itself.
    Json& save = call.save.sections() = offline::newSave(call.now());
    for (const char* section : {HEROES, RESOURCES})
        save[section] = call.world.players.config(section);
    // clear empties a value but keeps its kind, so a list stays a list. "seen" and "orders" aren't
    // cleared: old entries stay counted after a reset, and order ids go on rising.
    for (const char* part : {"mail", "locks", "daily", "wheel", "chests", "event"})
        call.record[part].clear();
    return wholeSave(call);
}

}

std::span<const Method> playMethods() {
    // Static, because the span that is returned only points at it. Behind the function come the
    // needed numbers, then the needed texts, then the place, so a row with texts alone has empty
    // braces before them.
    static const Method METHODS[] = {
        {"auth", logIn, {}, {"access_token", "friends_list"}},
        {"auth/getprofile", getProfile},
        {"main/addLifeAdv", asTheGame},
        {"level/prepare", nothing, {"id"}},
        {"level/start", asTheGame, {"id"}},
        {"level/end", endLevel, {"id", "score", "stars", "complete"}, {"skill_id", "count"}},
        {"level/gettop", getTop, {"id"}, {"friends_list"}},
        {"level/removeCounterSkill", asTheGame, {"skill_id"}},
        {"main/removebooster", asTheGame, {"booster_id"}},
        {"heroes/get", asTheGame},
        {"heroes/levelup", asTheGame, {"heroes_id"}},
        {"resource/get", asTheGame},
        {"resource/openchest", openChest, {"location"}},
        {"resource/getchests", getChests},
        {"shop/buy", buy, {"id", "count", "in_level"}, {"type"}},
        {"shop/buymultiple", buyMultiple, {"in_level"}, {"items"}},
        {"social-payment/checkexist", checkPayment, {"counter"}, {"payment_time"}},
        {"mobile-sync/online", takeSave, {}, {"save"}},
        {"system/setlife", [](Call& call) { return setProfile(call, "life", "life"); }, {"life"}},
        {"system/setlevel", [](Call& call) { return setProfile(call, "level", "level"); }, {"level"}},
        {"system/setregdate",
         [](Call& call) { return setProfile(call, "register", "regDate"); },
         {"regDate"}},
        {"system/reset", reset},
        {"core/auth/run", packBonuses, {}, {}, Method::MOBILE},
        {"core/auth/getpaidtype", paidType, {}, {}, Method::MOBILE},
        {"sync", synchronizeGuest, {}, {"save"}, Method::MOBILE},
        {"payment/pay",
         verifyPurchase,
         {},
         {"item", "order_id", "receipt", "signature", "nonce"},
         Method::VERIFY},
    };
    return METHODS;
}

}
