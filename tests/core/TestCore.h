// A machine for tests together with core services that start afresh, and what they log.
#pragma once

#include "core/AppConfig.h"
#include "core/Device.h"
#include "core/FileUtil.h"
#include "core/InternetChecker.h"
#include "core/LoggedLines.h"
#include "core/Preferences.h"
#include "core/URLRequester.h"
#include "tools/TestMachine.h"

struct TestCore : TestMachine {
    explicit TestCore(const std::filesystem::path& root = {}) : TestMachine(root) { reset(); }
    ~TestCore() { reset(); }

    LoggedLines logged;

private:
    static void reset() {
        AppConfig::reset();
        Device::reset();
        FileUtil::reset();
        InternetChecker::reset();
        Preferences::reset();
        URLRequester::reset();
    }
};
