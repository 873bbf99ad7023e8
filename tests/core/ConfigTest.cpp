/*
 * Checks how two JSON objects, the configuration and the launch parameters, become the answers of
 * the static getters in AppConfig and URLConfig. A test that depends on the phone sets its facts,
 * then start() hands both objects over, and the getters are asked. The answers rest on shared
 * state, so they can change within a test when a preference or a fact changes. The last two tests
 * do without the fixture and look at how paths are cut and how the screen selects the art.
 */
#include "core/TestCore.h"
#include "core/config/URLConfig.h"
#include "core/net/URLUtil.h"

#include <gmock/gmock.h>
#include <nlohmann/json.hpp>

using testing::ElementsAre;

namespace {

// As TestCore is a base, the tests can name machine and logged directly, and GoogleTest builds a
// new fixture for each test.
struct ConfigTest : testing::Test, TestCore {
    // Called by the test and not by a constructor, so that facts such as the screen's size can be
    // set before Device reads them.
    void start(const char* configuration, const char* launchParameters = "{}") {
        Device::initialize();
        AppConfig::initialize(Json::parse(configuration), Json::parse(launchParameters));
    }
};

}

TEST_F(ConfigTest, LaunchParametersTellWhoPlays) {
    start(
        R"({"character": "abc", "tovu_cross_promo": {"android": {"offer_url": "o1", "ingame_url": "i1"}}})",
        R"({"ab_test": "", "acquisitionChannel": "a::b::c", "first_run": "0", "offer_url": "o2", "network": "fb",
              "tester": 1, "userAgent": "Lynx", "invite": {"inviter_id": 12, "soc_request_id": "r5"}})");
    // An empty ab_test counts as no group at all.
    EXPECT_EQ(AppConfig::userABTestGroup(), "none");
    // The channel is split at "::" and the second piece is the referrer: "a::b::c" gives "b".
    EXPECT_EQ(AppConfig::referrer(), "b");
    EXPECT_TRUE(AppConfig::isFirstRun()) << "any text counts, even a zero";
    // Both objects have an offer_url and the launch parameter wins; ingame_url stands only in the
    // configuration, under android, and is taken from there.
    EXPECT_EQ(AppConfig::offerURL(), "o2");
    EXPECT_EQ(AppConfig::inGameURL(), "i1");
    EXPECT_EQ(AppConfig::socialNetwork(), SocialNetwork::FB);
    EXPECT_EQ(AppConfig::languageCode(), "en");
    EXPECT_EQ(AppConfig::characterKey(), "abc");
    // The id arrives as the number 12 and is read as text.
    EXPECT_EQ(AppConfig::inviterID(), "12");
    EXPECT_EQ(AppConfig::inviteRequestID(), "r5");
    EXPECT_EQ(AppConfig::userAgent(), "Lynx");
    EXPECT_TRUE(AppConfig::isTester());
    EXPECT_FALSE(logged.has("abc")) << "the key that scrambles requests is nobody's business";
}

TEST_F(ConfigTest, TheLanguageIsThePlayersChoiceOrTheDevicesOwn) {
    machine.phone.facts.language = "ru";
    start(R"({"lang_list": "en,de,ru", "mobile_store_links": {"android_ru": "ru", "android_int": "int"}})");
    EXPECT_EQ(AppConfig::languageCode(), "ru");
    EXPECT_EQ(URLConfig::mobileAppInStoreURL(), "ru");
    // The language is worked out anew at each question, so a choice made after start() counts at
    // once and goes before the device's "ru".
    Preferences::setSetting(AppConfig::LANGUAGE_CHOICE, "de");
    EXPECT_EQ(AppConfig::languageCode(), "de");
    // Neither "xx" nor "yy" is in lang_list, so both the choice and the device's language are
    // passed over.
    Preferences::setSetting(AppConfig::LANGUAGE_CHOICE, "xx");
    machine.phone.facts.language = "yy";
    EXPECT_EQ(AppConfig::languageCode(), "en") << "the game doesn't speak them";
}

TEST_F(ConfigTest, AMissingOrWrongValueReadsAsNothing) {
    start(R"({"life_recover": "soon", "stats": 7, "levels_size": "1200", "is_bug_report_attach_log": "off",
              "known": null})");
    // "soon" is no number, so the default of 1500 holds, while the text "1200" below can be read
    // as one.
    EXPECT_EQ(AppConfig::lifeRecover(), 1500);
    EXPECT_EQ(AppConfig::levelsSize(), 1200);
    EXPECT_FALSE(AppConfig::isEnableStatisticNanigans());
    EXPECT_FALSE(AppConfig::isBugReporterAttachLog());
    // The key decides, not its value: a null is still there.
    EXPECT_TRUE(AppConfig::has("known"));
    // Without lang_list there is one empty code, not an empty list, so a loop over the codes runs
    // once.
    EXPECT_THAT(AppConfig::languageCodeArray(), ElementsAre(""));
}

TEST_F(ConfigTest, AConfigurationThatIsNoObjectIsRefusedAndTheRestGoesOn) {
    // This is valid JSON, a single string, so parsing succeeds and it is AppConfig that has to
    // refuse it.
    start(R"("<html>504</html>")", R"({"language": "ru"})");
    EXPECT_TRUE(logged.has("[FATAL_ERROR]!!!!!! "));
    EXPECT_EQ(AppConfig::languageCode(), "ru");
    Preferences::setSetting("isSoundOn", false);
    EXPECT_FALSE(Preferences::getSetting("isSoundOn", true));
}

TEST_F(ConfigTest, AddressesComeFromTheConfiguration) {
    machine.phone.facts.screenWidth = 1920;
    machine.phone.facts.screenHeight = 1200;
    machine.phone.facts.screenDpi = 320;
    start(R"({"lang_list": "en,ru", "lang_list_urls": {"ru": "http://a/russian.json"},
              "language_dir_url": "http://b/translate/", "mobile_language_dir": "data/translate/",
              "version_url": "http://c/assets/mobile_version.json?v=5", "mobile_assets_dir_path": "assets/",
              "mobile_store_links": {"android_ru": "market://r", "android_int": "market://i"}})",
          R"({"language": "ru"})");
    // "en" has no address of its own and gets language_dir_url + "en" + ".json"; the full address
    // given for "ru" goes before that rule.
    EXPECT_THAT(URLConfig::languageURLLookup(), ElementsAre(std::pair{"en", "http://b/translate/en.json"},
                                                            std::pair{"ru", "http://a/russian.json"}));
    EXPECT_EQ(URLConfig::mobileLanguagePathLookup().at("ru"), "data/translate/ru.json");
    // The root is version_url up to its last slash, without the file's name and the query.
    EXPECT_EQ(URLConfig::staticRootPathURL(), "http://c/assets/");
    EXPECT_EQ(URLConfig::mobileStaticRootPathURL(), "app-storage:/assets/");
    EXPECT_EQ(URLConfig::mobileAppInStoreURL(), "market://r");
    EXPECT_EQ(URLConfig::platformDir(), "AND_HD/");
    // The order matters here: the screen's own art comes first, then the smaller kinds.
    EXPECT_THAT(URLConfig::currentPlatformCodeArray(), ElementsAre("AND_HD", "AND_SD", "AND_SD2"));
}

TEST_F(ConfigTest, OnlyWholeNumbersCountInAVersion) {
    // The second text begins with a digit but isn't a number as a whole, so it gives 0 and not 7;
    // the place after 2.3 that nobody fills is 0 too.
    AppConfig::setVersion("2.3", "7f3a91c");
    EXPECT_EQ(AppConfig::versionString(), "2.3.0.0");
}

TEST_F(ConfigTest, TheNetworkChoosesItsServer) {
    start(R"({"mobile_social_main_url": {"ok": "http://ok/{method}"}})", R"({"network": "ok"})");
    EXPECT_EQ(URLConfig::serverAPIURL(), "http://ok/{method}");
}

TEST_F(ConfigTest, MissingStoreLinksAreAnErrorOnlyWhereOneStoreIsAskedFor) {
    start("{}");
    EXPECT_EQ(URLConfig::mobileAppInStoreURL(), "");
    // Has to be asked before iosAppInStoreURL(), which writes an error to the same log.
    EXPECT_FALSE(logged.has("[ERROR]"));
    EXPECT_EQ(URLConfig::iosAppInStoreURL(), "");
    EXPECT_TRUE(logged.has("(iosAppInStoreURL) the configuration has no property"));
}

TEST(URLUtil, FindsTheFolderOfAPath) {
    EXPECT_EQ(URLUtil::getDirectoryPath("a/b.json"), "a/");
    EXPECT_EQ(URLUtil::getDirectoryPath("a/b/"), "a/b/");
    // Without a slash the path comes back whole, not empty.
    EXPECT_EQ(URLUtil::getDirectoryPath("b.json"), "b.json");
}

TEST(Device, TheScreenDecidesWhichArtIsShown) {
    struct Screen {
        int width, height, dpi;
        bool mobile;
        const char* code;
        bool tablet;
    };
    // Large art takes both a tablet and enough pixels: the third screen is a tablet but only 768
    // wide, the fourth is 1536 wide but no tablet. Scaled to 160 dpi, the shorter sides of the
    // four mobile screens are 600, 360, about 931 and 480, and those of 600 or more are the
    // tablets.
    for (auto& screen :
         {Screen{1200, 1920, 320, true, "AND_HD", true}, Screen{1080, 1920, 480, true, "AND_SD", false},
          Screen{768, 1024, 132, true, "AND_SD", true}, Screen{1536, 2048, 512, true, "AND_SD", false},
          Screen{1536, 2048, 264, false, "WEB_SD", false}}) {
        TestCore run;
        Machine& machine = run.machine;
        machine.phone.facts.screenWidth = screen.width;
        machine.phone.facts.screenHeight = screen.height;
        machine.phone.facts.screenDpi = screen.dpi;
        Device::initialize(screen.mobile);
        EXPECT_EQ(URLConfig::platformCode(), screen.code) << screen.width << " " << screen.dpi;
        EXPECT_EQ(Device::isTablet(), screen.tablet) << screen.width << " " << screen.dpi;
    }
}
