/*
 * Drives buttons, check boxes, search fields, lists, pagers and image loaders by touches, keys and
 * passing time on a stage without a screen. show() puts a view on the screens layer and gives it
 * to a new widget. The tests then touch points of the stage or tap a view, and read back states,
 * clicks, places or pixels. Pictures come from a test server and need settle() to arrive, unless
 * they are in the cache that the loaders share.
 */
#include "framework/TestFramework.h"
#include "framework/widgets/CheckBox.h"
#include "framework/widgets/ImageLoader.h"
#include "framework/widgets/ItemList.h"
#include "framework/widgets/Pager.h"
#include "framework/widgets/SearchText.h"
#include "platform/display/Filter.h"
#include "platform/display/Image.h"
#include "tools/TestServer.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

namespace {

// A box with this size and name, and what it holds.
std::shared_ptr<Container> box(const char* name, float width, float height,
                               std::vector<std::shared_ptr<DisplayObject>> children = {}) {
    auto made = std::make_shared<Container>();
    made->setName(name);
    // The coloured quad is child 0 and gives the box its size, so the children passed in begin at
    // index 1.
    made->add(std::make_shared<Quad>(width, height, 0x64bf45));
    for (auto& child : children)
        made->add(child);
    return made;
}

struct WidgetsTest : testing::Test, TestFramework {
    template <class Widget = ZButton>
    std::shared_ptr<Widget> show(std::shared_ptr<Container> view, Point place = {100, 100}) {
        // The view is placed and on the layer before the widget gets it. At the default place a
        // box of 100 by 50 covers x 100 to 200 and y 100 to 150, which the touches in these tests
        // count on.
        view->setPosition(place);
        systemManager.screensLayer()->add(view);
        auto widget = makeComponent<Widget>();
        widget->setViewObject(view);
        return widget;
    }
};

TEST_F(WidgetsTest, APressEndsInAClickUnlessTheFingerLeavesFarBehind) {
    int clicks = 0;
    auto button = show(box("Btn", 100, 50));
    button->click([&] { ++clicks; });

    struct Case {
        Point released;
        int clicks;
    };
    // The button ends at x 200 and y 150. A release at y 199 or x 249 is 49 outside and still
    // clicks, while y 201 is 51 outside and does not.
    for (auto [released, expected] :
         {Case{{150, 120}, 1}, Case{{150, 199}, 1}, Case{{150, 201}, 0}, Case{{249, 120}, 1}}) {
        clicks = 0;
        stage->touch(1, TouchPhase::BEGAN, {150, 120});
        EXPECT_EQ(button->state(), ZButton::STATE_DOWN);
        stage->touch(2, TouchPhase::BEGAN, {150, 120}); // a second finger changes nothing
        stage->touch(2, TouchPhase::ENDED, {150, 120});
        stage->touch(1, TouchPhase::MOVED, released);
        stage->touch(1, TouchPhase::ENDED, released);
        EXPECT_EQ(clicks, expected) << released.x << ", " << released.y;
        EXPECT_EQ(button->state(), ZButton::STATE_UP);
    }
}

TEST_F(WidgetsTest, WhatVanishesUnderTheFingerIsNotPressed) {
    int clicks = 0;
    auto row = box("Row", 300, 60), view = box("Btn", 100, 50);
    auto button = show(view);
    // Moves the button's view from the layer into the row. The row stands at 0, 0, so the view
    // stays where the touches expect it.
    row->add(view);
    systemManager.screensLayer()->add(row);
    button->click([&] { ++clicks; });
    for (const bool isThere : {false, true}) {
        stage->touch(1, TouchPhase::BEGAN, {150, 120});
        EXPECT_EQ(button->state(), ZButton::STATE_DOWN);
        // The parent is hidden and not the button itself, so the button has to look at what is
        // above it as well.
        row->setVisible(isThere);
        stage->touch(1, TouchPhase::ENDED, {150, 120});
        // The count is not reset between the rounds: it is 0 after the hidden one and 1 after the
        // other, just as the bool converts.
        EXPECT_EQ(clicks, isThere);
        row->setVisible(true);
    }
}

TEST_F(WidgetsTest, ADisabledButtonGivesUpItsPressAndLooksGrey) {
    int clicks = 0;
    auto view = box("Btn", 100, 50);
    auto button = show(view);
    button->click([&] { ++clicks; });
    stage->touch(1, TouchPhase::BEGAN, {150, 120});
    // The finger is still down here. Neither its release nor a whole new tap may click afterwards.
    button->setEnabled(false);
    stage->touch(1, TouchPhase::ENDED, {150, 120});
    stage.tap(*view);
    EXPECT_EQ(clicks, 0);
    EXPECT_EQ(button->state(), ZButton::STATE_DISABLED);
    EXPECT_TRUE(view->filter());
    button->setEnabled(true);
    EXPECT_FALSE(view->filter());
}

TEST_F(WidgetsTest, StatesMoveOutAndInAndEndWithTheLatest) {
    auto view = box("Btn", 100, 50);
    auto button = show(view);
    // Going into the state takes 0.1 seconds and coming out of it another 0.1. The empty name
    // stands for the view itself, whose alpha changes.
    button->setStateTween(ZButton::STATE_DOWN, 0.1, {{"", ALPHA, 0.5f}}, 0.1);
    stage->touch(1, TouchPhase::BEGAN, {150, 120});
    stage.wait(0.2);
    EXPECT_FLOAT_EQ(view->alpha(), 0.5f);
    stage->touch(1, TouchPhase::ENDED, {150, 120});
    EXPECT_EQ(button->state(), ZButton::STATE_DOWN); // on its way out
    stage.wait(0.2);
    // The state changes when the way out has been played to its end, and the alpha is back at 1 by
    // then.
    EXPECT_EQ(button->state(), ZButton::STATE_UP);
    EXPECT_FLOAT_EQ(view->alpha(), 1);
}

TEST_F(WidgetsTest, ACheckBoxFlipsBeforeItsClickAndItsTickStaysInPlace) {
    auto tick = std::make_shared<Quad>(20, 20);
    tick->setName("check");
    tick->setPosition({30, 10});
    auto up = box("up", 100, 50);
    // With up moved aside by 5, a tick put into it without a correction would stand at 100 + 5 +
    // 30 = 135 and not at 130.
    up->setX(5);
    auto view = box("Share", 100, 50, {up, tick});
    auto checkBox = show<CheckBox>(view);
    std::vector<bool> seen;
    // The handler reads checked() during the click, so the first tap has to give true already.
    checkBox->click([&] { seen.push_back(checkBox->checked()); });
    stage.tap(*view);
    EXPECT_TRUE(tick->visible());
    EXPECT_EQ(tick->toGlobal({0, 0}), (Point{130, 110}));
    stage.tap(*view);
    EXPECT_FALSE(tick->visible());
    EXPECT_THAT(seen, ElementsAre(true, false));
}

TEST_F(WidgetsTest, AFieldIsSearchedWithEachLetter) {
    struct Search : SearchText {
        std::vector<std::string> searched;
        void handleSearch(const std::string& text) override { searched.push_back(text); }
    };
    auto text = std::make_shared<Text>(300, 60, "Search", TextStyle{"Comfortaa", 30});
    systemManager.screensLayer()->add(text);
    Search search;
    search.setViewObject(text);
    stage.tap(*text);
    stage->key({.typed = "M"});
    stage->key({.typed = "i"});
    // A touch outside the field ends the typing, and what was typed stays in it.
    stage->touch(0, TouchPhase::BEGAN, {900, 700}); // elsewhere
    stage->touch(0, TouchPhase::ENDED, {900, 700});
    EXPECT_THAT(search.searched, ElementsAre("M", "Mi"));
    EXPECT_EQ(text->text(), "Mi");
    EXPECT_TRUE(text->visible());
    // Brings back the text that the field had when it was handed over.
    search.clean();
    EXPECT_EQ(text->text(), "Search");
    EXPECT_TRUE(search.skipRu("Ёж"));
    EXPECT_FALSE(search.skipRu("Hedgehog"));
    // The field is also held by the layer and outlives the search, which lies on the stack, so the
    // two are parted first.
    search.setViewObject(nullptr);
}

struct Row : BaseItem<std::string> {};

TEST_F(WidgetsTest, AListKeepsOneItemForEachEntry) {
    std::vector<std::string> removed;
    ItemList<Row, std::string> list(
        {.onItemRemove = [&](Row& row) { removed.push_back(row.dataProvider().value_or("-")); }});
    list.onItemInitialize = [](Row& row) { row.setViewObject(std::make_shared<Quad>(10, 10)); };
    list.isHorizontal = false;
    // Two items run down by 50 before the next row begins 100 to the right. Index 3 is the second
    // item of the second row, so it stands at 100, 50.
    list.rowItemCount = 2;
    list.itemDeltaY = 50;
    list.rowDeltaX = 100;
    list.setDataProvider({"a", "b", "c", "d"});
    EXPECT_EQ(list.getItemByIndex(3)->viewObject()->position(), (Point{100, 50}));
    list.setDataProvider({"a", "x"});
    // Surplus items go from the end, d before c. The item of "b" is not removed but gets "x", and
    // so keeps index 1.
    EXPECT_THAT(removed, ElementsAre("d", "c"));
    EXPECT_EQ(list.getItemByData("x")->itemIndex, 1);
    list.setFixedItemCount(3);
    // Three places for two entries: the third item exists, without data.
    EXPECT_FALSE(list.getItemByIndex(2)->dataProvider());
}

TEST_F(WidgetsTest, PagesTurnByButtonsSwipesAndDots) {
    auto view =
        box("Pages", 400, 200, {box("container", 400, 200), box("next", 40, 40), box("prev", 40, 40)});
    // Child 0 is the quad of the box and 1 the container, so 2 is the next button and 3 the
    // previous one. They are moved below the pages, out of the way of the swipes.
    view->at(2)->setY(300);
    view->at(3)->setY(400);
    auto dots = std::make_shared<Container>();
    for (float x : {0.0f, 50.0f, 100.0f}) {
        dots->add(box("", 30, 30, {box("on", 30, 30), box("off", 30, 30)}));
        dots->at(dots->count() - 1)->setPosition({x, 500});
    }
    view->add(dots);
    auto pager = show<Pager>(view, {0, 0});
    pager->allowHSwipe = true;
    pager->container().setPageFactory(
        [](int, const Rect& bounds) { return std::make_shared<Quad>(bounds.width, bounds.height); });
    pager->container().setPagesCount(3);
    pager->container().refreshPages();
    pager->setDots(dots, "on", "off");
    // Time for whatever the set-up has started, so that the first tap is not taken for one that
    // comes too soon.
    stage.wait(0.6);

    stage.tap(*view->at(2));
    stage.tap(*view->at(2)); // too soon
    // The second tap fell into the turn that the first had begun and was dropped, or this would be
    // page 3.
    EXPECT_EQ(pager->container().page(), 2);
    EXPECT_TRUE(std::static_pointer_cast<Container>(dots->at(1))->find("on")->visible());
    stage.drag({350, 100}, {100, 100}, 1);
    EXPECT_EQ(pager->container().page(), 3);
    // The page is 400 wide and this drag goes 190, short of the 200 that are half of it. The one
    // before went 250 and turned the page.
    stage.drag({100, 100}, {290, 100}, 1); // less than half
    EXPECT_EQ(pager->container().page(), 3);
    int dot = 0;
    auto listener = pager->on(Pager::DOT_CLICKED, [&](int number) { dot = number; });
    stage.tap(*dots->at(0));
    // Dots are numbered from 1, as pages are, although the children are counted from 0.
    EXPECT_EQ(dot, 1);
    pager->container().setPagesCount(1);
    // Page 3 is gone, so the pager falls back to the last one there is, and a single page needs no
    // dots.
    EXPECT_EQ(pager->container().page(), 1);
    EXPECT_FALSE(dots->visible());
}

TEST_F(WidgetsTest, AFingerThatComesDownAfterAFlickTurnsNoPageBack) {
    auto pager = show<Pager>(box("Pages", 400, 200, {box("container", 400, 200)}), {0, 0});
    pager->allowHSwipe = true;
    pager->container().setPagesCount(3);
    // A swipe of 250 with no time passing, so the next finger comes down before any animation has
    // moved.
    stage->touch(1, TouchPhase::BEGAN, {350, 100});
    stage->touch(1, TouchPhase::MOVED, {100, 100});
    stage->touch(1, TouchPhase::ENDED, {100, 100});
    ASSERT_EQ(pager->container().page(), 2);
    stage->touch(1, TouchPhase::BEGAN, {350, 100});
    // A step of 2 to the right is no swipe. Measured from where the last finger left off, at 100,
    // it would be one of 252 and turn back.
    stage->touch(1, TouchPhase::MOVED, {352, 100});
    stage->touch(1, TouchPhase::ENDED, {352, 100});
    EXPECT_EQ(pager->container().page(), 2);

    // Nor does a second one that rests on the list.
    stage->touch(1, TouchPhase::BEGAN, {100, 100});
    stage->touch(2, TouchPhase::BEGAN, {350, 150});
    stage->touch(1, TouchPhase::MOVED, {350, 100});
    ASSERT_EQ(pager->container().page(), 1);
    // The first step of finger 2 leads from 350 to 101, which would be a swipe to page 2 if it
    // counted. The moves of both fingers alternate, so that a mix-up of their places would show as
    // large jumps.
    for (const float tremble : {1, 2, 3}) {
        stage->touch(2, TouchPhase::MOVED, {100 + tremble, 150});
        stage->touch(1, TouchPhase::MOVED, {350 + tremble, 100});
    }
    EXPECT_EQ(pager->container().page(), 1);
}

// A life that was meant for one friend would go to another.
TEST_F(WidgetsTest, ARowThatShowsSomethingElseGivesUpAPress) {
    auto row = makeComponent<Row>();
    row->setViewObject(box("Row", 200, 100));
    stage->add(row->viewObject());
    int clicks = 0;
    auto button = makeComponent<ZButton>();
    // Row and button share one view, so a change of the row's data can reach a press that is under
    // way on the button.
    button->setView(row->viewObject()).click([&] { ++clicks; });
    row->setDataProvider("Merlin");
    // The first round sets the same "Merlin" during the press, which leaves it alone and clicks.
    // The second changes the data to "Aladdin", and the release clicks nothing.
    for (const char* friendShown : {"Merlin", "Aladdin"}) {
        stage->touch(1, TouchPhase::BEGAN, {50, 50});
        row->setDataProvider(friendShown);
        stage->touch(1, TouchPhase::ENDED, {50, 50});
    }
    EXPECT_EQ(clicks, 1);
}

TEST_F(WidgetsTest, AListOfFixedItemsMakesAndEndsNone) {
    ItemList<Row, std::string> list;
    // A negative count has to give an empty list.
    list.setFixedItemCount(-1);
    EXPECT_TRUE(list.getAllItems().empty());
    list.setFixedItems({makeComponent<Row>(), makeComponent<Row>()});
    list.setDataProvider({"a", "b", "c"});
    // Two fixed items stay two: the entry "c" is not shown, and no item is made for it.
    EXPECT_EQ(list.getAllItems().size(), 2u);
    list.setDataProvider({"x"});
    EXPECT_EQ(list.getItemByIndex(0)->dataProvider(), "x");
    // With fewer entries than items the spare item stays and loses its data.
    EXPECT_FALSE(list.getItemByIndex(1)->dataProvider());
}

TEST_F(WidgetsTest, ACroppedPictureLiesOnBlackUnlessItIsTransparent) {
    TestServer server;
    // A bitmap without a colour is see-through, so the pixel tells what lies behind the picture:
    // black, or the green of the box.
    const Bytes png = Bitmap(60, 40).toPng();
    auto black = show<ImageLoader>(box("Face", 100, 100)),
         clear = show<ImageLoader>(box("Face", 100, 100), {300, 100});
    clear->transparent = true;
    for (const auto& [loader, path] : {std::pair(black, "/black.png"), {clear, "/clear.png"}}) {
        server.answer(path, {.body = std::string(png.begin(), png.end()), .type = "image/png"});
        loader->setUrl(server.address(path));
    }
    settle();
    stage.expectPicture("cropped_faces", {{{150, 150}, 0x000000}, {{350, 150}, 0x64bf45}});
    EXPECT_TRUE(ImageLoader::checkExistUrl(server.address("/black.png")));

    int placed = 0;
    auto listener = black->on(ImageLoader::IMAGE_LOADED, [&] { ++placed; });
    black->setFit(true);
    black->setFit(true);
    // The second setFit(true) changes nothing and so does not place the picture again.
    EXPECT_EQ(placed, 1);
}

TEST_F(WidgetsTest, AShadowCanLieInsideItsPictureOrStandForIt) {
    constexpr Color GROUND = 0xffffff, PICTURE = 0x3b87d6, SHADOW = 0xd33a46;
    const struct {
        Filter::Overlap overlap;
        Color left, middle, beyond; // the picture alone, both, and the shadow alone
    } TABLE[] = {
        {{}, PICTURE, PICTURE, SHADOW},
        {{.knockout = true}, GROUND, GROUND, SHADOW},
        {{.hideObject = true}, GROUND, SHADOW, SHADOW},
        {{.inner = true}, SHADOW, PICTURE, GROUND},
        {{.inner = true, .knockout = true}, SHADOW, GROUND, GROUND},
    };
    auto picture = std::make_shared<Quad>(100, 100, PICTURE);
    picture->setPosition({100, 100});
    // The shadow lies 40 to the right: the picture runs from x 100 to 200 and the shadow from 140
    // to 240. So 120 is the picture alone, 170 both, and 220 the shadow alone. An inner shadow is
    // the reverse within the picture: it falls on the strip that the moved shape leaves bare, at
    // 120.
    picture->setFilter(Filter::dropShadow(40, 0, SHADOW, 1, 2));
    systemManager.screensLayer()->add(std::make_shared<Quad>(400, 300, GROUND));
    systemManager.screensLayer()->add(picture);
    for (const auto& row : TABLE) {
        // The place of the row in the table. It needs the loop to take rows by reference, as a
        // copy would not lie in TABLE.
        SCOPED_TRACE(&row - TABLE);
        picture->filter()->setOverlap(row.overlap);
        stage.expectPicture("shadow",
                            {{{120, 150}, row.left}, {{170, 150}, row.middle}, {{220, 150}, row.beyond}});
    }
}

TEST_F(WidgetsTest, APictureIsLoadedOnceAndTheDefaultStandsInForABrokenOne) {
    TestServer server;
    Bytes png = Bitmap(60, 40, 0x3b87d6, 1).toPng();
    server.answer("/mia.png", {.body = std::string(png.begin(), png.end()), .type = "image/png"});
    server.answer("/broken.png", {.body = "no picture", .type = "image/png"});
    // Put into the cache under the default key, so that it is at hand when a picture cannot be
    // read.
    ImageLoader::cacheTexture(Texture::fromBitmap(Bitmap(10, 10, 0xd33a46, 1)), ImageLoader::DEFAULT_KEY);

    auto first = show<ImageLoader>(box("Face", 100, 100)),
         second = show<ImageLoader>(box("Face", 100, 100), {300, 100});
    int placed = 0;
    auto listener = first->on(ImageLoader::IMAGE_LOADED, [&] { ++placed; });
    first->setUrl(server.address("/mia.png"));
    EXPECT_FALSE(first->loaded());
    settle();
    second->setUrl(server.address("/mia.png"));
    // There is no settle() before this: the picture comes from the cache within setUrl(), which is
    // why the server has seen a single request.
    EXPECT_TRUE(second->loaded());
    EXPECT_EQ(placed, 1);
    EXPECT_EQ(server.requests().size(), 1u);
    second->setUrl(server.address("/broken.png"));
    settle();
    stage.expectPicture("faces", {{{150, 150}, 0x3b87d6}, {{350, 150}, 0xd33a46}});
}

// Friends are many, and any of them may have a photograph of 2000 pixels.
TEST_F(WidgetsTest, OfALargePictureOnlyWhatIsShownIsKept) {
    // A face of 1200 by 900 is cut to a square and kept at 256. For a box of 600 the height of 900
    // becomes 600 and the width follows, 1200 * 600 / 900 = 800. The 900 by 200 one stays whole,
    // and of 2049 by 1 nothing is kept, which reads as an empty Point.
    const struct {
        Point picture;
        float box;
        bool isFace;
        Point kept;
    } CASES[] = {
        {{1200, 900}, 100, true, {256, 256}},
        {{1200, 900}, 600, false, {800, 600}},
        {{900, 200}, 100, false, {900, 200}},
        {{2049, 1}, 100, true, {}},
    };
    TestServer server;
    for (const auto& [size, side, isFace, kept] : CASES) {
        // Width times box side differs in all the cases, for example 120000 and 720000 for the two
        // of 1200. With equal paths a case would find the cached picture of another.
        const std::string path = "/" + std::to_string(int(size.x * side));
        const Bytes png = Bitmap(int(size.x), int(size.y), 0x3b87d6, 1).toPng();
        server.answer(path, {.body = std::string(png.begin(), png.end()), .type = "image/png"});
        const auto loader = show<ImageLoader>(box("Picture", side, side));
        loader->clipToSquare = isFace;
        loader->setUrl(server.address(path));
        settle();
        const Bitmap* bitmap = ImageLoader::getCachedBitmapData(server.address(path));
        EXPECT_EQ(bitmap ? Point(bitmap->width(), bitmap->height()) : Point(), kept) << size.x;
    }
}

TEST_F(WidgetsTest, APictureIsPlacedAnewWhenItsSettingsChange) {
    ImageLoader::cacheTexture(Texture::fromBitmap(Bitmap(200, 100, 0xd33a46, 1)), "wide");
    const auto view = box("Face", 100, 100);
    const auto loader = show<ImageLoader>(view);
    // The key is in the cache already, so no server is needed and the picture is placed at once.
    loader->setUrl("wide");
    // The picture is the last child of the view, and its bounds are measured in the view's own
    // coordinates.
    const auto place = [&] { return view->children().back()->bounds(view.get()); };
    // 200 by 100 in a box of 100: the picture is centred and hangs over by 50 on either side.
    EXPECT_EQ(place(), (Rect{-50, 0, 200, 100}));
    loader->setHAlign(AlignX::LEFT);
    EXPECT_EQ(place(), (Rect{0, 0, 200, 100}));
    loader->setFit(true);
    loader->setVAlign(AlignY::BOTTOM);
    // Fitting halves it to 100 by 50, and at the bottom it begins at y 50. Without the aspect
    // ratio it fills the box, and the alignment no longer matters.
    EXPECT_EQ(place(), (Rect{0, 50, 100, 50}));
    loader->setMaintainAspectRatio(false);
    EXPECT_EQ(place(), (Rect{0, 0, 100, 100}));
}

TEST_F(WidgetsTest, AnItemBuildsTheLayoutOfItsClassOnceAndOutlivesItsPlaceInTheList) {
    struct Letter {
        int id;
        bool operator==(const Letter&) const = default;
    };
    struct LetterRow : BaseItem<Letter> {};
    const Pack pack = addPack("LetterRow", R"({"name": "LetterRow"})");
    const auto rows = std::make_shared<Container>();
    ItemList<LetterRow, Letter> list;
    list.onItemInitialize = [&](LetterRow& row) { row.initialize(pack, rows); };
    list.setDataProvider({{4}, {7}});
    // The id finds the entry within the list's own data and not the row that shows it.
    EXPECT_EQ(list.getItemById(7), &list.dataProvider()[1]);

    const auto first = list.getItemByIndex(0);
    // The row is set up already, so a second call, even with nulls, changes nothing.
    first->initialize(nullptr, nullptr);
    // The list lets go of the row, but its view stays among the rows until dispose(), hence three
    // views and then two.
    list.removeItem(first);
    EXPECT_EQ(rows->count(), 3) << "a new item has taken its entry";
    first->dispose();
    EXPECT_FALSE(first->isInitialized() || first->dataProvider());
    EXPECT_EQ(rows->count(), 2);
}

TEST_F(WidgetsTest, AHoverEndsWhenThePointerLeaves) {
    struct Glowing : ZButton {
        // Sets the hover from inside, so that the test is about how it ends and not about how it
        // begins.
        void lightUp() {
            _isOver = true;
            changeState(STATE_OVER);
        }
    };
    const auto button = show<Glowing>(box("Btn", 100, 50));
    button->lightUp();
    stage->touch(0, TouchPhase::HOVER, {150, 120});
    EXPECT_EQ(button->state(), ZButton::STATE_OVER);
    stage->touch(0, TouchPhase::HOVER, {500, 500});
    EXPECT_EQ(button->state(), ZButton::STATE_UP);
}

TEST_F(WidgetsTest, APageThatIsAskedForWhileOneTurnsComesAfterIt) {
    const auto next = box("other", 40, 40);
    next->setY(300);
    const auto pager = show<Pager>(box("Pages", 400, 200, {box("container", 400, 200), next}));
    PagerContainer& pages = pager->container();
    pages.setPagesCount(4);
    pager->setNextButtonView(next);
    // Keeps the end of a turn, so that the test decides how long a page is turning.
    std::function<void()> endTurn;
    pages.setPageTurn([&](auto&, auto&, int, int, std::function<void()> done) { endTurn = std::move(done); });

    stage.tap(*next);
    pages.setPage(4);
    // The turn to 2 is not over, so the page is still 1, and the wish for 4 waits without changing
    // the target.
    EXPECT_EQ(std::pair(pages.page(), pages.targetPage()), std::pair(1, 2));
    // Ending this turn starts the one to 4, which stores a new function in endTurn. The old one is
    // therefore taken out before it is called, or it would be overwritten while it runs.
    std::exchange(endTurn, nullptr)();
    EXPECT_EQ(std::pair(pages.page(), pages.targetPage()), std::pair(2, 4));
    // Asked for while the turn to 4 is under way. The end that is called afterwards must not bring
    // page 4 back.
    pages.changePage(3, true);
    endTurn();
    EXPECT_EQ(pages.page(), 3);
}

TEST_F(WidgetsTest, AClickThatWasTakenAwayIsNotCalled) {
    const auto button = show(box("Btn", 100, 50));
    std::string story;
    // What addClick() returns is the handle by which removeClick() finds the handler.
    button->removeClick(button->addClick([&] { story += "gone"; }));
    button->click([&] { story += "kept"; });
    stage.tap(*button->viewObject());
    EXPECT_EQ(story, "kept");
}

TEST_F(WidgetsTest, PicturesLendEachOtherTheirSpinners) {
    int made = 0;
    ImageLoader::setSpinnerFactory([&] { return ++made, box("spinner", 200, 200); });
    const auto first = show<ImageLoader>(box("Face", 50, 50)),
               second = show<ImageLoader>(box("Face", 50, 50));
    // Gives its spinner back, and the third loader takes that one: three loaders, two spinners
    // made.
    first->dispose();
    const auto third = show<ImageLoader>(box("Face", 100, 100));
    EXPECT_EQ(made, 2);
    // The spinner is 200 wide and the box 100. It was lent to a box of 50 before, so it has to be
    // scaled anew for its new place.
    EXPECT_EQ(third->displayContainer()->find("spinner")->scaleX(), 0.5f);
}

}
