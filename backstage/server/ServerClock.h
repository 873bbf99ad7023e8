// The server's own time, in seconds since 1970. A phone's clock may be wrong, but never the server's.
#pragma once

#include "core/utils/DateUtil.h"

namespace backstage {

inline std::function<int64_t()> serverTime = DateUtil::unixTime;

}
