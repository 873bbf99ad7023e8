// Runs things only when online, and waits with a time limit for slow ones: a login, a purchase, a price list.
#pragma once

#include "core/BaseManager.h"

#include <functional>
#include <map>
#include <memory>
#include <optional>

enum class WaitAction { SOCIALCONNECT, PRICELIST, HARD_PURCHSE, INAPP_PURCHSE, TIMEOUT, REQUEST };

enum class WaitStatus {
    DONE,
    TIMEOUT,
    ERROR,
    DISCONNECT,       // it failed while offline
    CHECKING_TIMEOUT, // the store sold, but the confirmation ran out of time
    CANCELED,         // by the player
    IN_PROCESS,       // another purchase is still going on
};

// Watches one kind of operation until it ends. Each kind is written in the room of what it watches.
class OperationInspector : public EventDispatcher {
public:
    static constexpr Event<WaitStatus> RESULT{"event_socail_connection_result"};

    // `terminate` ends the operation when its time is up.
    virtual void inspect(std::function<void()> terminate) = 0;
    // Why a new operation can't begin now, if so.
    virtual std::optional<WaitStatus> refusal() const { return std::nullopt; }
};

class InternetConnectionManager : public BaseManager {
public:
    static constexpr const char* LOG = "InternetConnectionManager";

    void setInspector(WaitAction action, std::shared_ptr<OperationInspector> inspector);

    // Calls one of both; true when online.
    bool check(const std::function<void()>& offline, const std::function<void()>& online = nullptr);

    // A wait that is refused ends at once, and whoever waits already goes on.
    std::optional<WaitStatus> refusal(WaitAction action) const;

    // `result` hears how it ended for as long as the returned handle stands. Whoever waits for the same
    // action shares its inspector, whose time then starts anew.
    [[nodiscard]] Listener wait(WaitAction action, std::function<void(WaitStatus)> result,
                                std::function<void()> terminate = nullptr);

    void dispose() override;

private:
    std::map<WaitAction, std::shared_ptr<OperationInspector>> _inspectors;
};
