#include "server/Timestamp.h"

#include "core/DateUtil.h"

int64_t Timestamp::time() {
    return DateUtil::unixTime() - _ahead;
}

void Timestamp::setServerTime(int64_t seconds) {
    _ahead = DateUtil::unixTime() - seconds;
}
