/*
 * Checks that a report is logged just when its condition is false, and that the log's address is
 * built from a base address and handed to the phone's browser.
 */
#include "attic/developer/Reports.h"
#include "core/TestCore.h"

#include <gtest/gtest.h>

TEST(Reports, TellOnlyWhatFailsAndOpenTheLog) {
    TestCore core;
    assertReport(true, "this holds");
    assertReport(false, "this fails");
    EXPECT_TRUE(core.logged.has("this fails"));
    EXPECT_FALSE(core.logged.has("this holds"));

    std::string opened;
    core.machine.phone.setBrowser([&](const std::string& address) { return !(opened = address).empty(); });
    openLogURLInVrowser(DebugMobileUtils("http://127.0.0.1/"));
    EXPECT_EQ(opened, "http://127.0.0.1/?file=null.txt");
}
