/*
 * Turns a method and its parameters into a form and hands it to the queue. Who is playing and the
 * time are fixed when send() is called, while the parameters, the session key and the crypt key
 * are read only when the request's turn comes. So a request that waits behind a login still speaks
 * for the player who made it, yet carries the key which that login brought.
 */
#include "server/GameServerTransport.h"

#include "core/config/AppConfig.h"
#include "core/config/Device.h"
#include "core/utils/StringUtil.h"
#include "platform/basics/Codec.h"
#include "platform/machine/Machine.h"
#include "server/Timestamp.h"

#include <nlohmann/json.hpp>

#include <random>

// XOR with the key repeated: with three bytes of key, the byte at place 4 meets key[1]. Doing it
// twice restores the text. The key must not be empty, which formOf() checks.
static std::string scrambled(std::string text, std::string_view key) {
    for (size_t place = 0; place < text.size(); ++place)
        text[place] = static_cast<char>(text[place] ^ key[place % key.size()]);
    return text;
}

GameServerTransport::GameServerTransport(const MobileConfigVO& config)
    : _config(config),
      _queue(config.requestTimeout),
      _instance(std::to_string(std::random_device()())) {
    setPlayer(SocialNetwork::NO, "");
}

void GameServerTransport::setPlayer(std::string network, std::string socialID) {
    _network = std::move(network);
    _socialID = _network == SocialNetwork::NO ? Machine::current().phone.facts.deviceId : std::move(socialID);
    // A new string instead of a cleared one: requests of the player before still hold the old key,
    // and the next login cannot change it.
    _sessionKey = std::make_shared<std::string>();
}

void GameServerTransport::setCryptKey(std::string key) {
    if (_config.isGameServerSymmetricEncodingEnabled)
        _cryptKey = std::move(key);
}

void GameServerTransport::send(const std::string& method, std::string url, Json parameters,
                               GameServerQueue::Done done, std::string number) {
    // Null would mean that there is nothing to send, and the common keys can only be merged into
    // an object.
    if (!parameters.is_object())
        parameters = Json::object();
    send(
        method, std::move(url), [parameters = std::move(parameters)] { return parameters; }, std::move(done),
        std::move(number));
}

void GameServerTransport::send(const std::string& method, std::string url, Parameters parameters,
                               GameServerQueue::Done done, std::string number) {
    if (number.empty())
        number = newNumber();
    // The number "812/7" gives the request 7; the part after the slash must begin with digits, or
    // stoll throws.
    const Json common = {{"act", method},
                         {"ln", AppConfig::languageCode()},
                         {"instance", _instance},
                         {"request", std::stoll(number.substr(number.find('/') + 1))},
                         {"mob_platform", _config.platform},
                         {"tovu_id", Machine::current().phone.facts.deviceId},
                         {"sn_name", _network},
                         {"social_id", _socialID}};
    auto form = [this, parameters = std::move(parameters), common, time = Timestamp::timeOf(_network),
                 sessionKey = _sessionKey]() -> std::optional<HttpValues> {
        Json whole = parameters();
        if (whole.is_null())
            return std::nullopt;
        // The common keys replace the caller's of the same name, but emplace leaves a "time" that
        // the caller has set.
        whole.update(common);
        whole.emplace("time", time);
        if (!sessionKey->empty())
            whole["session_key"] = *sessionKey;
        return formOf(whole);
    };
    _queue.send(method, StringUtil::substituteCustom(std::move(url), {{"method", method}}), std::move(form),
                std::move(done));
}

HttpValues GameServerTransport::formOf(const Json& parameters) const {
    HttpValues form;
    // A crypt key leads to Base64 even where that setting is off, because the scrambled bytes can
    // be anything. The whole object then travels in the single field "data"; otherwise each key is
    // a field.
    if (!_cryptKey.empty() || _config.isGameServerEncodeBase64) {
        const std::string text = toText(parameters);
        form.emplace_back("data", Base64Fast::encode(_cryptKey.empty() ? text : scrambled(text, _cryptKey)));
        return form;
    }
    for (auto& [key, value] : parameters.items())
        form.emplace_back(key, ObjectUtil::toText(value));
    return form;
}
