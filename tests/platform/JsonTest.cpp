/*
 * Checks how JSON from servers and files is parsed, read and complained about. parseJson() gives a
 * value or one line that names the source; a JsonReader then walks the value by key and converts
 * what it can. Child readers share their problem with the reader they came from, so a test can
 * read deep inside and ask at the top. The first problem wins, which lets callers read everything
 * first and check ok() once.
 */
#include "platform/basics/Json.h"

#include <gtest/gtest.h>
#include <nlohmann/json.hpp>

namespace {

TEST(Json, TellsWhereATextIsWrong) {
    std::string problem;
    EXPECT_FALSE(parseJson("{\n  \"token\": \"secret\n}", "config.json", &problem));
    EXPECT_TRUE(problem.starts_with("config.json: no JSON: parse error at line 3, column")) << problem;
    // The parser's own message quotes the text it read last, which here is the secret. The problem
    // may tell the place but not the content.
    EXPECT_EQ(problem.find("secret"), std::string::npos);
    // Among these are a byte that is no UTF-8, 100000 open brackets that must be refused without
    // exhausting the stack, and a zero byte, which needs the explicit length of 7 to get into the
    // string.
    for (std::string text :
         {std::string(), std::string("[1,2"), std::string("{\"a\":1}}"), std::string("\"\xff\""),
          std::string("<html>"), std::string(100000, '['), std::string("{\"a\":\0}", 7)})
        EXPECT_FALSE(parseJson(text, "answer", &problem)) << text.substr(0, 20);
    // A byte order mark at the start is skipped, and brackets inside a text, even after an escaped
    // quote, don't count as nesting.
    EXPECT_TRUE(parseJson("\xEF\xBB\xBF{\"a\": \"[[\\\"[\"}", "config.json", &problem));
}

TEST(Json, WritesTextsThatAreNoUnicode) {
    // The lone byte E9 is no UTF-8. The library's dump() throws on it by default; here U+FFFD
    // takes its place.
    EXPECT_EQ(toText(Json{{"name", "caf\xe9"}}), "{\"name\":\"caf\xEF\xBF\xBD\"}");
}

TEST(JsonReader, TakesWhatServersMeanAndFilesSay) {
    auto json =
        parseJson(R"({"count": 3, "price": "2.5", "id": 12, "on": 1, "off": "0", "time": 4102444800000,
                              "list": [1, "2", 3.0], "none": null, "empty": "", "object": [],
                              "inner": {"name": "cat", "sizes": {"b": 2, "a": 1}}})",
                  "answer")
            .value();
    JsonReader reader(json, "answer");
    EXPECT_EQ(reader.integer("count"), 3);
    EXPECT_EQ(reader.number("price"), 2.5);
    EXPECT_EQ(reader.text("id"), "12");
    EXPECT_TRUE(reader.flag("on"));
    // The text "0" counts as false; the fallback true is only for a value that isn't there.
    EXPECT_FALSE(reader.flag("off", true));
    EXPECT_EQ(reader.longInteger("time"), 4102444800000);
    EXPECT_EQ(reader.integers("list"), (std::vector{1, 2, 3}));
    // Null and an empty text both count as missing when a number is wanted. For a text, the empty
    // one is a value and beats the fallback.
    EXPECT_EQ(reader.integer("none", 7), 7);
    EXPECT_EQ(reader.integer("empty", 8), 8);
    EXPECT_EQ(reader.text("empty", "x"), "");
    // An empty list passes for an empty object, though a filled one is refused, as "gems" shows in
    // the next test.
    EXPECT_EQ(reader.object("object").text("name", "nobody"), "nobody");
    EXPECT_EQ(reader.object("inner").text("name"), "cat");
    EXPECT_TRUE(reader.list("missing").empty());
    std::string sizes;
    // Members come sorted by key: written as b, a, they are read as a, b.
    for (auto& [name, size] : reader.object("inner").object("sizes").members())
        sizes += name + std::to_string(size.integer());
    EXPECT_EQ(sizes, "a1b2");
    EXPECT_TRUE(reader.ok()) << reader.problem();
}

TEST(JsonReader, NamesTheFirstThingThatIsWrong) {
    auto json =
        parseJson(
            R"({"gems": [{"color": "red"}, {"color": [1]}], "width": 99, "big": 1e300, "half": 0.5, "rows": [[1, 2], [3]],
                              "word": "many", "flag": 2, "name": {}})",
            "levels.json")
            .value();
    // A fallback covers only what is missing: "big" has one and is still refused, as 1e300 is no
    // number that an integer can hold.
    struct {
        std::function<void(const JsonReader&)> read;
        const char* problem;
    } cases[] = {
        {[](auto& level) { level.list("gems")[1].text("color"); },
         "gems[1].color: expected a text, found a list"},
        {[](auto& level) { level.integerFrom("width", 1, 20); },
         "width: expected a whole number from 1 to 20, found 99"},
        {[](auto& level) { level.integer("big", 1); }, "big: expected a whole number, found 1e+300"},
        {[](auto& level) { level.integer("half"); }, "half: expected a whole number, found 0.5"},
        {[](auto& level) { level.number("word"); }, "word: expected a number, found a text"},
        {[](auto& level) { level.flag("flag"); }, "flag: expected true or false, found 2"},
        {[](auto& level) { level.list("name"); }, "name: expected a list, found an object"},
        {[](auto& level) { level.object("gems"); }, "gems: expected an object, found a list"},
        {[](auto& level) { level.object("boss").object("place").integer("x"); },
         "boss.place.x: expected a whole number, found nothing"},
        {[](auto& level) { level.refuse("width", "an even number"); },
         "width: expected an even number, found 99"},
        {[](auto& level) { level.refuse("rows", "2 rows of 2"); },
         "rows: expected 2 rows of 2, found rows of 2, 1"},
    };
    for (auto& [read, problem] : cases) {
        // Each case needs a fresh reader, since a reader keeps its first problem.
        JsonReader level(json, "levels.json");
        read(level);
        // One more key that isn't there; it must not push the first problem aside.
        level.text("later");
        EXPECT_EQ(level.problem(), std::string("levels.json: ") + problem);
    }
}

}

TEST(JsonReader, TellsWhichKeysNobodyAskedFor) {
    const Json level = Json::parse(R"({"moves": 5, "gems": [{"colour": 1}, {"color": 2}],
                                       "lesson": {"step": 1}, "balls": {"3_4": {"speed": 2, "sped": 1}}})");
    const JsonReader json(level, "level");
    // Comes before the reads, so that each key asked for from here on is noted, in child readers
    // too.
    json.rememberKeys();
    json.integer("moves");
    for (const JsonReader& gem : json.list("gems"))
        gem.integer("color", 0);
    for (const auto& [place, ball] : json.object("balls").members())
        ball.integer("speed");
    // The first gem was asked for "color" but has "colour", so that one is reported. "3_4" isn't,
    // because going through the members counts as asking, and nothing inside "lesson" is, because
    // that key is excused.
    EXPECT_EQ(json.unknownKeys({"lesson"}), (std::vector<std::string>{"colour", "sped"}));
}
