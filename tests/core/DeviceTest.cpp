// What the game makes of devices and browsers that it does not run on today.
#include "core/TestCore.h"
#include "tools/FakePage.h"

#include <gtest/gtest.h>
#include <nlohmann/json.hpp>

TEST(Device, IsNamedAndSortedByWhatItsSystemSays) {
    const struct {
        const char *system, *text;
        double dpi;
        const char *name, *art;
        // The dpi rounded up to the next of 160, 240, 320, 480 and 640: 160 stays, 161 becomes 240
        // and 321 becomes 480.
        int bucket;
    } TABLE[] = {
        {"iOS", "iPhone OS 5.1 iPad4,2", 160, "ipad3", "IOS", 160},
        {"iOS", "iPhone OS 8.1 iPhone7,2", 161, "unknown", "IOS", 240},
        {"iOS", "OS", 320, "android", "IOS", 320},
        {"Android", "Linux 3.4", 321, "android", "AND", 480},
        {"Other", "Mac OS 5", 481, "android", "EMU", 640},
    };
    for (const auto& row : TABLE) {
        SCOPED_TRACE(row.text);
        // A new core for each row, so that nothing found out about the device before is carried
        // into the next.
        TestCore core;
        PhoneFacts& facts = core.machine.phone.facts;
        facts.system = row.system;
        facts.systemText = row.text;
        facts.screenDpi = row.dpi;
        Device::initialize();
        EXPECT_EQ(Device::deviceName(), row.name);
        EXPECT_STREQ(Device::artPlatformType(), row.art);
        EXPECT_EQ(Device::DPI(), row.bucket);
    }
}

TEST(Browser, IsAskedOnlyWhereThereIsAPage) {
    TestCore core;
    EXPECT_FALSE(Log::browserInfo());
    // From here on there is a page to ask, and the same call that failed above finds the browser's
    // name.
    FakePage page;
    page.answers["window.navigator.userAgent.toString"] = "Lynx";
    EXPECT_TRUE(Log::browserInfo());
}

TEST(Run, LeavesNothingToTheNextOne) {
    for (int run = 0; run < 2; ++run) {
        TestCore core;
        EXPECT_FALSE(AppConfig::has("life_recover"));
        EXPECT_TRUE(InternetChecker::isInternetAvailable());
        EXPECT_FALSE(Device::isMobile());
        // Changes all that was checked above, and only after the checks, so it is the second round
        // that would notice anything left over.
        AppConfig::initialize({{"life_recover", 5}}, Json::object());
        InternetChecker::goOfflineOnNetworkError();
        Device::initialize();
    }
}
