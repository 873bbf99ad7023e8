/*
 * Writes small content folders, runs the whole build over them and reads back what came out:
 * layouts, atlases, pictures, and the files and lists for a server. A test writes its sources
 * first, then calls build(), or complaint() if the build may fail, and only then looks at the
 * results. Sources, output and cache lie below one root that lasts for one test, so a second build
 * in the same test meets what the first has left behind.
 */
#include "Content.h"

#include <cairo.h>
#include <fstream>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <nlohmann/json.hpp>
#include <pugixml.hpp>
#include <unistd.h>

using nlohmann::json;
using testing::AllOf;
using testing::HasSubstr;

// Left open, for drawing() adds the paint and the closing tag. The size of 200 x 100 is what the
// percents in the layouts are reckoned from.
static const std::string SVG = "<svg xmlns=\"http://www.w3.org/2000/svg\" viewBox=\"0 0 200 100\">";

// A content folder of its own, with a little paper and one face.
class Content : public testing::Test {
protected:
    void SetUp() override {
        // The process's number keeps runs at the same time apart, and the counter keeps apart the
        // tests within one run.
        static int number = 0;
        _root = fs::temp_directory_path() /
                ("content-test-" + std::to_string(getpid()) + "-" + std::to_string(number++));
        // The paper gives the drawings their url(#gold), and the list of fonts the only face that
        // a text may name.
        write("paper.svg",
              "<svg><defs><linearGradient id=\"gold\"><stop stop-color=\"#ffc928\"/></linearGradient>"
              "</defs></svg>");
        write("fonts.json", R"([{"name": "Andika", "file": "andika/Andika-Regular.ttf"}])");
        fs::create_directories(_root / "content/packs");
    }
    void TearDown() override { fs::remove_all(_root); }

    void write(const std::string& name, const std::string& text) {
        // Names may hold folders, such as "packs/Shop/Shop.Panel.svg", which have to be there
        // before the file is opened.
        fs::create_directories((_root / "content" / name).parent_path());
        std::ofstream(_root / "content" / name) << text;
    }
    void drawing(const std::string& name, const std::string& paint) {
        write("packs/" + name + ".svg", SVG + paint + "</svg>");
    }
    void build() { buildContent(_root / "content", _root / "out", _root / "cache"); }
    // What the build complains about; empty when it is content.
    std::string complaint() {
        // A complaint is an exception from the build. When there is none, the output has been
        // renewed as by build().
        try {
            build();
        } catch (const std::exception& error) {
            return error.what();
        }
        return "";
    }
    fs::path made(const std::string& name) const { return _root / "out/install/assets/AND_HD" / name; }
    json layout(const std::string& name) const { return json::parse(readFile(made(name + ".json"))); }
    // The node belongs to _atlas, and the next call loads another file into it, so a node must be
    // used up before this is called again. A name that isn't there gives an empty node, which
    // counts as false.
    pugi::xml_node texture(const std::string& atlas, const std::string& name) {
        _atlas.load_file(made(atlas + ".xml").c_str());
        return _atlas.child("TextureAtlas").find_child_by_attribute("name", name.c_str());
    }
    uint32_t pixel(const std::string& picture, int x, int y) const {
        cairo_surface_t* surface = cairo_image_surface_create_from_png(made(picture + ".png").c_str());
        // The stride counts in bytes and may be more than the width, so the row is found by bytes
        // and only then read as pixels of 32 bits, with alpha in the highest byte. The point must
        // lie within the picture, for nothing checks it here.
        const unsigned char* row =
            cairo_image_surface_get_data(surface) + y * cairo_image_surface_get_stride(surface);
        uint32_t value = reinterpret_cast<const uint32_t*>(row)[x];
        cairo_surface_destroy(surface);
        return value;
    }

    fs::path _root;
    pugi::xml_document _atlas;
};

TEST_F(Content, AScreenFallsApartIntoItsNamedParts) {
    drawing("Common/textures/Coin", "<circle cx=\"100\" cy=\"50\" r=\"50\" fill=\"url(#gold)\"/>");
    drawing("Shop/Shop.Panel", R"svg(
        <rect width="200" height="100" fill="#102030"/>
        <g id="layer1">
          <g id="Panel.BtnBuy" transform="translate(20 30)">
            <rect width="100" height="50" fill="#ff0000"/>
            <text id="Panel.BtnBuy.txt" x="50" y="30" inline-size="80" text-anchor="middle" font-family="Andika"
                  font-size="20" fill="#00ff00">Buy</text>
          </g>
        </g>
        <rect id="Place" x="150" y="10" width="40" height="20" fill="none"/>
        <image id="Coin" href="../Common/textures/Coin.svg" x="10" y="5" width="100" height="50"/>)svg");
    build();

    json panel = layout("Shop/Shop")["c"][0], parts = panel["c"];
    EXPECT_EQ(panel["name"], "Panel");
    // The background, the button, the place and the coin. The group "layer1" makes no part of its
    // own: its button stands directly in the panel.
    ASSERT_EQ(parts.size(), 4);
    // Paint without a name of its own is gathered in a picture named after its owner.
    EXPECT_EQ(parts[0]["name"], "PanelBg");
    EXPECT_EQ(parts[1]["name"], "BtnBuy");
    EXPECT_EQ(parts[1]["x"], 10); // percent of 200
    EXPECT_EQ(parts[1]["y"], 30);
    EXPECT_EQ(parts[1]["width"], 100);
    json text = parts[1]["c"][0];
    EXPECT_EQ(text["name"], "txt");
    // The text is anchored in its middle: 50 less half of 80 is 10.
    EXPECT_EQ(text["x"], 10); // percent of the button's 100
    EXPECT_EQ(text["width"], 80);
    EXPECT_EQ(text["fontName"], "Andika");
    EXPECT_EQ(text["textColor"], 0x00ff00);
    EXPECT_EQ(text["hAlign"], "center");
    // A shape without any paint becomes an empty container that only marks a place, here at 150 of
    // 200, which is 75 percent.
    EXPECT_EQ(parts[2]["cn"], "gui::Container");
    EXPECT_EQ(parts[2]["x"], 75);
    EXPECT_EQ(parts[3]["name"], "Coin");
    // The coin's drawing is 200 wide and is shown 100 wide, so it is scaled by a half. The shift
    // is in pixels, not in percent.
    EXPECT_EQ(parts[3]["m"]["a"], 0.5);
    EXPECT_EQ(parts[3]["m"]["tx"], 10);

    // Each picture is cut out alone; the coin stays in its own pack.
    pugi::xml_node buy = texture("Shop/Shop", "BtnBuy");
    // The atlas may put the picture anywhere, so its own x and y are added to the button's middle
    // at (50, 25).
    EXPECT_EQ(buy.attribute("height").as_int(), 50);
    EXPECT_EQ(pixel("Shop/Shop", buy.attribute("x").as_int() + 50, buy.attribute("y").as_int() + 25),
              0xffff0000);
    EXPECT_FALSE(texture("Shop/Shop", "Coin"));
    pugi::xml_node coin = texture("Common/Common", "Coin");
    EXPECT_EQ(coin.attribute("frameWidth").as_int(), 200);
    // The circle begins at 100 - 50 = 50, and the cut leaves one pixel around it, hence 49. The
    // frame still has the full width of the drawing.
    EXPECT_EQ(coin.attribute("frameX").as_int(), -49);
}

TEST_F(Content, APinnedGroupKeepsItsOwnOrigin) {
    // The paint lies wholly to the left of and above the group's origin. The corner must still be
    // placed where translate puts it, and the paint gets negative percents: -40 / 20 is -200 and
    // -30 / 10 is -300.
    drawing("Pack/Pack", "<g id=\"Corner\" data-pin=\"true\" transform=\"translate(200 100)\">"
                         "<rect x=\"-40\" y=\"-30\" width=\"20\" height=\"10\"/></g>");
    build();

    json corner = layout("Pack/Pack")["c"][0], paint = corner["c"][0];
    EXPECT_EQ(corner["x"], 100); // percent of the drawing
    EXPECT_EQ(corner["y"], 100);
    EXPECT_EQ(paint["name"], "CornerBg");
    EXPECT_EQ(paint["x"], -200); // percent of the group's 20
    EXPECT_EQ(paint["y"], -300);
}

TEST_F(Content, OneNameIsOnePicture) {
    std::string button = "<g id=\"BtnOk\" transform=\"translate(%)\"><rect width=\"30\" height=\"20\"/></g>";
    // Works on a copy, so the pattern keeps its % for the next place. Only the place differs, and
    // the picture stays one and the same.
    auto at = [&](const char* place) { return std::string(button).replace(button.find('%'), 1, place); };
    drawing("Pack/Pack.One", at("10 10"));
    drawing("Pack/Pack.Two", at("90 40"));
    EXPECT_EQ(complaint(), "");

    // One pixel wider than the other two, which is enough to make it another picture.
    drawing("Pack/Pack.Three", "<g id=\"BtnOk\"><rect width=\"31\" height=\"20\"/></g>");
    EXPECT_THAT(complaint(),
                AllOf(HasSubstr("BtnOk"), HasSubstr("Pack.Three.svg"), HasSubstr("Pack.One.svg")));
    // A part without a picture would be given one by the same name.
    drawing("Pack/Pack.Three", "<g id=\"BtnOk\"><g id=\"Icon\"><rect width=\"9\" height=\"9\"/></g></g>");
    EXPECT_THAT(complaint(), HasSubstr("\"BtnOk\" has no picture here"));
    // So would one that has the name of a picture that all packs share.
    drawing("Pack/Pack.Three", "<g id=\"Star\"><g id=\"Icon\"><rect width=\"9\" height=\"9\"/></g></g>");
    EXPECT_EQ(complaint(), "");
    // Only the shared pack changes here, yet the complaint is about Pack, so an unchanged pack has
    // to be checked again too.
    drawing("CommonElements/CommonElements.Panel", "<g id=\"Star\"><rect width=\"9\" height=\"9\"/></g>");
    EXPECT_THAT(complaint(), HasSubstr("\"Star\" has no picture here"));
}

TEST_F(Content, ComplaintsNameTheFileAndWhatIsWrong) {
    // Each row is a drawing and what the complaint must say about it. All are written to the same
    // file, Pack/Wrong.svg, which is why the row that shows Wrong.svg goes in a circle.
    const std::pair<const char*, const char*> CASES[] = {
        {"<g><rect", "line 1"},
        {"<rect filter=\"url(#glass)\" width=\"5\" height=\"5\"/>", "\"glass\""},
        {"<image href=\"photo.png\"/>", "photo.png"},
        {"<image href=\"Wrong.svg\"/>", "in a circle"},
        {"<image href=\"Missing.svg\"/>", "Missing.svg\", which isn't there"},
        {"<text id=\"txt\" font-family=\"Andika\" font-size=\"9\">Hi</text>", "txt: a text needs"},
        {"<text id=\"txt\" font-family=\"Arial\" font-size=\"9\">Hi</text>", "no face \"Arial\""},
        {"<g opacity=\".5\"><g id=\"Part\"><path d=\"M0 0h9v9Z\"/></g></g>", "\"Part\""},
        {"<g id=\"One.Star\"><path d=\"M0 0h9v9Z\"/></g><g id=\"Two.Star\"><path d=\"M0 0h8v8Z\"/></g>",
         "holds two different pictures \"Star\""},
        {"<g id=\"Sea\"><path d=\"M0 0h4500v9Z\"/></g>", "\"Sea\" is 4469 x 11 pixels large"},
    };
    for (const auto& [paint, complains] : CASES) {
        drawing("Pack/Wrong", paint);
        EXPECT_THAT(complaint(), AllOf(HasSubstr("Pack/Wrong.svg"), HasSubstr(complains))) << paint;
    }
}

TEST_F(Content, PuppetsFindTheirPartsOnTheFirstPage) {
    // Twenty tall sheets need two pages; the puppet's small head would come last.
    for (int i = 0; i < 20; ++i)
        write("packs/Cat/textures/sheet_" + std::to_string(i) + ".svg",
              "<svg viewBox=\"0 0 500 1000\"><rect width=\"500\" height=\"1000\"/></svg>");
    drawing("Cat/textures/head", "<circle r=\"40\" cx=\"50\" cy=\"50\"/>");
    drawing("Cat/Frog.atlas/eye", "<circle r=\"4\" cx=\"50\" cy=\"50\"/>");
    // The skeleton names "head" as a part, and this is what brings it to the first page.
    write("packs/Cat/Cat_skeleton.json", R"({"puppets": [{"name": "cat", "parts": [{"name": "head"}]}]})");
    build();
    // Cat.xml describes only the first page. The second picture below proves that not everything
    // had room on it.
    EXPECT_TRUE(texture("Cat/Cat", "head"));
    EXPECT_TRUE(fs::exists(made("Cat/Cat_2.png")));
    // A folder that ends in ".atlas" becomes an atlas of its own within the pack.
    EXPECT_TRUE(texture("Cat/Frog", "eye"));
    EXPECT_TRUE(fs::exists(made("Cat/Cat_skeleton.json")));
}

TEST_F(Content, OnlyWhatChangedIsMadeAgain) {
    drawing("One/textures/a", "<rect width=\"9\" height=\"9\"/>");
    drawing("Two/textures/b", "<rect width=\"9\" height=\"9\"/>");
    build();
    // The times of the files are the evidence: a picture that is made again gets a new one.
    auto one = fs::last_write_time(made("One/One.png")), two = fs::last_write_time(made("Two/Two.png"));
    build();
    EXPECT_EQ(fs::last_write_time(made("One/One.png")), one);

    drawing("One/textures/a", "<rect width=\"8\" height=\"9\"/>");
    // With its last drawing the pack disappears from the sources, and its picture and its zip must
    // go as well, or a server would still offer them.
    fs::remove_all(_root / "content/packs/Two/textures");
    build();
    EXPECT_NE(fs::last_write_time(made("One/One.png")), one);
    // Looks for the picture's very bytes in the zip, which works only while it is stored there
    // uncompressed.
    EXPECT_NE(readFile(_root / "out/server/AND_HD/One.zip").find(readFile(made("One/One.png"))),
              std::string::npos)
        << "players download the new drawing";
    EXPECT_FALSE(fs::exists(made("Two/Two.png")));
    EXPECT_FALSE(fs::exists(_root / "out/server/AND_HD/Two.zip"));

    // Back again, it comes from the cache, and lies there as before.
    drawing("Two/textures/b", "<rect width=\"9\" height=\"9\"/>");
    build();
    EXPECT_TRUE(fs::exists(made("Two/Two.png")));
    EXPECT_NE(fs::last_write_time(made("Two/Two.png")), two);
}

TEST_F(Content, AKeyThatStandsTwiceIsNamed) {
    write("texts/en.json", R"({"yes": "Yes", "no": "No", "yes": "Yeah"})");
    EXPECT_THAT(complaint(), AllOf(HasSubstr("en.json"), HasSubstr("\"yes\" stands there twice")));
    write("texts/en.json", R"({"yes": "Yes", "no": "No"})");
    // The same key in different objects is no mistake: "a" stands in two cells and "id" in two
    // levels.
    write("levels/1.json", R"([{"id": 1, "cells": [{"a": 1}, {"a": 2}]}, {"id": 2}])");
    EXPECT_EQ(complaint(), "");
}

TEST_F(Content, WhatAFailedBuildHasWrittenIsMadeAgain) {
    write("levels/1.json", R"({"id": 1, "count": 25})");
    build();
    write("levels/1.json", R"({"id": 1, "count": 26})");
    // This file can't be read, so the build fails after the levels may already have been written
    // with 26.
    write("events/spring.json", "[");
    EXPECT_NE(complaint(), "");
    // Now the sources are again as at the last build that succeeded. A build that compared only
    // with that one would find nothing to do and might leave the 26.
    write("levels/1.json", R"({"id": 1, "count": 25})");
    write("events/spring.json", "[]");
    build();
    EXPECT_EQ(readFile(_root / "out/server/AND_HD/levels.json"), R"([{"id":1,"count":25}])");
}

TEST_F(Content, ALandNamesWhatItsLevelsLack) {
    // Draws a land with the points from 1 to the given number, without paint, since only their
    // places matter.
    const auto place = [this](const std::string& land, int levels) {
        std::string places;
        for (int level = 1; level <= levels; ++level)
            places +=
                "<rect id=\"Point_" + std::to_string(level) + "\" fill=\"none\" width=\"9\" height=\"9\"/>";
        drawing(land + "/" + land, places);
    };
    // The land claims the levels 1 and 2, while only the first has been written.
    write("configs/locations.json", R"({"locations": [{"from": 1, "to": 2, "texture": "Sea"}]})");
    write("levels/1.json", R"({"id": 1})");
    place("Sea", 2);
    place("VerticalSea", 1);
    EXPECT_THAT(complaint(), AllOf(HasSubstr("locations.json"), HasSubstr("level 2")));
    write("levels/2.json", R"([{"id": 2}, {"id": 3}])");
    EXPECT_THAT(complaint(), AllOf(HasSubstr("VerticalSea.svg"), HasSubstr("Point_2")));
    place("VerticalSea", 2);
    build();
    // Level 3 exists too, but no land reaches it, so the last level is 2.
    EXPECT_EQ(json::parse(readFile(_root / "out/server/AND_HD/locations.json"))["data"]["max_level"], 2);
}

TEST_F(Content, TheVersionFileTellsWhatAServerOffers) {
    drawing("One/textures/a", "<rect width=\"9\" height=\"9\"/>");
    write("texts/en.json", R"({"ok_btn": "OK"})");
    write("levels/2.json", R"([{"id": 2}, {"id": 3}])");
    write("levels/1.json", R"({"id": 1})");
    build();
    json version = json::parse(readFile(_root / "out/install/assets/version.json"));
    std::vector<std::string> names;
    for (const json& file : version["content"]["AND_HD"]) {
        std::string bytes = readFile(_root / "out/server/AND_HD" / file["file"]);
        // A file's version is the hash of its bytes, so it changes exactly when the content does.
        EXPECT_EQ(file["ver"], sha1(bytes));
        EXPECT_EQ(file["size"], bytes.size());
        names.push_back(file["file"]);
    }
    EXPECT_THAT(names, testing::UnorderedElementsAre("One.zip", "en.json", "levels.json", "resource.json"));
    // The files were written in the other order, and one holds a list. The result is a single list
    // sorted by number.
    EXPECT_EQ(readFile(_root / "out/server/AND_HD/levels.json"), R"([{"id":1},{"id":2},{"id":3}])");
    EXPECT_EQ(readFile(made("levels.json")),
              "W3siaWQiOjF9LHsiaWQiOjJ9LHsiaWQiOjN9XQ=="); // hidden, as the game keeps it
    EXPECT_EQ(json::parse(readFile(made("resource.json")))["Translate"], json::array({"en.json"}));

    // What can wait is only on the larger of both lists.
    write("later.json", R"(["One.zip"])");
    build();
    auto length = [&](const char* list) {
        return json::parse(readFile(_root / "out/server" / list))["content"]["AND_HD"].size();
    };
    // The full list still has all four files, and the base list is without One.zip.
    EXPECT_EQ(length("mobile_version.json"), 4);
    EXPECT_EQ(length("mobile_version_base.json"), 3);
    // There is no such pack, so a name that is written wrong is reported instead of being passed
    // over.
    write("later.json", R"(["Two.zip"])");
    EXPECT_THAT(complaint(), AllOf(HasSubstr("later.json"), HasSubstr("Two.zip")));
}
