// Texts that the player reads: times, placeholders and prices.
#include "core/utils/CurrencyFormatter.h"
#include "core/utils/DateUtil.h"
#include "core/utils/StringUtil.h"

#include <ctime>
#include <gmock/gmock.h>

TEST(DateUtil, WritesTimesOfDay) {
    std::tm local{};
    // tm_year counts from 1900 and tm_mon from 0, so 115 and 2 mean March 2015.
    local.tm_year = 115, local.tm_mon = 2, local.tm_mday = 7, local.tm_hour = 9, local.tm_min = 5,
    local.tm_sec = 3;
    // Lets mktime find out whether summer time applies, so the test holds in any time zone.
    local.tm_isdst = -1;
    int64_t seconds = std::mktime(&local);
    // now gives milliseconds, hence the .042 below. It is global, so the old function is kept and
    // put back at the end.
    auto clock = std::exchange(DateUtil::now, [=] { return seconds * 1000 + 42; });

    EXPECT_EQ(DateUtil::getCurrentFullTimeString(), "09:05:03.042");
    EXPECT_EQ(DateUtil::getCurrentTimeString("-"), "09-05-03");
    EXPECT_EQ(DateUtil::getCurrentDateString(), "2015.03.07");
    EXPECT_EQ(DateUtil::getDateStringFromUnix(), "07.03.2015");
    DateUtil::now = clock;
}

TEST(DateUtil, WritesDurations) {
    using DateUtil::convertSecondsToTimeString;
    EXPECT_EQ(convertSecondsToTimeString(3725, {.hours = true, .minutes = true, .seconds = true}),
              "01:02:05");
    // 3725 seconds are 1 hour, 2 minutes and 5 seconds. An hour that isn't asked for is dropped,
    // not added to the minutes.
    EXPECT_EQ(convertSecondsToTimeString(3725, {.minutes = true, .seconds = true}), "02:05");
    EXPECT_EQ(convertSecondsToTimeString(3725, {.hours = true, .minutes = true}, " : "), "01 : 02");
    // 90061 is one day, one hour, one minute and one second. The started day counts as 2, while an
    // exact 86400 stays 1.
    EXPECT_EQ(convertSecondsToTimeString(90061, {true, true, true, true}), "2:01:01:01") << "days round up";
    EXPECT_EQ(convertSecondsToTimeString(86400, {.days = true}), "1");
    EXPECT_EQ(convertSecondsToTimeString(0, {}), "");
    // Minutes don't wrap at 60 here.
    EXPECT_EQ(DateUtil::convertSecondsToMinSecString(6000), "100:00");
}

TEST(StringUtil, FillsPlaceholders) {
    // Inserted text isn't searched again, so its own {0} stays.
    EXPECT_EQ(StringUtil::substitute("{1}, {0} and {2}", {"x", "{0}{1}"}), "{0}{1}, x and {2}");
    EXPECT_EQ(StringUtil::substituteCustom("{name}: {name} {other}", {{"name", "<{name}>"}}),
              "<{name}>: <{name}> {other}");
}

TEST(StringUtil, ShortensForTheLog) {
    std::string text = StringUtil::limitDebugString(std::string(200, 'a') + std::string(800, 'b'), 400);
    // Of 1000 characters the first 200 and the last 100 stay, and the number between the dots is
    // the 700 left out.
    EXPECT_EQ(text, std::string(200, 'a') + " ..(700).. " + std::string(100, 'b'));
    // Slightly over the limit, the text is returned whole.
    EXPECT_EQ(StringUtil::limitDebugString(std::string(150, 'a'), 100).size(), 150u);
}

TEST(CurrencyFormatter, NamesCurrenciesInsidePrices) {
    using CurrencyFormatter::replaceSymbolToISO4217;
    EXPECT_EQ(replaceSymbolToISO4217("$0.99"), "USD0.99");
    EXPECT_EQ(replaceSymbolToISO4217("75,00\u00A0руб."), "75,00\u00A0RUB.");
    EXPECT_EQ(replaceSymbolToISO4217("1 299,00 ₽"), "1 299,00 RUB");
    // The sign inside US$ is left alone, as are names that are already codes.
    EXPECT_EQ(replaceSymbolToISO4217("12 US$ EUR kr"), "12 US$ EUR SEK");
    EXPECT_EQ(replaceSymbolToISO4217("£1 ¥2 ＄3"), "GBP1 JPY2 USD3");
}
