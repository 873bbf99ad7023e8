/*
 * Checks how LanguageManager chooses a language, finds the text for a key and gathers its texts
 * from a pack, saved files or a server. The device language and the configuration go in first,
 * then the manager is added and initialized, and then loadLanguages brings the texts. start() does
 * all this with a pack in memory; the tests with a server go through the same steps themselves.
 * Lookups afterwards use the current language, with English as the help for what it lacks.
 */
#include "framework/texts/LanguageManager.h"

#include "core/SystemManager.h"
#include "core/TestCore.h"
#include "framework/texts/FontProvider.h"
#include "resource/AssetSource.h"
#include "tools/TestServer.h"

#include <gmock/gmock.h>
#include <nlohmann/json.hpp>

using testing::AnyOf;
using testing::ElementsAre;

namespace {

struct TextPack : AssetSource {
    // The transparent comparison lets getObject look up a string_view without making a string of
    // it.
    std::map<std::string, Json, std::less<>> objects;

    // The pointer leads into the map, so it holds only as long as the pack does.
    const Json* getObject(std::string_view name) const override {
        auto found = objects.find(name);
        return found == objects.end() ? nullptr : &found->second;
    }
    std::shared_ptr<Sound> getSound(std::string_view) const override { return nullptr; }
};

struct LanguageManagerTest : testing::Test, TestCore {
    void start(const char* deviceLanguage, Json russian, Json english = Json::object(),
               const char* listed = "en,ru,fr") {
        // The manager chooses its first language from the device and the list, so both are set
        // before it is initialized.
        machine.phone.facts.language = deviceLanguage;
        AppConfig::initialize({{"lang_list", listed}}, {});
        systemManager.addManager(std::make_shared<LanguageManager>());
        systemManager.initialize();
        languages = systemManager.languageManager();
        // The pack ends with this function, though texts are read later. loadLanguages must
        // therefore have taken what it needs when it returns.
        TextPack pack;
        // French is there but has no texts, which lets a test switch to it without a download.
        pack.objects = {{"en", std::move(english)}, {"ru", std::move(russian)}, {"fr", Json::object()}};
        languages->loadLanguages(&pack, nullptr);
    }

    // The clock comes from the base class TestCore and so exists before this member is made.
    SystemManager systemManager{clock};
    LanguageManager* languages = nullptr;
};

}

TEST_F(LanguageManagerTest, RussianCountsInThreeForms) {
    start("ru", {});
    // The forms stand in the order one, few, many.
    auto form = [&](int count) { return languages->getPluralForm(count, "жизнь,жизни,жизней"); };
    for (int one : {1, 21, 101})
        EXPECT_EQ(form(one), "жизнь") << one;
    for (int few : {2, 3, 4, 22, 104})
        EXPECT_EQ(form(few), "жизни") << few;
    // The last two digits go before the last one: 11, 12, 14 and 111 end in 1, 2 or 4 but take the
    // third form. Zero and negative counts take it too.
    for (int many : {0, 5, 11, 12, 14, 20, 111, 112, -1, -2})
        EXPECT_EQ(form(many), "жизней") << many;
    // Count 5 needs the third form and only two are given, which yields this text instead of a
    // read past the end.
    EXPECT_EQ(languages->getPluralForm(5, "жизнь,жизни"), "Unknown Plural Form!");

    languages->setCurrentLanguageCode("fr");
    // French counts 0 as singular, English as plural.
    EXPECT_EQ(languages->getPluralForm(0, "vie,vies"), "vie");
    EXPECT_EQ(languages->getPluralForm(2, "vie,vies"), "vies");
    languages->setCurrentLanguageCode("en");
    EXPECT_EQ(languages->getPluralForm(0, "life,lives"), "lives");
}

TEST_F(LanguageManagerTest, DurationsRoundToDaysFromHalfADay) {
    start("ru", {{"duration_day", "{0} день"},
                 {"duration_day_rod", "{0} дня"},
                 {"duration_hours", "{0} часов"},
                 {"duration_minutes", "{0} минут"},
                 {"duration_hour", "{0} час"},
                 {"seconds", "{0} сек."}});
    // 129600 seconds are a day and a half, which rounds up to 2; one second less rounds down to 1.
    EXPECT_EQ(languages->convertTimeSecToString(129600), "2 дня");
    EXPECT_EQ(languages->convertTimeSecToString(129599), "1 день");
    EXPECT_EQ(languages->convertTimeSecToString(43200), "1 день");
    // Just under half a day it changes to hours, and these are cut, not rounded: 11.99 hours read
    // as 11. Minutes do the same, so 3599 seconds are 59.
    EXPECT_EQ(languages->convertTimeSecToString(43199), "11 часов");
    EXPECT_EQ(languages->convertTimeSecToString(3600), "1 час");
    EXPECT_EQ(languages->convertTimeSecToString(3599), "59 минут");
    // A negative time falls through to plain seconds and keeps its sign.
    EXPECT_EQ(languages->convertTimeSecToString(-5), "-5 сек.");
}

TEST_F(LanguageManagerTest, TheMostSpecialVariantWins) {
    start("ru",
          {{"sent", "Отправлено"},
           {"sent_m", "Он отправил"},
           {"sent_f", "Она отправила"},
           {"empty", ""},
           {"blank", "{0}"},
           {"vk_sent", "Отправлено друзьям"},
           {"sent_vk_f", "Она отправила друзьям"}},
          {{"only", "{0}\\nof {1}, {hero}"}, {"empty", "filled"}});
    // Named places such as {hero} are filled from this dictionary, numbered ones from the
    // arguments of the call.
    languages->globalSubstituteDictionary["hero"] = "Cat";
    // The gender is male from the start, so sent_m goes before plain sent.
    EXPECT_EQ(languages->get("sent"), "Он отправил");
    AppConfig::setSocialNetwork("vk");
    // The network goes before the gender: vk_sent wins although sent_m is there too.
    EXPECT_EQ(languages->get("sent"), "Отправлено друзьям");
    languages->isUserGenderMale = false;
    // A key with both network and gender beats vk_sent.
    EXPECT_EQ(languages->get("sent"), "Она отправила друзьям");

    // The text holds a backslash and an n as two characters, which come out as a line break.
    EXPECT_EQ(languages->get("only", {3, "five"}), "3\nof five, Cat") << "English helps out";
    // An empty text counts as missing, so English steps in.
    EXPECT_EQ(languages->get("empty"), "filled");
    // Here the text exists, but it is empty once "" is put in, and the key in brackets is shown
    // instead.
    EXPECT_EQ(languages->get("blank", {""}), "{blank}");
    EXPECT_TRUE(logged.has("There is no token with such a key"));
}

TEST_F(LanguageManagerTest, AServerThatListsNoLanguageOfOursLeavesNobodySpeechless) {
    start("en", {}, {{"play", "Play"}}, "xx");
    // English is there although the list names only "xx".
    EXPECT_TRUE(languages->hasLanguage());
    EXPECT_EQ(languages->get("play"), "Play");
}

TEST_F(LanguageManagerTest, APostIsPickedByChance) {
    start("ru", {{"post_invite_1", "a{0}"},
                 {"post_invite_20", "b{0}"},
                 {"post_invite", "c"},
                 {"post_invite_x", "d"}});
    // Only keys that go on with a number take part, so "c" and "d" can never come out. The 7 fills
    // {0}.
    EXPECT_THAT(languages->getRange("post_invite", {7}), AnyOf("a7", "b7"));
    // post_invite starts with "post" too, but no number follows, so there is nothing to pick from.
    EXPECT_EQ(languages->getRange("post"), "");
}

TEST_F(LanguageManagerTest, TheChoiceIsKept) {
    start("de", {});
    EXPECT_EQ(languages->currentLanguageCode(), "en") << "German is not configured here";
    std::vector<std::string> story;
    auto update = languages->on(LanguageManager::LANGUAGE_UPDATE, [&] { story.push_back("update"); });
    auto change = languages->on(LanguageManager::LANGUAGE_CHANGE, [&] { story.push_back("change"); });
    languages->setCurrentLanguageCode("ru");
    languages->setCurrentLanguageCode("ru");
    languages->setCurrentLanguageCode("de");
    // Only the first call changes anything: the second asks for the current language and the third
    // for one that is not listed.
    EXPECT_THAT(story, ElementsAre("update", "change"));
    EXPECT_EQ(Preferences::getSetting("currentLanguageCode", ""), "ru");
}

TEST_F(LanguageManagerTest, WhatThePackLacksIsDownloadedOrWasBefore) {
    TestServer server;
    server.answer("/en.json", {.body = R"({"play": "Play"})"});
    // Valid up to the middle of a word, like a download that broke off.
    server.answer("/ru.json", {.body = R"({"play": "Иг)"});
    AppConfig::initialize({{"lang_list", "en,ru,fr"},
                           {"language_dir_url", server.address("/")},
                           {"mobile_language_dir", "data/translate/"}},
                          {});
    // A whole file from an earlier run, which the broken answer must not replace.
    FileUtil::writeNow("data/translate/ru.json", R"({"play": "Играть"})");
    systemManager.addManager(std::make_shared<LanguageManager>());
    systemManager.initialize();
    languages = systemManager.languageManager();
    int called = 0;
    languages->loadLanguages(nullptr, [&] { ++called; });
    // Comes while the first loading still runs. Both callers must be called back, once each.
    languages->loadLanguages(nullptr, [&] { ++called; });
    // Each round finishes what is under way and then moves the clock on, so that a failed download
    // can be tried again.
    for (int tries = 0; tries < 3; ++tries) { // the server has no French
        settle();
        clock.advance(3);
    }
    EXPECT_EQ(called, 2);
    languages->setCurrentLanguageCode("ru");
    EXPECT_EQ(languages->get("play"), "Играть") << "a file cut in half leaves the one before it";
    languages->setCurrentLanguageCode("fr");
    EXPECT_EQ(languages->get("play"), "Play");
    // What was downloaded is also written to the folder, for a later start.
    EXPECT_TRUE(FileUtil::checkExists("data/translate/en.json"));
}

TEST_F(LanguageManagerTest, NobodyWaitsForALanguageThatOthersRead) {
    TestServer server;
    server.answer("/ru.json", {.body = R"({"play": "Играть"})"});
    machine.phone.facts.language = "fr";
    AppConfig::initialize({{"lang_list", "en,fr,ru,xx"}, {"language_dir_url", server.address("/")}}, {});
    systemManager.addManager(std::make_shared<LanguageManager>());
    systemManager.initialize();
    languages = systemManager.languageManager();
    TextPack pack;
    // The pack has the current language and English. Russian is only on the server, and xx is
    // nowhere.
    pack.objects = {{"en", {{"play", "Play"}}}, {"fr", {{"play", "Jouer"}}}};
    bool isReady = false;
    languages->loadLanguages(&pack, [&] { isReady = true; });
    // No time has passed since the call, so the callback came before loadLanguages returned and
    // did not wait for Russian.
    EXPECT_TRUE(isReady);
    EXPECT_EQ(languages->get("play"), "Jouer");
    for (int tries = 0; tries < 3; ++tries) { // the server has no xx
        settle();
        clock.advance(3);
    }
    languages->setCurrentLanguageCode("ru");
    EXPECT_EQ(languages->get("play"), "Играть") << "it has come meanwhile";
    EXPECT_TRUE(logged.has("lang_list names a language without texts: xx"));
}

TEST_F(LanguageManagerTest, AnAsianLanguageTakesTheDevicesFaces) {
    start("en", {});
    // Widened after the start, because a language outside the list cannot be chosen.
    AppConfig::set("lang_list", "en,ja,th");
    languages->defaultFontName = "Andika";
    languages->setCurrentLanguageCode("th");
    // Thai keeps the default face; only Japanese changes to the device's own.
    EXPECT_EQ(languages->getFontName(), "Andika");
    languages->setCurrentLanguageCode("ja");
    // Even a face that is asked for by name gives way here.
    EXPECT_EQ(languages->getFontName("Dereza Bold"), "_sans");
    EXPECT_EQ(FontProvider::adaptFontNameOnCurrentPlatform("Dereza Bold"), "_serif");
}
