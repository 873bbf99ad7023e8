/*
 * Repeats one question to the game server until the payment is there or the tries run out. ask()
 * and answered() take turns by way of the server and the clock, and the server sets the pause
 * between them. Counter, callback and guard belong to a single poll at a time.
 */
#include "attic/services/LastOrderPoll.h"

#include "core/Log.h"
#include "core/SystemManager.h"

#include <nlohmann/json.hpp>

#include <algorithm>

LastOrderPoll::LastOrderPoll(SystemManager& systemManager)
    : _systemManager(systemManager),
      _server(*systemManager.getController<ServerConnection>()) {
    static constexpr Event<Json> PAYMENT_TIME{"payment_time_change"};
    _server.registerServiceEvent("payment_time", PAYMENT_TIME);
    _timeListener = _server.on(PAYMENT_TIME, [this](const Json& time) {
        // JsonReader reads by name, so the bare value is wrapped first; the old time is the
        // fallback.
        const Json section = {{"payment_time", time}};
        _paymentTime = JsonReader(section, LOG).longInteger("payment_time", _paymentTime);
    });
}

void LastOrderPoll::checkComleteLastOrder(std::function<void(bool)> done) {
    // Answers and timers of an earlier poll must not count on in the new one. Its callback is
    // replaced without being called.
    _polling.reset();
    _done = std::move(done);
    _counter = 0;
    ask();
}

void LastOrderPoll::ask() {
    _server.apiRequest("social-payment/checkexist", {{"payment_time", _paymentTime}, {"counter", _counter}},
                       _polling.guard([this](const ServerAnswer& answer) { answered(answer); }));
}

void LastOrderPoll::answered(const ServerAnswer& answer) {
    constexpr double USUAL_SECONDS = 1;
    const std::string line = "CashShopService.checkComleteLastOrderHandler ";
    const JsonReader status(answer.data, "social-payment/checkexist");
    // Questions carry the counters 0 to 10: the tenth answer makes it 10 and may still lead to
    // another question, the eleventh makes it 11 and ends the poll.
    const bool isTooLate = ++_counter > MAX_COUNT_PAYMENT_CHECK;
    if (isTooLate || status.integer("payment_status", 0) == 1) {
        Log::log(LOG, this, line + (isTooLate ? "ERROR" : "SUCCESS"));
        // _done is emptied before the call, so the callback can start a new poll without its own
        // callback being wiped afterwards.
        return std::exchange(_done, nullptr)(!isTooLate);
    }
    const double seconds = std::max(0.0, status.number("payment_status_timeout", USUAL_SECONDS));
    Log::log(LOG, this, line + "setTimeout:", seconds * 1000);
    _systemManager.clock().call(seconds, _polling.guard([this] { ask(); }));
}
