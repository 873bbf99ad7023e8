// The game's own texts, as they lie in content/texts and content/online.
#include "Tools.h"
#include "tools/Languages.h"

#include <gtest/gtest.h>
#include <nlohmann/json.hpp>
#include <regex>
#include <set>

using nlohmann::json;

// The game's texts and those that it posts, which are called "level_complete.title".
static json textsOf(const std::string& language) {
    json texts = json::parse(readFile("content/texts/" + language + ".json"));
    const json postings = json::parse(readFile("content/online/postings.json"))["postings"];
    for (const auto& [name, posting] : postings.items())
        for (const char* part : {"title", "text"})
            if (posting.contains(part) && posting[part].contains(language))
                texts[name + "." + part] = posting[part][language];
    return texts;
}

// The places where values are filled in, such as {0}.
static std::multiset<std::string> places(const std::string& text) {
    std::multiset<std::string> found;
    for (size_t at = 0; (at = text.find('{', at)) != std::string::npos; ++at)
        found.insert(text.substr(at, text.find('}', at) - at));
    return found;
}

TEST(Texts, EveryLanguageIsListed) {
    std::set<std::string> written;
    for (const auto& file : fs::directory_iterator("content/texts"))
        written.insert(file.path().stem());
    const auto listed = languagesOfTheGame();
    EXPECT_EQ(written, std::set<std::string>(listed.begin(), listed.end()))
        << "lang_list in content/embedded/config.json names the files of content/texts";
}

TEST(Texts, EveryLanguageSaysEverything) {
    const json english = textsOf("en");
    for (const std::string& language : languagesOfTheGame()) {
        const json texts = textsOf(language);
        std::string missing;
        for (const auto& [key, text] : english.items()) {
            std::string translated = texts.value(key, "");
            if (translated.empty())
                missing += " " + key;
            else
                EXPECT_EQ(places(translated), places(text)) << language << ": " << key;
        }
        EXPECT_EQ(missing, "") << "is missing in " << language;
        for (const auto& [key, text] : texts.items())
            EXPECT_TRUE(english.contains(key)) << language << ": " << key << " is not in en";
    }
}

static size_t count(const std::string& text, const std::string& sign) {
    size_t found = 0;
    for (size_t at = 0; (at = text.find(sign, at)) != std::string::npos; at += sign.size())
        ++found;
    return found;
}

TEST(Texts, SignsAreThoseOfBooks) {
    for (const std::string& language : languagesOfTheGame()) {
        const json texts = textsOf(language);
        for (const auto& [key, value] : texts.items()) {
            const std::string text = value, where = language + ": " + key + ": " + text;
            for (const char* wrong : {"...", "'", "\"", "  ", " !", " ?", " :", " ;"})
                EXPECT_EQ(count(text, wrong), 0) << where;
            for (const std::string sign : {"!", "?", ":", ";"}) // a blank that never breaks the line
                EXPECT_EQ(count(text, "\u00a0" + sign), language == "fr" ? count(text, sign) : 0) << where;
            size_t opened = count(text, "¡") + count(text, "¿");
            EXPECT_EQ(opened, language == "es" ? count(text, "!") + count(text, "?") : 0) << where;
        }
    }
}

// Texts whose keys the code puts together, of a hero, a booster or a villain and a number.
static const std::regex COMPOSED("^(skill_|booster_name_|boss\\d)");

// All that the pattern finds in the files of a folder, each with the file where it stands.
static std::map<std::string, std::string> findAll(const char* folder, const std::string& pattern) {
    std::map<std::string, std::string> found;
    const std::regex wanted(pattern);
    for (const auto& entry : fs::recursive_directory_iterator(folder)) {
        if (!entry.is_regular_file())
            continue;
        const std::string text = readFile(entry.path());
        for (std::sregex_iterator one(text.begin(), text.end(), wanted), end; one != end; ++one)
            found.emplace((*one)[1], entry.path().string());
    }
    return found;
}

// All words that end a text or are said of one, as findAll() gives them, but in a tenth of its time.
static std::map<std::string, std::string> wordsOf(const char* folder) {
    std::map<std::string, std::string> found;
    for (const auto& entry : fs::recursive_directory_iterator(folder)) {
        if (!entry.is_regular_file())
            continue;
        std::string word;
        for (const char sign : readFile(entry.path())) {
            if (std::isalnum(static_cast<unsigned char>(sign)) || sign == '_') {
                word += sign;
                continue;
            }
            if (sign == '"' || sign == '(' || sign == ',')
                found.emplace(word, entry.path().string());
            word.clear();
        }
    }
    return found;
}

TEST(Texts, WhatCodeSaysIsWritten) {
    const json english = json::parse(readFile("content/texts/en.json"));
    // By translate("BtnOk.txt", "ok_btn") and get("exit_text"), or by a name that says what it is.
    auto shown =
        findAll("src", R"re((?:translate\("[^"]*",\s*|\n[^/\n]*->get\()"([a-z0-9]+(?:_[a-z0-9]+)+)")re");
    shown.merge(findAll("src", R"re("([a-z0-9_]+_(?:text|title|btn))")re"));
    for (const char* setting : {"main_btn", "enable_close_btn", "enable_like_btn"}) // of the news
        shown.erase(setting);
    for (const auto& [key, file] : shown)
        EXPECT_TRUE(english.contains(key)) << file << ": no text is called " << key;

    auto mentioned = wordsOf("src"); // "tip_" is of "tip_1"
    mentioned.merge(findAll("backstage", R"re("(rehearsal_[a-z_]+)")re"));
    for (const char* levels : {"content/levels", "content/events"})
        mentioned.merge(findAll(levels, R"re("(lesson_\w+)")re"));
    mentioned.merge(findAll("content/packs", R"(>([^<>]+)</t)"));
    for (const auto& [key, text] : english.items())
        EXPECT_TRUE(mentioned.contains(key) || mentioned.contains(key.substr(0, key.rfind('_') + 1)) ||
                    mentioned.contains(std::regex_replace(key, std::regex("_\\d+_name$"), "_")) ||
                    mentioned.contains(std::regex_replace(key, std::regex("\\d*_\\d+$"), "")) || // a variant
                    mentioned.contains(text.get<std::string>()) || std::regex_search(key, COMPOSED))
            << key << " is shown nowhere: take it away";
}

TEST(Sounds, WhatCodePlaysIsComposed) {
    for (const auto& [name, file] : findAll("src", R"re((?:playSound|setClickSound)\("(\w+)")re"))
        EXPECT_TRUE(fs::exists("content/sounds/" + name + ".score"))
            << file << ": no sound is called " << name;
}
