/*
 * Answers the game's requests: it finds the method by place and name, checks the values and the
 * session, runs the method on a copy of the player's record and stores the result. The record also
 * keeps the latest answers and the numbers of requests carried out, so that a repeated request has
 * no second effect. Refusals thrown on the way become an answer with "error".
 */
#include "backstage/server/GameServer.h"

#include "backstage/server/ServerClock.h"
#include "core/utils/ObjectUtil.h"
#include "server/SaveChange.h"
#include "server/offline/Answers.h"

#include <sstream>

namespace backstage {

namespace {

constexpr size_t ANSWERS_KEPT = 4; // for requests that come again

Method::Place placeNamed(const std::string& place) {
    if (isNetwork(place))
        return Method::NETWORK;
    if (place != "mobile" && place != "verify")
        throw Refusal{"unknown network: " + place};
    return place == "mobile" ? Method::MOBILE : Method::VERIFY;
}

// The place is compared too, so one name may stand for different methods at different places.
const Method& findMethod(Method::Place place, const std::string& name) {
    for (const auto& methods : {playMethods(), friendMethods(), presentMethods()})
        for (const Method& method : methods)
            if (method.name == name && method.place == place)
                return method;
    throw Refusal{"unknown method: " + name};
}

// Problems gather in the reader and are thrown as one refusal at the end. Keys in `texts` need
// only be present, and may be empty.
void checkValues(const Method& method, const Json& values) {
    const JsonReader request(values, method.name);
    if (request.text("act") != method.name)
        request.refuse("act", "the method");
    for (const char* key : {"instance", "tovu_id", "sn_name", "social_id"})
        if (request.text(key).empty())
            request.refuse(key, "a text");
    request.longInteger("request");
    for (const char* key : method.numbers)
        request.integer(key);
    for (const char* key : method.texts)
        if (!request.has(key))
            request.refuse(key, "a value");
    if (!request.ok())
        throw Refusal{request.problem()};
}

}

int Call::number(std::string_view key) const {
    return ObjectUtil::integer(values, key);
}

std::string Call::text(std::string_view key) const {
    return ObjectUtil::text(values, key);
}

// Splits at semicolons and drops repeats in the order of first appearance: "a;b;a" gives a and b,
// so a friend named twice gets one letter. An empty text gives no ids.
std::vector<std::string> Call::ids(std::string_view key) const {
    std::vector<std::string> found;
    std::istringstream joined(text(key));
    for (std::string one; std::getline(joined, one, ';');)
        if (std::ranges::find(found, one) == found.end())
            found.push_back(one);
    return found;
}

Json Call::json(std::string_view key) const {
    std::string problem;
    std::optional<Json> parsed = parseJson(text(key), key, &problem);
    if (!parsed || !parsed->is_structured())
        throw Refusal{std::string(key) + " is no JSON list or object"};
    return std::move(*parsed);
}

Json Call::answerAsTheGame(std::string_view name, const Json& parameters) {
    // The name must be one that offline::answer knows, since value() throws on an empty optional.
    const Json answer = offline::answer(name, parameters, save).value();
    if (!answer.contains("data"))
        throw Refusal{ObjectUtil::text(answer, "error")};
    Json data = answer["data"];
    if (name == "level/start") { // the next life is on its way already: nobody may tell how the level ends
        save.startRefill();
        // The profile in `data` was taken before the refill started, so it is replaced by the
        // current one.
        data["profile"] = save.profile();
    }
    return data;
}

// Besides refusals this catches JSON errors, such as a missing key asked for with at(). Either way
// the caller's record is left unstored.
Json GameServer::answer(const std::string& place, const std::string& method, const Json& values) {
    try {
        return carryOut(place, method, values);
    } catch (const Refusal& refusal) {
        return {{"error", refusal.why}};
    } catch (const Json::exception& error) {
        return {{"error", method + ": " + error.what()}};
    }
}

Json GameServer::carryOut(const std::string& place, const std::string& name, const Json& values) {
    const Method& method = findMethod(placeNamed(place), name);
    checkValues(method, values);
    const bool isOfNetwork = method.place == Method::NETWORK;
    // Players of a network are kept under its name and their social_id, the others under "no" and
    // their tovu_id.
    const std::string network = isOfNetwork ? place : "no";
    const std::string id = ObjectUtil::text(values, isOfNetwork ? "social_id" : "tovu_id");
    if (isOfNetwork && ObjectUtil::text(values, "sn_name") != network)
        throw Refusal{"sn_name is not the network of this address"};

    Json record = _world.players.record(id, network);
    // A login shows an access token, because its session key is only made in run(). Later network
    // requests must bring that key.
    if (name == "auth") {
        const Person* owner = _world.seal.ownerOfToken(network, ObjectUtil::text(values, "access_token"));
        if (!owner || owner->id != id)
            throw Refusal{"wrong access_token"};
    } else if (isOfNetwork && ObjectUtil::text(values, "session_key") != sessionKey(network, id, record)) {
        throw Refusal{"no session"};
    }

    // A request that comes again has lost its answer on the way, and must not be carried out twice. The game
    // may also have told of it in a save.
    const std::string number =
        ObjectUtil::text(values, "instance") + "/" + ObjectUtil::text(values, "request");
    for (const Json& earlier : ObjectUtil::valueOf(record, "answers"))
        if (earlier.at("number") == number) {
            // The stored answer goes out with a fresh time, and nothing is run or stored.
            Json answer = earlier.at("answer");
            if (answer.contains("data"))
                answer["data"]["time"] = serverTime();
            return answer;
        }

    Json& seen = record["seen"];
    // A number can be known although its answer is no longer kept. The player's present profile is
    // then sent instead of carrying the request out again.
    const bool isKnown = std::ranges::find(seen, Json(number)) != seen.end();
    const Json answer =
        run(isKnown ? findMethod(Method::NETWORK, "auth/getprofile") : method, network, id, values, record);
    // Looked up afresh, because run() may have replaced the record and `seen` would then refer to
    // the old contents. Refused requests are not remembered here, though their answers are kept
    // below.
    if (!isKnown && answer.contains("data"))
        saveChange::remember(record["seen"], number);
    Json& answers = record["answers"];
    // The oldest answer leaves before the new one comes, so the list stays at four.
    if (answers.size() >= ANSWERS_KEPT)
        answers.erase(0);
    answers.push_back({{"number", number}, {"answer", answer}});
    // A change that could not be stored must not be reported as a success.
    if (!_world.players.store(record, id, network))
        throw Refusal{"the player can't be stored"};
    return answer;
}

// A sale that ended while the request was on its way still holds for whoever has seen it.
static int64_t timeOfAsking(const Json& values, int64_t now) {
    constexpr int64_t LONGEST_WAY = 60;
    const int64_t told = JsonReader(values, "a request").longInteger("time", now);
    // With now at 1000, times from 940 to 1000 are taken as told; 939 and 1001 both become 1000.
    return told >= now - LONGEST_WAY && told <= now ? told : now;
}

Json GameServer::run(const Method& method, const std::string& network, const std::string& id,
                     const Json& values, Json& record) {
    const int64_t now = serverTime();
    const std::string name(method.name);
    // The method and the save editor work on this copy. It replaces the record only on success, so
    // a refusal halfway leaves no trace in the caller's record.
    Json changed = record;
    SaveEditor save(changed["save"], {now, LIFE_RECOVER_SECONDS, _world.players.config("shop_items")});
    save.setAskedAt(timeOfAsking(values, now));
    Call call{_world, name, network, id, values, changed, save};
    if (method.place == Method::NETWORK) {
        // Lives are brought up to date before the method runs, so that it decides on the current
        // number.
        call.save.countLives();
        call.save.profile()["last_visit"] = now;
    }

    Json data;
    try {
        data = method.answer(call);
    } catch (const Refusal& refusal) {
        return {{"error", refusal.why}};
    }
    record = std::move(changed);
    data["time"] = now;
    // Made after the record was replaced, so that the key fits the session the login has left in
    // it.
    if (name == "auth")
        data["profile"]["session_key"] = sessionKey(network, id, record);
    return {{"result", "success"}, {"data", data}};
}

// The key is worked out from the record each time and stored nowhere. A new "session" value in the
// record therefore ends the keys given out before.
std::string GameServer::sessionKey(const std::string& network, const std::string& id,
                                   const Json& record) const {
    return _world.seal.sign("session;" + network + ";" + id + ";" + ObjectUtil::text(record, "session"));
}

}
