// Letters, invitations and locks. The cast answers for itself until somebody logs in under its name.
#include "backstage/server/Methods.h"
#include "core/utils/ObjectUtil.h"

namespace backstage {

namespace {

using ObjectUtil::integer;

// The numbers are those of the request's `type` and are stored in the mailbox, so changing one
// changes the meaning of letters already kept.
enum LetterType {
    GIFT = 1,
    LIFE = 2,
    ASK_LIFE = 3,
    MOVES = 4,
    TIME = 5,
    JAMMED_HELP = 46,
    ASK_RESOURCE = 51,
    RESOURCE = 52
};

constexpr int VIRAL_RESOURCE = 6, GIFT_COINS = 5;
constexpr int64_t LETTER_LIFETIME = 3 * DAY, ANSWER_SECONDS = 10;

// A letter before it lies in a mailbox. `isOwedThanks` becomes "back_reward", which lets
// acceptMail() send the same kind back; `delay` is in seconds and postpones both the arrival and
// the end.
struct Letter {
    std::string from;
    int type;
    std::string requestId = "0"; // of the network's request that went with it
    bool isOwedThanks = false;
    int64_t delay = 0;
};

void addToMailbox(Json& record, const Letter& letter, int64_t now) {
    // The counter only grows, so an id is not used again after its letter has been taken or has
    // ended.
    record["last_letter"] = integer(record, "last_letter") + 1;
    record["mail"].push_back({{"id", record["last_letter"]},
                              {"type", letter.type},
                              {"user_from", letter.from},
                              {"soc_request_id", letter.requestId},
                              {"back_reward", letter.isOwedThanks ? 1 : 0},
                              {"arrives", now + letter.delay},
                              {"ends", now + letter.delay + LETTER_LIFETIME}});
}

// What somebody gets back for a letter of this kind.
int replyTo(int type) {
    return type == ASK_LIFE ? LIFE : type == ASK_RESOURCE ? RESOURCE : type;
}

// A wish is a letter whose reply is of another kind: ASK_LIFE (3) is answered by LIFE (2), while
// GIFT (1) is answered by GIFT and is no wish.
bool isWish(int type) {
    return replyTo(type) != type;
}

// A friend whom nobody has played yet grants a wish by themselves, unless they are away.
void deliver(Call& call, const std::string& to, const Letter& letter) {
    const Person* person = findPerson(to);
    // Nobody writes to themselves: the caller's record is open in `call`, and storing it at the
    // end of the request would overwrite a letter stored here.
    if (!person || !person->plays() || to == call.id)
        return;
    Json record = call.world.players.record(to, call.network);
    // The reply goes into the caller's open record, which the server stores after the method. It
    // arrives ten seconds later and asks for no thanks. The friend's own record stays as it was.
    if (isWish(letter.type) && !record.contains("has_logged_in") && person->trait != Person::AWAY)
        return addToMailbox(call.record, {to, replyTo(letter.type), letter.requestId, false, ANSWER_SECONDS},
                            call.now());
    addToMailbox(record, letter, call.now());
    call.world.players.store(record, to, call.network);
}

void checkRecipients(const Call& call) {
    for (const std::string& id : call.ids("user_to"))
        if (!findRecipient(id))
            throw Refusal{"user_to names a stranger: " + id};
}

Json sendMail(Call& call) {
    const int type = call.number("type");
    if (!std::ranges::count(
            std::array{GIFT, LIFE, ASK_LIFE, MOVES, TIME, JAMMED_HELP, ASK_RESOURCE, RESOURCE}, type))
        throw Refusal{"type is no kind of letter"};
    // All recipients are checked before the first delivery, because deliver() stores a friend's
    // record at once and a later refusal would not take that back.
    checkRecipients(call);
    const std::string requestId = call.text("soc_request_id");
    const bool isOwedThanks = type == LIFE || type == GIFT || isWish(type);
    for (const std::string& to : call.ids("user_to"))
        deliver(call, to, {call.id, type, requestId.empty() ? "0" : requestId, isOwedThanks});
    return Json::object();
}

// A life that has no room is kept in reserve.
void takeContents(Call& call, int type) {
    // With 5 of 5 lives a letter adds to the reserve, with 4 of 5 to the lives. JAMMED_HELP sets a
    // mark and doesn't count, so two letters leave it at 1. The kinds without a branch leave the
    // save alone.
    Json& profile = call.save.profile();
    if (type == LIFE && integer(profile, "life") >= integer(profile, "max_life"))
        profile["reserved_life"] = integer(profile, "reserved_life") + 1;
    else if (type == LIFE)
        call.save.addLives(1);
    else if (type == GIFT)
        call.save.addCoins(GIFT_COINS);
    else if (type == RESOURCE)
        call.save.addResource(VIRAL_RESOURCE, 1);
    else if (type == JAMMED_HELP)
        call.record["jammed_help"] = 1;
}

// Takes the named letters out of the mailbox, credits their contents and sends replies. Letters
// that are not named, or have not arrived yet, stay.
Json acceptMail(Call& call) {
    const std::vector<std::string> ids = call.ids("id");
    const bool returnsGifts =
        call.text("life_backward_send") == "true" || call.number("life_backward_send") == 1;
    Json kept = Json::array();
    // The loop runs over the list taken out of the record, and `kept` replaces the mailbox
    // afterwards. Anything added to the caller's mailbox meanwhile would be lost; nothing is,
    // because the replies sent below are no wishes and so go to the other player's record.
    for (const Json& letter : std::exchange(call.record["mail"], Json::array())) {
        const int type = integer(letter, "type");
        const bool isNamed = std::ranges::count(ids, ObjectUtil::text(letter, "id")) > 0 &&
                             letter.value("arrives", int64_t{0}) <= call.now();
        if (!isNamed) {
            kept.push_back(letter);
            continue;
        }
        takeContents(call, type);
        // A wish is granted whenever it is accepted, other letters are returned only on request.
        // The reply leaves `isOwedThanks` false, which ends the exchange: a gift sent back arrives
        // with "back_reward" 0 and is not returned again.
        if (isWish(type) || (returnsGifts && integer(letter, "back_reward") == 1))
            deliver(call, ObjectUtil::text(letter, "user_from"), {call.id, replyTo(type)});
    }
    // Must come before mailSection(), which reads the mailbox from the record.
    call.record["mail"] = kept;
    Json data = call.save.answerWith({"profile", "time_life_recover", "resources"})["data"];
    data.update({{"mail", mailSection(call)}, {"jammed_help", integer(call.record, "jammed_help")}});
    return data;
}

Json sendInvite(Call& call) {
    checkRecipients(call);
    // Kept by id, so inviting somebody again just renews the time.
    for (const std::string& id : call.ids("user_to"))
        call.record["invited"][id] = call.now();
    return Json::object();
}

// `records` must be an array already, since get_ref throws on another type. A record that ends
// exactly now is dropped, and one without "ends" stays.
void dropEnded(Json& records, int64_t now) {
    std::erase_if(records.get_ref<Json::array_t&>(),
                  [now](const Json& record) { return record.value("ends", INT64_MAX) <= now; });
}

Json setLocks(Call& call) {
    const Json locks = call.json("locks");
    const JsonReader reader(locks, "locks");
    // The duration is turned into a fixed end, from which friendSections() works out what is left.
    // New locks join those already there.
    for (const JsonReader& lock : reader.list())
        call.record["locks"].push_back({{"user_id", lock.text("user_id")},
                                        {"type", lock.integer("type")},
                                        {"ends", call.now() + lock.integerFrom("duration", 1, 365 * DAY)}});
    // Locks may have been added by now, but to the copy of the record that the server throws away
    // on a refusal.
    if (!reader.ok())
        throw Refusal{reader.problem()};
    return Json::object();
}

Json friendRecord(Call& call, const Person& person) {
    const Json record = call.world.players.record(person.id, call.network);
    const Json& profile = record.at("save").at("profile");
    // Only for a friend whose save tells no visit: somebody of level 12 was here 12 * 600 = 7200
    // seconds ago, somebody who is away three days ago.
    const int64_t usualVisit = call.now() - (person.trait == Person::AWAY ? 3 * DAY : person.level * 600);
    return {{"social_id", person.id},
            {"level", integer(profile, "level")},
            {"vip_type", integer(profile, "vip_type")},
            {"last_visit", profile.value("last_visit", usualVisit)},
            {"jammed", person.trait == Person::STUCK}};
}

}

// Ended letters are removed from the record for good; those still on their way stay there but are
// neither listed nor counted.
Json mailSection(Call& call) {
    dropEnded(call.record["mail"], call.now());
    Json list = Json::array();
    // Each letter is copied, so the fields changed and erased below remain in the record. With
    // arrival at 1000, end at 1500 and now at 1100, the answer has the date 1000000 in
    // milliseconds and a lifetime of 400 seconds.
    for (Json letter : call.record["mail"]) {
        const int64_t arrives = letter.value("arrives", call.now());
        if (arrives > call.now())
            continue;
        letter["date"] = arrives * 1000;
        letter["lifetime"] = letter.value("ends", arrives + LETTER_LIFETIME) - call.now();
        letter.erase("arrives");
        letter.erase("ends");
        list.push_back(std::move(letter));
    }
    return {{"list", list}, {"count", list.size()}};
}

Json friendSections(Call& call) {
    // The first login brings three letters, except one from the player's own character. The flag
    // is set even when the programme wants no letters, so they don't come later. It also stops
    // deliver() from granting wishes in this player's name.
    if (!call.record.contains("has_logged_in") && call.world.programme.letters)
        for (const Letter& letter : {Letter{"gretel", LIFE, "0", true}, Letter{"rapunzel", GIFT},
                                     Letter{"aladdin", ASK_LIFE, "0", true}})
            if (letter.from != call.id)
                addToMailbox(call.record, letter, call.now());
    call.record["has_logged_in"] = true;

    Json friends = Json::array(), locks = Json::array();
    for (const std::string& id : call.ids("friends_list"))
        if (const Person* person = findPerson(id); person && person->plays() && id != call.id)
            friends.push_back(friendRecord(call, *person));
    // Ended locks go first, or they would be sent with a duration of zero or less.
    dropEnded(call.record["locks"], call.now());
    for (const Json& lock : call.record["locks"])
        locks.push_back({{"user_id", lock.at("user_id")},
                         {"type", lock.at("type")},
                         {"duration", lock.at("ends").get<int64_t>() - call.now()}});
    return {{"friends", friends},
            {"locks", locks},
            {"mail", mailSection(call)},
            {"jammed_help", integer(call.record, "jammed_help")}};
}

std::span<const Method> friendMethods() {
    // After the name and the function come the keys that must be integers, then those that must
    // merely be present; checkValues() reads both lists. The table is static because the span only
    // points to it.
    static const Method METHODS[] = {
        {"mail/get", [](Call& call) { return Json{{"mail", mailSection(call)}}; }},
        {"mail/send", sendMail, {"type"}, {"user_to"}},
        {"mail/accept", acceptMail, {}, {"id"}},
        {"main/sendinvite", sendInvite, {}, {"user_to"}},
        {"lock/setmulti", setLocks, {}, {"locks"}},
    };
    return METHODS;
}

}
