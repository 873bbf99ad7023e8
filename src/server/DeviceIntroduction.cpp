/*
 * Sends one request at a time to the shared server, and passes its data on as events, ANSWERED
 * before REAL_PACK_BONUS.
 */
#include "server/DeviceIntroduction.h"

#include "core/config/URLConfig.h"
#include "core/net/InternetChecker.h"

#include <nlohmann/json.hpp>

void DeviceIntroduction::introduce() {
    if (_state != State::NONE || URLConfig::mobileAPIURL().empty() || !InternetChecker::isInternetAvailable())
        return;
    _state = State::ON_ITS_WAY;
    _transport.send("core/auth/run", URLConfig::mobileAPIURL(), Json::object(), [this](const Json* answer) {
        // A reply without "data" counts as none. The state must be NONE again, or the repeated
        // introduce() would return at once.
        _state = answer && answer->contains("data") ? State::DONE : State::NONE;
        if (_state == State::NONE)
            return _attempts.again([this] { introduce(); });
        dispatch(ANSWERED, (*answer)["data"]);
        if (const Json& bonuses = ObjectUtil::getValueByKeys(*answer, {"data", "real_pack_bonus"});
            bonuses.is_object())
            dispatch(REAL_PACK_BONUS, bonuses);
    });
}
