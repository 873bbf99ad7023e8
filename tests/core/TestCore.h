// A machine for tests, with which the core services start afresh, and what they log.
#pragma once

#include "core/LoggedLines.h"
#include "core/config/AppConfig.h"
#include "core/config/Device.h"
#include "core/config/Preferences.h"
#include "core/net/InternetChecker.h"
#include "core/net/URLRequester.h"
#include "core/utils/DateUtil.h"
#include "core/utils/FileUtil.h"
#include "core/utils/MathUtil.h"
#include "tools/TestMachine.h"

struct TestCore : TestMachine {
    explicit TestCore(const std::filesystem::path& root = {}) : TestMachine(root) {
        MathUtil::random = Random(1); // so that what happens by chance happens again
        // The clock that only runs forward follows the time of day, where a test doesn't turn both.
        DateUtil::uptime = [] { return DateUtil::now(); };
    }

    LoggedLines logged;
};
