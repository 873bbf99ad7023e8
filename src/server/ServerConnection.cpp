/*
 * Sends requests through the manager and brings the replies together in answered(), which decides
 * between data and error. After a success the sections go out as events first and the asker's
 * callback runs last, so it finds the listeners already informed. After an error no section goes
 * out, and the callback gets an empty object with the error's text.
 */
#include "server/ServerConnection.h"

#include "core/Log.h"
#include "core/config/AppConfig.h"
#include "core/utils/ObjectUtil.h"
#include "server/GameServerManager.h"

#include <nlohmann/json.hpp>

ServerConnection::ServerConnection(std::shared_ptr<GameServerManager> gameServerManager)
    : _manager(std::move(gameServerManager)) {}

namespace {

// A listener or callback that throws must not keep the answer from the others.
template <class Function> void logIfThrows(const char* heading, std::string_view name, Function function) {
    // Only what derives from std::exception is caught; anything else passes through.
    try {
        function();
    } catch (const std::exception& error) {
        Log::error(ServerConnection::LOG, TypeKey::of<ServerConnection>(), heading, name, error.what());
    }
}

std::string errorOf(const Json& response) {
    const Json& error = ObjectUtil::getValueByKeys(response, {"error"});
    // An error comes before data, even if the response has both. Without either, the missing
    // object is itself an error.
    if (ObjectUtil::isTrue(error))
        return ObjectUtil::toText(error);
    return ObjectUtil::getValueByKeys(response, {"data"}).is_object() ? "" : "Server Response Empty Data";
}

}

void ServerConnection::apiRequest(std::string_view method, const Json& parameters, Callback callback) {
    // The name is copied, because the text behind a string_view may be gone when the answer comes.
    auto done = [this, name = std::string(method), callback = std::move(callback)](const Json& response) {
        answered(name, response, callback);
    };
    if (_isDuplicate)
        done({{"error", "the game was started twice"}});
    else
        _manager->sendRequestToSocialServer(std::string(method), parameters, _alive.guard(std::move(done)));
}

void ServerConnection::mobileApiRequest(std::string_view method, const Json& parameters, Callback callback) {
    auto done = [this, name = std::string(method), callback = std::move(callback)](const Json& response) {
        answered(name, response, callback);
    };
    _manager->sendRequestToMobileServer(std::string(method), parameters, _alive.guard(std::move(done)));
}

void ServerConnection::answered(std::string_view method, const Json& response, const Callback& callback) {
    // Static, so that `data` can refer to it without a copy, just as it refers into the response
    // otherwise.
    static const Json NOTHING = Json::object();
    std::string error = errorOf(response);
    const Json& data = error.empty() ? ObjectUtil::getValueByKeys(response, {"data"}) : NOTHING;
    if (error.empty())
        dispatchSections(data);
    else
        Log::error(LOG, this, method, "has failed:", error);
    if (callback)
        logIfThrows("Server Callback Error:", method,
                    [&] { callback({data, error, data.contains("_emulated_")}); });
}

void ServerConnection::registerServiceEvent(std::string_view section, Event<Json> event) {
    // A section has one event: registering it again replaces the earlier one.
    _sections.insert_or_assign(std::string(section), event);
}

void ServerConnection::dispatchSections(Json data) {
    for (auto& [section, value] : data.items())
        if (auto found = _sections.find(section); found != _sections.end())
            logIfThrows("ServerConnection dispatchEventContainingData Error:", section,
                        [&, event = found->second] { dispatch(event, value); });
}

void ServerConnection::duplicateGameStarted() {
    // Set before the event, so that a request made by a listener is already turned down.
    _isDuplicate = true;
    dispatch(DUBLICATE_GAME);
}

void ServerConnection::setCryptKey(const std::string& keyPart) {
    std::string character = AppConfig::characterKey();
    // If either part is empty, the manager isn't given a key at all.
    if (!keyPart.empty() && !character.empty())
        _manager->setCryptKey(keyPart + character);
}
