/*
 * Builds views from small JSON layouts and checks where their parts stand, how words, filters and
 * puppets come out, and which layouts are refused. A test that needs a view first makes a
 * TestFramework, which sets the stage size and whether the art is full or half size, then adds a
 * pack and has GUIView create the view from it by name. Parts are found again by dotted paths such
 * as "wide.inner". The last tests leave views aside and look at converted skeleton names and at
 * the choice of fonts.
 */
#include "framework/layouts/GUIView.h"

#include "framework/TestFramework.h"
#include "framework/layouts/GUIConstructor.h"
#include "framework/layouts/GUIUtil.h"
#include "framework/texts/FontProvider.h"
#include "platform/display/Filter.h"
#include "platform/motion/Skeleton.h"
#include "platform/text/GlyphAtlas.h"
#include "platform/text/Text.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

namespace {

// Writes a place as text, such as "200 300", cut to whole numbers. A part that was not found reads
// "none" instead of crashing the test.
std::string place(const std::shared_ptr<DisplayObject>& object) {
    auto number = [](float value) { return std::to_string(static_cast<int>(value)); };
    return object ? number(object->x()) + " " + number(object->y()) : "none";
}

// Places are percents of the parent: small stands at 25% of 800 and 50% of 600, which is 200 300,
// and its tx and ty of 7 are ignored. Only the mirrored part, with a negative a, takes its place
// from the matrix. The a of 3 on place and words must not stretch them.
constexpr const char* VIEW_LAYOUT = R"({"name": "Menu", "width": 800, "height": 600, "c": [
    {"name": "small", "x": 25, "y": 50, "width": 100, "height": 100, "m": {"tx": 7, "ty": 7}},
    {"name": "wide", "x": 10, "y": 0, "width": 640, "height": 100, "c": [
        {"name": "inner", "x": 50, "y": 50, "width": 10, "height": 10}]},
    {"name": "mirrored", "x": 25, "y": 50, "width": 100, "height": 100, "m": {"a": -1, "tx": 300, "ty": 90}},
    {"name": "place", "cn": "gui::Container", "x": 50, "y": 50, "width": 200, "height": 60, "m": {"a": 3}},
    {"name": "words", "x": 1, "y": 1, "width": 201, "height": 60, "fontName": " Comfortaa ", "fontSize": 100,
        "leading": -7, "m": {"a": 3, "tx": 5}},
    {"name": "lines", "width": 200, "height": 60, "fontName": "Comfortaa", "fontSize": 100, "leading": 2}]})";

}

TEST(GUIView, EveryPartStandsWhereItWasDrawn) {
    const struct {
        const char* what;
        bool isHD, isFluid;
        // Expected places inside the parent. With small art they are half of the drawn ones, so
        // mirrored goes from 300 90 to 150 45.
        const char *small, *wide, *inner, *mirrored, *place;
    } TABLE[] = {
        {"as drawn", true, false, "200 300", "80 0", "320 50", "300 90", "400 300"},
        {"small art", false, false, "100 150", "40 0", "160 25", "150 45", "200 150"},
        // The stage is twice as wide as the drawing. A wide part keeps its middle, 400 of 800.
        {"all over the screen", true, true, "425 300", "480 0", "320 50", "600 90", "900 300"},
    };
    for (auto& row : TABLE) {
        SCOPED_TRACE(row.what);
        TestFramework game(1600, 600, row.isHD);
        auto view =
            GUIView::create(game.addPack("Menu", VIEW_LAYOUT), "Menu", {.isFluidScaleMode = row.isFluid});
        ASSERT_TRUE(view);
        // On the wide stage a part adds the same percent of its own width: small stands at 25% of
        // 1600 plus 25% of 100, which is 425, and place at 800 + 100 = 900.
        EXPECT_EQ(place(view->getChildByPath("small")), row.small);
        EXPECT_EQ(place(view->getChildByPath("wide")), row.wide);
        // Stays at 320 when the stage gets wider, because its parent is still 640 wide.
        EXPECT_EQ(place(view->getChildByPath("wide.inner")), row.inner);
        EXPECT_EQ(place(view->getChildByPath("mirrored")), row.mirrored);
        EXPECT_EQ(view->getChildByPath("mirrored")->matrix().a, -1);
        EXPECT_EQ(place(view->getChildByPath("place")), row.place);
        EXPECT_EQ(view->getChildByPath("place")->width(), row.isHD ? 200 : 100);
        // A fluid view spreads its parts over the stage and is not scaled itself; the others are
        // scaled as a whole.
        EXPECT_EQ(view->scaleX(), row.isFluid ? 1 : game.systemManager.resizeManager()->appScale());
        EXPECT_EQ(place(view->getChildByPath("wide.outer")), "none");
    }
}

TEST(GUIView, WordsShrinkWithTheArt) {
    for (bool isHD : {true, false}) {
        TestFramework game(800, 600, isHD);
        auto view = GUIView::create(game.addPack("Menu", VIEW_LAYOUT), "Menu");
        auto words = std::dynamic_pointer_cast<Text>(view->getChildByPath("words"));
        auto lines = std::dynamic_pointer_cast<Text>(view->getChildByPath("lines"));
        ASSERT_TRUE(words && lines);
        // The layout has spaces around the name, which must be gone.
        EXPECT_EQ(words->style().font, "Comfortaa");
        EXPECT_EQ(words->style().size, isHD ? 100 : 50);
        // Half of 201 is 100.5, and the box is rounded up.
        EXPECT_EQ(words->boxWidth(), isHD ? 201 : 101);
        // With full art a negative leading becomes 0 and a positive one stays. With small art -7
        // becomes -5.25, three quarters of it, while 2 becomes 0.5, a quarter.
        EXPECT_EQ(words->style().leading, isHD ? 0 : -5.25f);
        EXPECT_EQ(lines->style().leading, isHD ? 2 : 0.5f);
        EXPECT_EQ(words->scaleX(), 1);
        // A text takes no touches, so it does not catch a finger meant for what lies under it.
        EXPECT_FALSE(words->touchable());
    }
}

TEST(GUIView, ItIsBuiltOverSeveralFrames) {
    TestFramework game;
    std::string layout = R"({"name": "Map", "width": 100, "height": 100, "c": [)";
    for (int part = 0; part < 15; part++)
        layout += R"({"name": "Level", "cn": "gui::Container"},)";
    // Replaces the comma after the last part, which would not be valid JSON.
    layout.back() = ']';
    Pack pack = game.addPack("Map", (layout + "}").c_str());

    std::vector<std::shared_ptr<GUIView>> views;
    auto build = [&](const char* name) {
        // The caller has to keep the returned handle: dropping it stops the building, and the
        // callback is then not called.
        return GUIView::asyncCreate(pack, name, {}, [&](auto view) { views.push_back(std::move(view)); });
    };
    // One is built to the end, one is dropped on the way and one has no layout.
    auto building = build("Map"), stopped = build("Map"), missing = build("Sea");
    game.stage->step(0.01);
    EXPECT_THAT(views, ElementsAre(nullptr)) << "a missing one is told at once";
    views.clear();
    game.stage->step(0.01);
    stopped.reset();
    // A view made in one go must not disturb the one that is half done in the same pack.
    EXPECT_TRUE(GUIView::create(pack, "Map")) << "another one is built meanwhile";
    for (int frame = 0; frame < 5; frame++)
        game.stage->step(0.01);
    // Only the kept one arrives. A second entry would mean that the dropped handle still called
    // back.
    ASSERT_EQ(views.size(), 1u);
    EXPECT_EQ(views[0]->count(), 15);
    // The finished view comes hidden, so whoever receives it has to show it.
    EXPECT_FALSE(views[0]->visible());
}

TEST(GUIView, ANewSizePutsPartsBackAndLeavesOthersAlone) {
    TestFramework game(1600, 600);
    auto view = GUIView::create(game.addPack("Menu", VIEW_LAYOUT), "Menu");
    // Added by hand and unknown to the layout, so a new size must not move it.
    auto guest = std::make_shared<Container>();
    guest->setX(77);
    view->add(guest);
    // Pushes two parts out of place, one of them nested, to see that both return.
    view->getChildByPath("small")->setX(1);
    view->getChildByPath("wide.inner")->setX(1);
    game.stage->resizeWindow(800, 600);
    // A new window size counts only after a short delay.
    game.stage.wait(0.5);
    view->onAppResize();
    EXPECT_EQ(place(view->getChildByPath("small")), "200 300");
    EXPECT_EQ(place(view->getChildByPath("wide.inner")), "320 50");
    EXPECT_EQ(guest->x(), 77);
    EXPECT_EQ(view->scaleX(), game.systemManager.resizeManager()->appScale());
}

TEST(GUIView, AWrongLayoutIsRefusedWholeButALostPictureIsDoneWithout) {
    // Builds 100 levels, each a list with one part in it, while end collects the closing brackets
    // in step. That is more than the 64 levels allowed.
    std::string deep = R"({"name": "deep")", end = "}";
    for (int level = 0; level < 100; level++) {
        deep += R"(, "c": [{"cn": "gui::Container", "name": "deeper")";
        end += "]}";
    }
    const struct {
        std::string part;
        const char* line;
        // A missing picture costs only its own part, while a wrong type or too much depth refuses
        // the whole view.
        bool isBuilt = false;
    } TABLE[] = {
        {R"({"name": "Torn"})", "no Texture with name textureName: Torn viewClassName: Menu", true},
        {R"({"name": "Torn", "x": "left", "cn": "gui::Container"})", R"(Menu: c[0].x: expected a number)"},
        {R"({"name": "Torn", "cn": "gui::Container", "c": 5})", "Menu: c[0].c: expected a list"},
        {deep + end, "no more than 64 parts inside each other"},
    };
    for (auto& row : TABLE) {
        SCOPED_TRACE(row.part.substr(0, 60));
        TestFramework game;
        // Sound comes after the tested part, so finding it at 50 0 shows that building went on
        // past the lost picture.
        std::string layout = R"({"name": "Menu", "width": 100, "height": 100, "c": [)" + row.part +
                             R"(, {"name": "Sound", "x": 50, "cn": "gui::Container"}]})";
        Pack pack = game.addPack("Menu", layout.c_str());
        // Starting the game may log lines of its own, so only the difference counts: one fault
        // gives exactly one line.
        const int before = game.logged.count("[WARN]") + game.logged.count("[ERROR]");
        auto view = GUIView::create(pack, "Menu");
        ASSERT_EQ(view != nullptr, row.isBuilt);
        if (view)
            EXPECT_EQ(place(view->getChildByPath("Sound")), "50 0");
        EXPECT_EQ(game.logged.count(row.line), 1);
        EXPECT_EQ(game.logged.count("[WARN]") + game.logged.count("[ERROR]"), before + 1);
    }
}

TEST(GUIView, PuppetsCarryThePartsOfTheirDrawing) {
    TestFramework game;
    Pack pack =
        game.addPack("Gifts", R"({"name": "Gifts", "c": [{"name": "Box", "width": 100, "height": 100, "c": [
        {"name": "Lid", "width": 40, "height": 20, "c": [{"name": "Bow", "x": 50, "cn": "gui::Container"}]}]}]})");
    // The skeleton is found by the name of the drawing with "_skeleton" added.
    pack->addObject("Box_skeleton", Json::parse(R"({"puppets": [
        {"name": "Box", "parts": [{"name": "Lid", "at": [30, 70]}]},
        {"name": "Ghost", "parts": [{"name": "Lid"}]}]})"));
    TestFramework::addPicture(pack, "Lid", 40, 20, 0xd05050);
    pack->addTextureAtlas("Gifts", Atlas::fromXml(pack->getTexture("Lid"), R"(<TextureAtlas>
        <SubTexture name="Lid" x="0" y="0" width="40" height="20"/></TextureAtlas>)",
                                                  "Gifts.xml"));

    auto view = GUIView::create(pack, "Gifts.Box", {.isCreateBySkeleton = true});
    ASSERT_TRUE(view && view->armature());
    EXPECT_TRUE(Armature::sharedClock().contains(view->armature().get()));
    // The pin is at 30 70 and the lid is 40 by 20, so its corner is at 30 - 20 = 10 and 70 - 10 =
    // 60.
    EXPECT_EQ(place(view->getChildByPath("Lid")), "10 60") << "its middle lies on the pin";
    // Bow is missing from the skeleton and comes from the drawing: 50% of the lid's 40 is 20.
    EXPECT_EQ(place(view->getChildByPath("Lid.Bow")), "20 0");
    view->dispose();
    // The clock is shared by all puppets, so a disposed view must take its own off it.
    EXPECT_TRUE(Armature::sharedClock().idle());

    view = GUIView::create(pack, "Gifts.Box", {.isCreateBySkeleton = true, .isBuildAllArmatures = true});
    ASSERT_EQ(view->armatureArray().size(), 2u);
    EXPECT_EQ(view->count(), 0) << "the owner shows the one he wants";
    // Ghost comes first although the skeleton lists Box first, so do not rely on the order of the
    // file.
    EXPECT_EQ(view->armatureArray()[0]->name(), "Ghost");
    view->addArmature(view->armatureArray()[1]);
    EXPECT_EQ(view->count(), 1);
}

TEST(GUIView, AShadowOfWordsTakesItsDrawnSettings) {
    TestFramework game(800, 600, false);
    const Pack pack = game.addPack("Menu", R"({"name": "Menu", "width": 800, "height": 600, "c": [
        {"name": "words", "width": 200, "height": 60, "fontName": "Comfortaa", "filters": [
            {"cn": "filters::DropShadowFilter", "blurX": 6, "blurY": 2, "quality": 4, "strength": 1,
             "distance": 4, "angle": 0, "inner": true, "hideObject": true}]}]})");
    const auto filter = GUIView::create(pack, "Menu")->getChildByPath("words")->filter();
    ASSERT_TRUE(filter);
    EXPECT_EQ(filter->blurX(), 6); // half for the small art, twice for its four passes
    EXPECT_EQ(filter->alpha(), 0.5f);
    // The distance of 4 runs along an angle of 0, so all of it is in x. Unlike the size of words,
    // it is not halved for small art.
    EXPECT_EQ(filter->offset(), (Point{4, 0}));
    EXPECT_EQ(filter->overlap(), (Filter::Overlap{.inner = true, .hideObject = true}));
}

TEST(GUIView, ARootWithANameOfItsOwnHasAPictureAndADeveloperGetsALayer) {
    TestFramework game;
    const Pack pack = game.addPack("Menu", R"({"name": "Back", "width": 80, "height": 60, "c": []})");
    game.addPicture(pack, "Back", 80, 60, 0xff0000);
    // Has to be switched on before the view is created, for the layer is added while building.
    game.systemManager.getManager<GUIConstructor>()->setDebugRectEnabled(true);
    const auto view = GUIView::create(pack, "Menu");
    // The picture of the root lies at 0 and the layer for the developer above it at 1. The layer
    // must let fingers through.
    ASSERT_EQ(view->count(), 2);
    EXPECT_EQ(view->at(0)->width(), 80);
    EXPECT_FALSE(view->at(1)->touchable());
}

TEST(GUIView, AWordOfAnEndedViewComesBackAsNew) {
    TestFramework game;
    const Pack pack = game.addPack("Menu", VIEW_LAYOUT);
    // The second round sees what the first one left. A text that is used again must have lost its
    // words and be visible.
    for (int time = 0; time < 2; ++time) {
        const auto view = GUIView::create(pack, "Menu");
        for (const char* name : {"words", "lines"}) {
            const auto text = std::dynamic_pointer_cast<Text>(view->getChildByPath(name));
            EXPECT_TRUE(text->text().empty() && text->visible() && !text->disposed());
            text->setText("used");
            text->setVisible(false);
        }
        view->dispose();
    }
}

TEST(GUIView, AnExportedPuppetLosesItsFolders) {
    const auto data = SkeletonData::fromJson(Json::parse(R"({"puppets": [
        {"name": "a/b/Cat", "parts": [{"name": "tail", "pictures": ["a/b/tail_1"]}]}]})"),
                                             "cat.json");
    const SkeletonData::Puppet cat = GUIUtil::convertSkeletonData(*data).puppets.at(0);
    EXPECT_EQ(cat.name, "Cat");
    // Both the folders and the number at the end go: "a/b/tail_1" becomes "tail".
    EXPECT_THAT(cat.skins.at(0).pictures.at(0), ElementsAre("tail"));
}

TEST(Fonts, GiveWayOnOneNetwork) {
    TestFramework game;
    // Only the semibold face on "dr" is replaced. Another face there, or Dereza Bold on "vk",
    // keeps its name.
    for (const auto& [network, face, shown] : {std::tuple{"vk", "Dereza Bold", "Dereza Bold"},
                                               {"dr", "Dereza Semibold", "Myriad Pro Light"},
                                               {"dr", "Andika", "Andika"}}) {
        AppConfig::setSocialNetwork(network);
        EXPECT_EQ(FontProvider::adaptFontNameOnCurrentPlatform(face), shown);
    }
    FontProvider::setDefaultTextureFormat("bgraPacked4444");
    EXPECT_TRUE(GlyphAtlas::shared().packsPages);
    // The glyph atlas is shared, so the packed format would otherwise stay on for whatever draws
    // next.
    FontProvider::setDefaultTextureFormat("bgra");
    EXPECT_THAT(FontProvider::debugFontNameArray(),
                testing::IsSubsetOf(FontProvider::debugDeviceFontNameArray()));
}
