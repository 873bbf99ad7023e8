#include "server/Timestamp.h"

#include "core/utils/DateUtil.h"
#include "platform/machine/Machine.h"
#include "platform/machine/PerRun.h"
#include "server/SaveBook.h"

#include <algorithm>
#include <cstdlib>
#include <limits>
#include <map>
#include <nlohmann/json.hpp>
#include <set>

namespace {

// In milliseconds, as all here.
struct DeviceTime {
    int64_t began = DateUtil::now() - DateUtil::uptime();
    std::string network = SaveBook::GUEST;
    std::map<std::string, int64_t> ahead; // of each network's server that was asked for in this run
    std::set<std::string> told;           // the networks whose servers have told their time in this run

    // The time of day at the start of the run, and what has passed since.
    int64_t now() const { return began + DateUtil::uptime(); }
};

PerRun<DeviceTime> device;

// By networks, how far the time of day was ahead of the server's when that last told it.
ValueGroup& knownDifferences() {
    return Machine::current().store.group("serverTime");
}

// The same where the clock had fallen behind the save's own time, until a server tells the time.
ValueGroup& guessedDifferences() {
    return Machine::current().store.group("guessedTime");
}

int64_t aheadOf(const std::string& network) {
    const auto [ahead, isNew] = device->ahead.try_emplace(network, 0);
    if (const Json& known = knownDifferences().get(network); isNew && known.is_number_integer())
        ahead->second = known;
    return ahead->second;
}

}

int64_t Timestamp::time() {
    return timeOf(device->network);
}

int64_t Timestamp::timeOf(const std::string& network) {
    return (device->now() - aheadOf(network)) / 1000;
}

int Timestamp::secondsUntil(int64_t moment) {
    return static_cast<int>(std::clamp<int64_t>(moment - time(), 0, std::numeric_limits<int>::max()));
}

void Timestamp::follow(const std::string& network) {
    device->network = network;
}

void Timestamp::beginAfter(const std::string& network, int64_t seconds) {
    constexpr int64_t SECOND = 1000, DAY = 86400 * SECOND;
    const int64_t most = device->now() - seconds * SECOND;
    const Json& last = guessedDifferences().get(network);
    if (aheadOf(network) <= most) {
        if (last != aheadOf(network)) // else another account of this network has begun with it in this run
            guessedDifferences().remove(network);
        return;
    }
    // Where the clock was behind in the last run, too, time has passed while the game was closed. More than a
    // day may be a clock that somebody has put right, but not quite.
    const int64_t ahead = last.is_number_integer() ? std::clamp(last.get<int64_t>(), most - DAY, most) : most;
    device->ahead[network] = ahead;
    guessedDifferences().set(network, ahead);
}

int64_t Timestamp::setServerTime(int64_t seconds, const std::string& network, int64_t onTheWay) {
    constexpr int64_t SECOND = 1000, TRIFLE = 2 * SECOND;
    const int64_t known = timeOf(network), earliest = seconds * SECOND;
    const int64_t moment = std::clamp(device->now() - aheadOf(network), earliest, earliest + onTheWay);
    device->ahead[network] = device->now() - moment;
    device->told.insert(network);
    guessedDifferences().remove(network);
    const int64_t moved = timeOf(network) - known;
    const int64_t ahead = DateUtil::now() - moment;
    const Json& difference = knownDifferences().get(network);
    if (!difference.is_number_integer() || std::abs(difference.get<int64_t>() - ahead) > TRIFLE)
        knownDifferences().set(network, ahead);
    return moved;
}

bool Timestamp::isTold(const std::string& network) {
    return device->told.contains(network);
}
