// The game's own texts, as they lie in content/texts.
#include "Tools.h"

#include <gtest/gtest.h>
#include <nlohmann/json.hpp>
#include <set>

using nlohmann::json;

// The places where values are filled in, such as {0}.
static std::multiset<std::string> places(const std::string& text) {
    std::multiset<std::string> found;
    for (size_t at = 0; (at = text.find('{', at)) != std::string::npos; ++at)
        found.insert(text.substr(at, text.find('}', at) - at));
    return found;
}

TEST(Texts, EveryLanguageSaysEverything) {
    json english = json::parse(readFile("content/texts/en.json"));
    for (const char* language : {"ru", "fr", "pt", "de", "it", "es"}) {
        json texts = json::parse(readFile(std::string("content/texts/") + language + ".json"));
        for (const auto& [key, text] : english.items()) {
            std::string translated = texts.value(key, "");
            EXPECT_NE(translated, "") << language << ": " << key;
            EXPECT_EQ(places(translated), places(text)) << language << ": " << key;
        }
        for (const auto& [key, text] : texts.items())
            EXPECT_TRUE(english.contains(key)) << language << ": " << key << " is not in en";
    }
}
