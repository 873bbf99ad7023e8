#include "server/CacheService.h"

#include "core/utils/ObjectUtil.h"

#include <nlohmann/json.hpp>

struct CacheService::Known {
    Json question, answer;
};

static std::string keyOf(std::string_view method, const Json& parameters) {
    return std::string(method) + ObjectUtil::text(parameters, "id") +
           ObjectUtil::text(parameters, "is_sublevel");
}

void CacheService::apiRequest(std::string_view method, const Json& parameters,
                              ServerConnection::Callback callback) {
    std::string key = keyOf(method, parameters);
    if (auto known = _answers.find(key); known != _answers.end() && known->second->question == parameters) {
        const Json answer = known->second->answer; // the callback may change what is known
        if (callback)
            callback({answer, "", false});
        return;
    }
    // What went wrong, or was made up without the server, is asked for again.
    auto answered = [this, key, parameters, callback = std::move(callback)](const ServerAnswer& answer) {
        if (answer.ok() && !answer.isEmulated)
            _answers[key] = std::make_shared<Known>(parameters, answer.data);
        if (callback)
            callback(answer);
    };
    _server.apiRequest(method, parameters, _alive.guard(std::move(answered)));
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
            entry["score"] = std::max(score, ObjectUtil::toInteger(entry.value("score", Json())));
            return;
        }
    top->push_back({{"score", score}, {"level", level}, {"user_id", userID}});
}
