/*
 * Builds a small puppet from JSON and one shared picture, plays its moves and checks where its
 * parts end up. SkeletonData holds the description, the factory joins it with the atlas of the
 * same name, and the armature it builds is moved by the clock. Parts hang on other parts, so a
 * move of the body carries the tail, and a part may be a whole puppet of its own. The last tests
 * feed in mistakes and the manual's own example.
 */
#include "platform/motion/Skeleton.h"

#include "platform/basics/Json.h"
#include "platform/display/Image.h"
#include "tools/TestMachine.h"

#include <fstream>
#include <gtest/gtest.h>
#include <iterator>
#include <nlohmann/json.hpp>

namespace {

// A cat whose pictures are all 20 by 10.
const char* const CAT = R"({"puppets": [
    {"name": "cat",
     "parts": [
        {"name": "tail", "on": "body", "at": [10, 0], "pin": [0, 5]},
        {"name": "body", "at": [100, 100]},
        {"name": "face", "on": "body", "at": [0, -20]},
        {"name": "sign", "pictures": []}],
     "moves": {
        "idle": {"plays": 0, "tail": {"turn": [[0, 0], [1, 90], [2, 0]]}},
        "jump": {"events": [[0.5, "top"]], "body": {"move": [[0, 0, 0], [0.5, 0, -50, "linear"], [1, 0, 0]]}},
        "glide": {"fade": 1, "body": {"move": [[0, 40, 0], [2, 40, 0]]}}}},
    {"name": "face",
     "parts": [{"name": "mouth"}],
     "moves": {"smile": {"mouth": {"picture": [[0.2, "grin"], [0.4, null]]}}}}]})";

struct Puppets : testing::Test {
    SkeletonFactory factory;
    Clock clock;
    std::shared_ptr<Armature> cat;
    std::string heard;
    Listener completions, events;

    void SetUp() override {
        std::string regions;
        // There is no region for "face": that part is filled by the puppet of the same name.
        // "sign" starts without a picture.
        for (const char* name : {"tail", "body", "mouth", "grin"})
            regions += std::string("<SubTexture name='") + name + "' x='0' y='0' width='20' height='10'/>";
        auto picture = Texture::fromBitmap(Bitmap(20, 10, 0xffffff, 1));
        factory.addAtlas("cat",
                         Atlas::fromXml(picture, "<TextureAtlas>" + regions + "</TextureAtlas>", "cat"));
        factory.addData("cat", SkeletonData::fromJson(*parseJson(CAT, "cat.json"), "cat.json"));
        cat = factory.build("cat");
        ASSERT_TRUE(cat);
        // From here on clock.advance() moves the cat, and with it the face inside it.
        clock.add(cat);
        // Both listeners are fields, so that they last for the whole test; a test that assigns
        // another one replaces what is heard here.
        completions = cat->on(Armature::COMPLETE, [this] { heard += "."; });
        events = cat->on(Armature::FRAME_EVENT, [this](const std::string& name) { heard += name; });
    }

    // Where a point of a part's picture is now.
    Point where(const char* part, Point point = {}) {
        // Rounded to a tenth, as turning leaves tiny errors that an exact comparison of points
        // would trip over.
        Point place = cat->bone(part)->display()->matrix().map(point);
        return {std::round(place.x * 10) / 10, std::round(place.y * 10) / 10};
    }
};

TEST_F(Puppets, HangOnTheirPinsFromTheBackToTheFront) {
    // Without a pin a part hangs by its middle, here (10, 5), which lands on the body's place. The
    // tail is pinned at (0, 5) and hangs 10 to the right of that, at (110, 100).
    EXPECT_EQ(where("body", {10, 5}), Point(100, 100));
    EXPECT_EQ(where("tail", {0, 5}), Point(110, 100));
    // Three of four parts have something to show. Their order in the data is the order from back
    // to front, so the tail comes first.
    ASSERT_EQ(cat->display()->count(), 3);
    EXPECT_EQ(cat->display()->at(0), cat->bone("tail")->display());
    EXPECT_FALSE(cat->bone("whisker"));
    EXPECT_FALSE(factory.build("dog"));
}

TEST_F(Puppets, MoveWhatHangsOnAMovedPart) {
    cat->play("idle");
    clock.advance(1);
    // The point lies 20 to the right of the pin. A quarter turn takes it to 20 below, since y
    // grows downwards.
    EXPECT_EQ(where("tail", {20, 5}), Point(110, 120)) << "turned to hang straight down";
    clock.advance(0.5);
    // Whatever the angle, the pin itself stays where it is.
    EXPECT_EQ(where("tail", {0, 5}), Point(110, 100));

    cat->play("jump");
    clock.advance(0.25);
    // Halfway to the key at 0.5 the body has risen 25 of 50 and takes the tail along. The tail
    // lies flat again, because "jump" doesn't turn it.
    EXPECT_EQ(where("tail", {20, 5}), Point(130, 75));
}

TEST_F(Puppets, PlayAsOftenAndAsFastAsTheyShould) {
    EXPECT_EQ(cat->lastAnimation(), "");
    // A -1 leaves length or number of plays to the data, where "jump" lasts one second and plays
    // once. Stretched to 2 seconds it tells "top" at 1 and isn't done at 1.9. Zero times means
    // without end, and the star asks only that no completion is heard.
    struct {
        double seconds;
        int times;
        double wait;
        const char* heard;
    } plays[] = {{-1, -1, 1, "top."},       {-1, -1, 0.9, "top"},     {2, 1, 1.9, "top"},
                 {-1, 3, 2.9, "toptoptop"}, {-1, 3, 3, "toptoptop."}, {-1, 0, 100, "top*"}};
    for (auto& play : plays) {
        heard.clear();
        cat->play("jump", -1, play.seconds, play.times);
        // Many small steps, as in a running game; each event still has to be heard exactly once
        // per play.
        for (int step = 0; step < 100; ++step)
            clock.advance(play.wait / 100);
        std::string expected = play.heard;
        if (expected.ends_with('*'))
            EXPECT_EQ(heard.find('.'), std::string::npos);
        else
            EXPECT_EQ(heard, expected);
    }
    // An unknown move changes nothing, not even the name of the last one.
    cat->play("fly");
    EXPECT_EQ(cat->lastAnimation(), "jump");
    // Holds the pose of that moment: a second later the body is still 25 up.
    cat->stopAt("jump", 0.25);
    clock.advance(1);
    EXPECT_EQ(where("body", {10, 5}), Point(100, 75));
}

TEST_F(Puppets, StandStillBeforeTheirFirstMoment) {
    cat->play("idle");
    cat->advance(-2);
    EXPECT_EQ(where("body", {10, 5}), Point(100, 100));
}

TEST_F(Puppets, MayStartAnewWhenTheyAreDone) {
    // Replaces the listener from SetUp, so no dot is heard, and starts a new move from inside the
    // call that tells the end of the old one.
    completions = cat->on(Armature::COMPLETE, [this] {
        heard += cat->lastAnimation();
        cat->play("idle");
    });
    cat->play("glide");
    clock.advance(0.5);
    // The fade lasts one second, so after half of it the body has gone 20 of the 40 that "glide"
    // asks for.
    EXPECT_EQ(where("body", {10, 5}), Point(120, 100)) << "half way over from its rest";
    clock.advance(5);
    // "idle" plays without end, so no second completion follows.
    EXPECT_EQ(heard, "glide");
    EXPECT_EQ(cat->lastAnimation(), "idle");
}

TEST_F(Puppets, CarryFacesAndWhateverElseIsHungOnThem) {
    auto face = cat->bone("face")->armature();
    ASSERT_TRUE(face);
    face->play("smile");
    // Keeps the first picture, to see that it is hidden when "grin" takes over at 0.2. At 0.4 the
    // null leaves the part with no picture at all.
    auto mouth = face->bone("mouth")->display();
    clock.advance(0.3);
    EXPECT_NE(face->bone("mouth")->display(), mouth);
    EXPECT_FALSE(mouth->visible());
    clock.advance(0.3);
    EXPECT_FALSE(face->bone("mouth")->display());

    auto flag = std::make_shared<Quad>(4, 4);
    cat->bone("sign")->setDisplay(flag);
    // An empty part still has its place in the order, so the flag comes last, after the face.
    EXPECT_EQ(cat->display()->at(3), flag);
    auto coat = std::make_shared<Quad>(20, 10);
    cat->bone("body")->setDisplay(coat);
    EXPECT_EQ(cat->display()->at(1), coat);
    cat->play("jump");
    clock.advance(0.5);
    EXPECT_EQ(where("body", {10, 5}), Point(100, 50)) << "it moves like the picture it replaced";

    std::weak_ptr<Armature> gone = face;
    face.reset();
    // A second dispose() must do no harm.
    cat->dispose();
    cat->dispose();
    clock.advance(1);
    EXPECT_TRUE(clock.idle());
    cat.reset();
    // With the last handles gone, nothing may still hold the face: a circle of shared pointers
    // would show here.
    EXPECT_TRUE(gone.expired());
}

TEST(SkeletonData, IsRefusedWithOneLineThatTellsThePlace) {
    // Each mistake changes one spot of the good CAT. Hanging the body on the tail, which hangs on
    // the body, makes a circle; a second key at time 0 breaks the rule that times must grow.
    struct {
        const char* from;
        const char* to;
        const char* told;
    } mistakes[] = {
        {R"("on": "body", "at": [10, 0])", R"("on": "bodi")", "parts[0].on"},
        {R"("at": [100, 100])", R"("on": "tail")", "parts[0].on"},
        {R"("at": [100, 100])", R"("at": [100])", "parts[1].at"},
        {R"([1, 90])", R"([1, 90, "easeSomehow"])", "idle.tail.turn[1][2]"},
        {R"([1, 90])", R"([0, 90])", "idle.tail.turn[1]"},
        {R"([1, 90])", R"([1])", "idle.tail.turn[1]"},
        {R"("tail": {"turn")", R"("tale": {"turn")", "idle.tale"},
        {R"({"turn")", R"({"tern")", "idle.tail.tern"},
        {R"("name": "sign")", R"("name": "tail")", "parts[3].name"},
    };
    for (auto& mistake : mistakes) {
        SCOPED_TRACE(mistake.to);
        std::string text = CAT;
        // Replaces the first match only. Should a later change to CAT leave a text unfound,
        // replace() throws, so no mistake can quietly go untested.
        text.replace(text.find(mistake.from), std::string(mistake.from).size(), mistake.to);
        const ReportedLines reported;
        EXPECT_FALSE(SkeletonData::fromJson(*parseJson(text, "cat.json"), "cat.json"));
        ASSERT_EQ(reported.lines.size(), 1);
        EXPECT_TRUE(reported.contains(mistake.told)) << reported.lines[0];
        EXPECT_TRUE(reported.lines[0].starts_with("cat.json: "));
    }
}

TEST(SkeletonData, IsWrittenAsTheManualSays) {
    // The path is relative, so the tests have to run from the folder that holds docs.
    std::ifstream stream("docs/skeletons.md");
    std::string page(std::istreambuf_iterator<char>(stream), {});
    // The 7 skips the opening mark itself, which is three backticks and "json".
    size_t begin = page.find("```json") + 7;
    auto example = parseJson(page.substr(begin, page.find("```", begin) - begin), "docs/skeletons.md");
    ASSERT_TRUE(example);
    EXPECT_TRUE(SkeletonData::fromJson(*example, "docs/skeletons.md"));
}

}
