/*
 * Hooks into Log::onTrace, gathers the lines and posts them in bundles by a timer. A line moves
 * from _waiting to _underWay when it is sent and is dropped only when the server has answered
 * well.
 */
#include "developer/LiveLog.h"

#include "core/DateUtil.h"
#include "core/Log.h"
#include "core/ObjectUtil.h"
#include "platform/machine/Machine.h"

#include <nlohmann/json.hpp>

#include <random>

// The same for this device at every start.
static int deviceNumber() {
    constexpr const char* KEY = "mydebugid";
    ValueGroup& store = Machine::current().store.group("debug");
    // 0 means that no number was drawn yet, so the draw gives 1 to 2999.
    if (ObjectUtil::toInteger(store.get(KEY)) == 0) {
        store.set(KEY, 1 + static_cast<int>(std::random_device()() % 2999));
        store.flush();
    }
    return ObjectUtil::toInteger(store.get(KEY));
}

LiveLog::LiveLog(std::string address) : _address(std::move(address)), _otherTrace(Log::onTrace) {
    const bool isApple = Machine::current().phone.facts.system == "iOS";
    _name = "play_" + DateUtil::getCurrentDateString() + "_" + DateUtil::getCurrentTimeString("-") +
            (isApple ? "__ios" : "__andr") + "(" + std::to_string(deviceNumber()) + ")";
    // Whoever listened before still gets each line first, and the destructor gives the hook back
    // to them.
    Log::onTrace = [this](const std::string& line) {
        if (_otherTrace)
            _otherTrace(line);
        _waiting.push_back(line);
    };
    _timer = Machine::current().clock.repeat(INTERVAL, [this] { send(); });
    Log::log(LOG, "the log can be followed as", _name);
}

LiveLog::~LiveLog() {
    Machine::current().clock.cancel(_timer);
    Log::onTrace = std::move(_otherTrace);
}

void LiveLog::send() {
    // One bundle at a time, or a slow answer would let later lines overtake earlier ones.
    if (!_underWay.empty() || _waiting.empty())
        return;
    _underWay = std::exchange(_waiting, {});
    std::string text;
    for (const std::string& line : _underWay)
        text.append(text.empty() ? "" : "\n").append(line);
    _transfer = Machine::current().http.send(
        {.url = _address + "logger.php", .post = true, .form = {{"ll_name", _name}, {"ll_log", text}}},
        [this](const HttpAnswer& answer) { sent(answer.ok()); });
}

// What did not arrive goes first the next time.
void LiveLog::sent(bool isReceived) {
    // If A and B failed while C was written, _waiting becomes A, B, C.
    if (!isReceived)
        _waiting.insert(_waiting.begin(), _underWay.begin(), _underWay.end());
    _underWay.clear();
}
