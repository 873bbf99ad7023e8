/*
 * Keeps one answer for each key of method and level, and gives it out while its question is still
 * the same. refresh() calls back with a known answer, asks the server if there is none or it is
 * too old, and has keep() store a real reply. keep() then carries the player's earlier score over
 * into the new top through updateTopScore().
 */
#include "server/CacheService.h"

#include "core/utils/DateUtil.h"
#include "core/utils/ObjectUtil.h"

#include <nlohmann/json.hpp>

struct CacheService::Known {
    Json question, answer;
    int64_t toldAt; // by the clock that nobody can set
};

// The other parameters are not in the key, so a question with new friends replaces the old answer
// instead of lying beside it.
static std::string keyOf(std::string_view method, const Json& parameters) {
    return std::string(method) + ObjectUtil::text(parameters, "id") +
           ObjectUtil::text(parameters, "is_sublevel");
}

// The pointer holds until keep() replaces the answer under this key, so copy what must last
// longer.
const Json* CacheService::known(std::string_view method, const Json& parameters) const {
    const auto known = _answers.find(keyOf(method, parameters));
    return known != _answers.end() && known->second->question == parameters ? &known->second->answer
                                                                            : nullptr;
}

void CacheService::refresh(std::string_view method, const Json& parameters, int64_t seconds,
                           ServerConnection::Callback callback) {
    constexpr int64_t MILLISECONDS = 1000;
    const std::string key = keyOf(method, parameters);
    const Json* before = known(method, parameters);
    if (before) {
        // Worked out before the callback, which may replace the entry. FOR_THE_RUN is about 68
        // years in seconds, and the product still fits 64 bits.
        const bool isOld = DateUtil::uptime() - _answers[key]->toldAt >= seconds * MILLISECONDS;
        const Json answer = *before; // the callback may change what is known
        if (callback)
            callback({answer, "", false});
        if (!isOld)
            return;
    }
    // What went wrong, or was made up without the server, is asked for again.
    auto answered = [=, this, isKnown = before != nullptr](const ServerAnswer& answer) {
        const bool isTrue = answer.ok() && !answer.isEmulated;
        if (isTrue)
            keep(key, parameters, answer.data);
        // Read back from the store, as keep() may have raised the player's score in it. A failure
        // is passed on only to a caller who has had no answer yet.
        if (callback && isTrue)
            callback({Json(_answers[key]->answer), "", false});
        else if (callback && !isKnown)
            callback(answer);
    };
    _server.apiRequest(method, parameters, _alive.guard(std::move(answered)));
}

// The server may not have counted the player's latest win yet when it answers.
void CacheService::keep(const std::string& key, const Json& question, const Json& answer) {
    // The new answer goes in first, because updateTopScore() looks it up there; `before` keeps the
    // old one alive for the loop.
    const std::shared_ptr<Known> before =
        std::exchange(_answers[key], std::make_shared<Known>(Known{question, answer, DateUtil::uptime()}));
    if (!before || before->question != question)
        return;
    const std::string me = ObjectUtil::text(question, "social_id");
    for (const Json& entry : ObjectUtil::valueOf(before->answer, "level_top"))
        if (ObjectUtil::text(entry, "user_id") == me)
            updateTopScore(ObjectUtil::integer(question, "id"), question.contains("is_sublevel"),
                           ObjectUtil::integer(entry, "score"), me);
}

void CacheService::updateTopScore(int level, bool isSublevel, int score, const std::string& userID) {
    Json parameters = {{"id", level}};
    if (isSublevel)
        parameters["is_sublevel"] = 1;
    auto known = _answers.find(keyOf("level/gettop", parameters));
    if (known == _answers.end())
        return;
    Json& answer = known->second->answer;
    auto top = answer.find("level_top");
    if (top == answer.end() || !top->is_array())
        return;
    for (Json& entry : *top)
        if (ObjectUtil::text(entry, "user_id") == userID) {
            // The higher score wins: with 5200 known and 4800 from the server, 5200 stays.
            entry["score"] = std::max(score, ObjectUtil::toInteger(entry.value("score", Json())));
            return;
        }
    top->push_back({{"score", score}, {"level", level}, {"user_id", userID}});
}
