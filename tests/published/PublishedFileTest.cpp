// What a phone and the content build both refuse, and with which words.
#include "published/PublishedFile.h"

#include <gtest/gtest.h>
#include <nlohmann/json.hpp>

// Only Location1 counts as a pack here, which is why the land 2 in the table is refused while the
// land 1 passes.
static std::string problemOf(const std::string& name, const char* content) {
    return findFileProblem(name, Json::parse(content),
                           [](const std::string& pack) { return pack == "Location1"; });
}

// Messages are compared whole, so the wording, the path to the value and what was found there are
// all fixed. A change of wording in the checker has to be made here too.
TEST(PublishedFile, SaysWhatIsWrongAndWhere) {
    // An empty problem means that the file is accepted, as is a file under a name that the checker
    // doesn't know. Numbers may come as text: "5" passes, but "five" and "27O", which ends in a
    // letter, don't. A bound may depend on a neighbour: with from 9, a to of 4 is refused because
    // the range begins at 9. A level without an id is still named, as 10001 for the first one in
    // the second additional list.
    const struct {
        const char *name, *content, *problem;
    } TABLE[] = {
        {"levels", R"([{"id": 7, "cels": [[1]]}])",
         "level 7: cells: expected rows of cells, 32 by 32 at most, found nothing"},
        {"levels", R"([{"id": 7, "cuont": 20, "cells": [[1]], "entities": [[{}]], "entityTypes": [0],
                        "chances": [1], "objectives": [{"type": 0, "requirementCount": 3}]}])",
         "level 7: count: expected moves or seconds, found 0"},
        {"levels", R"({"levels": [], "additionalLevels": [[], [{"cels": 1}]]})",
         "the level 10001 can't be read"},
        {"levels", R"({"levels": 5})", "there are no levels"},
        {"locations", R"({"data": {"max_level": 9}, "locations": [{"locId": 1, "from": 1, "to": 4},
                                                                  {"locId": 2, "from": 5, "to": 9}]})",
         "the land 2 has no pack Location2"},
        {"locations", R"({"data": {"max_level": 9}, "locations": [{"locId": 1, "from": 9, "to": 4}]})",
         "locations.json: locations[0].to: expected a whole number from 9 to 1000000, found 4"},
        {"AnimCat_skeleton", R"({"puppets": [{"name": "cat", "parts": [{"name": "tail", "on": "body"}]}]})",
         "AnimCat_skeleton.json: puppets[0].parts[0].on: expected the name of a part, found a text"},
        {"hero_config", R"({"heroes": [{"id": "3", "level": 1, "resources": {"2": {"3": "five"}}}]})",
         "hero 3: resources.2.3: expected a whole number, found a text"},
        {"hero_config",
         R"({"heroes": [{"id": "3", "level": 1, "skills": {"active": {"5": {"count": "27O"}}}}]})",
         "hero 3: skills.active.5.count: expected a whole number, found a text"},
        {"hero_config", R"({"heroes": [{"id": "3", "level": 1, "resources": {"2": {"3": "5"}}}]})", ""},
        {"hero_config",
         R"({"heroes": [{"id": 3, "level": 1, "resources": {"2": {"3": 5, "6": 0}, "3": {"33": 130}}}]})",
         "hero 3: resources.3.33: expected 0 or more of resource 3 or 6, found 130"},
        {"hero_config", R"({"heroes": [{"id": 3, "level": 1, "resources": {"3": {"3": -130, "6": 60}}}]})",
         "hero 3: resources.3.3: expected 0 or more of resource 3 or 6, found -130"},
        {"chests_config", "[]", "it is empty"},
        {"chests_config", R"({"chest": {}})", "it lacks chests"},
        {"somebody_elses", R"({"anything": 1})", ""},
    };
    for (const auto& [name, content, problem] : TABLE)
        EXPECT_EQ(problemOf(name, content), problem);
}

// Zero is a price that somebody may mean, so it passes, while 0.5, -19 and 3e9 are refused. An
// item that is hidden or has neither a price nor a sign of being for sale may go without a number.
// A sale needs a price of its own, and the vip and infinite_life names need a duration above 0,
// even where the item isn't visible.
TEST(PublishedFile, OfGoodsThatWouldBeFreeOrWorthNothingByMistakeIsRefused) {
    const std::pair<const char*, const char*> TABLE[] = {
        {R"({"visible": 1, "price": "29"})", ""},
        {R"({"visible": 1, "price": 29.5})", ""},
        {R"({"visible": 1, "price": 0})", ""},
        {R"({"visible": 0, "price": "hidden"})", ""},
        {R"({"type": "booster"})", ""},
        {"7", ""},
        {R"({"visible": 1, "price": "nineteen"})", "price: expected a number, found a text"},
        {R"({"visible": "yes", "pric": 19})", "price: expected a number, found nothing"},
        {R"({"visible": 1, "price": -19})", "price: expected a number of coins, found -19"},
        {R"({"visible": 1, "price": 0.5})", "price: expected a number of coins, found 0.5"},
        {R"({"visible": 1, "price": 3e9})", "price: expected a number of coins, found 3000000000.0"},
        {R"({"type": "skills", "price": ""})", "price: expected a number, found a text"},
        {R"({"visible": 1, "price": 29, "sale": {"price": 20}})", ""},
        {R"({"visible": 1, "price": 29, "sale": {"prise": 20}})",
         "sale.price: expected a number, found nothing"},
        {R"({"name": "vip_30", "visible": 1, "price": 299, "duration": "2592000"})", ""},
        {R"({"name": "vip_30", "visible": 1, "price": 299, "duratoin": 2592000})",
         "duration: expected a number of seconds, found nothing"},
        {R"({"name": "infinite_life_120", "visible": 0, "duration": 0})",
         "duration: expected a number of seconds, found 0"},
    };
    for (const auto& [item, problem] : TABLE) {
        // The checker names the item by its index, and each list here has one item, hence [0]. An
        // accepted item expects an empty text without the prefix.
        const std::string expected = *problem ? std::string("shop_items: [0].") + problem : "";
        const std::string list = "[" + std::string(item) + "]";
        EXPECT_EQ(findPriceProblem(Json::parse(list)), expected);
        // The same list goes through the check of the whole file as well, which must give the same
        // words as the direct call.
        EXPECT_EQ(problemOf("mobile_shop", (R"({"shop_items": )" + list + "}").c_str()), expected);
    }
}
