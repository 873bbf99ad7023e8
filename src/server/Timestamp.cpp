#include "server/Timestamp.h"

#include "core/utils/DateUtil.h"
#include "platform/machine/PerRun.h"

static PerRun<int64_t> deviceAhead; // seconds by which its clock is ahead of the server's

int64_t Timestamp::time() {
    return DateUtil::unixTime() - *deviceAhead;
}

void Timestamp::setServerTime(int64_t seconds) {
    *deviceAhead = DateUtil::unixTime() - seconds;
}
