#include "support/DebugMobileUtils.h"

#include "core/Log.h"
#include "core/net/InternetChecker.h"
#include "core/utils/DateUtil.h"
#include "core/utils/ObjectUtil.h"
#include "core/utils/StringUtil.h"
#include "platform/basics/Random.h"
#include "platform/machine/Machine.h"

#include <nlohmann/json.hpp>
#include <random>

namespace {

constexpr const char* LOGGER_PAGE = "logger.php";

// The same for this device at every start.
int debugNumber() {
    constexpr const char* KEY = "mydebugid";
    ValueGroup& store = Machine::current().store.group("debug");
    if (ObjectUtil::toInteger(store.get(KEY)) == 0) {
        Random random(std::random_device{}());
        store.set(KEY, static_cast<int>(1000 * (random.unit() + random.unit() + random.unit())));
        store.flush();
    }
    return ObjectUtil::toInteger(store.get(KEY));
}

const char* platformSuffix() {
    const PhoneFacts& facts = Machine::current().phone.facts;
    const auto holds = [](const std::string& text, const char* word) {
        return StringUtil::upperCase(text).find(word) != std::string::npos;
    };
    if (holds(facts.systemText, "WINDOWS"))
        return "__emu";
    if (holds(facts.manufacturer, "MAC") || holds(facts.manufacturer, "IOS") || facts.system == "iOS")
        return "__ios";
    return holds(facts.systemText, "LINUX") ? "__andr" : "";
}

}

DebugMobileUtils::~DebugMobileUtils() {
    if (_timer == 0)
        return;
    Machine::current().clock.cancel(_timer);
    Log::onTrace = std::move(_otherTrace);
}

void DebugMobileUtils::startLiveLog() {
    if (_address.empty())
        return;
    _name = "play_" + DateUtil::getCurrentDateString() + "_" + DateUtil::getCurrentTimeString("-") +
            platformSuffix() + "(" + std::to_string(debugNumber()) + ")";
    _otherTrace = std::exchange(Log::onTrace, [this](const std::string& line) {
        if (_otherTrace)
            _otherTrace(line);
        _pending.push_back(line);
    });
    _timer = Machine::current().clock.repeat(INTERVAL, [this] { sendBatch(); });
    Log::log(LOG, this, "DebugMobileUtils :: livelog :: " + _name);
}

void DebugMobileUtils::sendBatch() {
    if (!_inFlight.empty() || _pending.empty())
        return;
    _inFlight = std::exchange(_pending, {});
    std::string text;
    for (const std::string& line : _inFlight)
        text.append(text.empty() ? "" : "\n").append(line);
    _batch = Machine::current().http.send(
        {.url = _address + LOGGER_PAGE, .post = true, .form = {{"ll_name", _name}, {"ll_log", text}}},
        [this](const HttpAnswer& answer) { batchEnded(answer.ok()); });
}

// What did not arrive goes first the next time.
void DebugMobileUtils::batchEnded(bool isReceived) {
    if (!isReceived)
        _pending.insert(_pending.begin(), _inFlight.begin(), _inFlight.end());
    _inFlight.clear();
}

void DebugMobileUtils::liveLogSeverMoveToSafeDir() {
    if (_address.empty() || !InternetChecker::isInternetAvailable())
        return;
    HttpRequest request{
        .url = _address + LOGGER_PAGE, .post = true, .form = {{"ll_name", _name}, {"movesafe", "1"}}};
    Machine::current().http.send(std::move(request), [](const HttpAnswer&) {}).release();
}

std::string DebugMobileUtils::getAutoLoggerUrl() const {
    return _address.empty() ? "" : _address + "?file=" + _name + ".txt";
}
