#include "server/Timestamp.h"

#include "core/utils/DateUtil.h"
#include "platform/machine/PerRun.h"

#include <algorithm>
#include <limits>

static PerRun<int64_t> deviceAhead; // seconds by which its clock is ahead of the server's

int64_t Timestamp::time() {
    return DateUtil::unixTime() - *deviceAhead;
}

int Timestamp::secondsUntil(int64_t moment) {
    return static_cast<int>(std::clamp<int64_t>(moment - time(), 0, std::numeric_limits<int>::max()));
}

void Timestamp::setServerTime(int64_t seconds) {
    *deviceAhead = DateUtil::unixTime() - seconds;
}
