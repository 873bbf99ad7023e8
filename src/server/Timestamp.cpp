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

namespace {

// In milliseconds, as all here.
struct DeviceTime {
    int64_t began = DateUtil::now() - DateUtil::uptime();
    std::string network = SaveBook::GUEST;
    std::map<std::string, int64_t> ahead; // of each network's server that was asked for in this run

    // The time of day at the start of the run, and what has passed since.
    int64_t now() const { return began + DateUtil::uptime(); }
};

PerRun<DeviceTime> device;

// By networks, how far the time of day was ahead of the server's when that last told it.
ValueGroup& knownDifferences() {
    return Machine::current().store.group("serverTime");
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

int64_t Timestamp::setServerTime(int64_t seconds, const std::string& network) {
    constexpr int64_t TRIFLE = 2000; // what an answer's way may take
    const int64_t moved = seconds - timeOf(network);
    device->ahead[network] = device->now() - seconds * 1000;
    if (network == SaveBook::GUEST)
        return moved;
    const int64_t ahead = DateUtil::now() - seconds * 1000;
    const Json& known = knownDifferences().get(network);
    if (!known.is_number_integer() || std::abs(known.get<int64_t>() - ahead) > TRIFLE)
        knownDifferences().set(network, ahead);
    return moved;
}
