/*
 * Carries calls both ways between game and page: outwards through the connected script, inwards as
 * an event whose listener writes its answer into the caller's variable.
 */
#include "platform/machine/PageBridge.h"

#include <nlohmann/json.hpp>

namespace {

struct CallFromPage {
    const Json& arguments;
    std::optional<Json>& result;
};

}

std::optional<Json> PageBridge::call(const std::string& function, const Json& arguments) const {
    if (!_script)
        return std::nullopt;
    return _script(function, arguments);
}

Listener PageBridge::offer(const char* name, Callback callback) {
    return _offers.on(Event<CallFromPage>{name}, [callback = std::move(callback)](const CallFromPage& call) {
        call.result.emplace(callback(call.arguments));
    });
}

std::optional<Json> PageBridge::callGame(const std::string& name, const Json& arguments) {
    // Filled by reference during the dispatch, so it stays empty when nobody offers this name.
    std::optional<Json> result;
    _offers.dispatch(Event<CallFromPage>{name.c_str()}, {arguments, result});
    return result;
}
