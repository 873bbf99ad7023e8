/*
 * Drives a stage by hand with touches, keys, pushed SDL events and frames, and checks what comes
 * of it: colours at sample points, the time on the clock, or what listeners wrote down. A listener
 * appends to a list or sets a variable of its test, which is compared afterwards, so the lists
 * check the order of deliveries too. Places in pictures and touches are stage coordinates and
 * follow from the positions of the nested containers. The listeners are kept in locals for as long
 * as they are to hear something.
 */
#include "tools/StageForTests.h"

#include "platform/display/Fingers.h"
#include "platform/display/Image.h"

#include <SDL.h>
#include <gmock/gmock.h>

using testing::ElementsAre;

namespace {

// The size goes to the constructor and the place is set afterwards, in the coordinates of the
// parent that the quad is added to later.
std::shared_ptr<Quad> placedQuad(Rect place, Color color = 0xffffff) {
    auto placedQuad = std::make_shared<Quad>(place.width, place.height, color);
    placedQuad->setPosition({place.x, place.y});
    return placedQuad;
}

// Writes an entry such as "button began" or "box ended cancelled" for a touch. Several of these
// share one list, which then shows the order between objects. The name is copied into the
// listener, but the list is held by reference and has to outlive it.
struct Heard {
    explicit Heard(DisplayObject& object, std::string name, std::vector<std::string>& words)
        : listener(object.on(DisplayObject::TOUCH, [&words, name](const Touch& touch) {
              // Indexed by the number of the phase, so the order has to match that of TouchPhase.
              static const char* const PHASES[] = {"hover", "began", "moved", "stationary", "ended"};
              words.push_back(name + " " + PHASES[int(touch.phase)] + (touch.cancelled ? " cancelled" : ""));
          })) {}
    Listener listener;
};

}

TEST(Stage, ShowsColoursInTheirPlaces) {
    StageForTests stage(320, 240);
    auto box = std::make_shared<Container>();
    // In the box at (50, 100) this covers x 90 to 110 and y 115 to 135 of the stage; (100, 125) is
    // its middle.
    auto green = placedQuad({40, 15, 20, 20}, 0x00ff00);
    box->setPosition({50, 100});
    box->add(placedQuad({0, 0, 100, 50}, 0xff0000));
    box->add(green);
    stage->add(box);
    stage.expectPicture("colours", {{{10, 10}, 0x000000},
                                    {{55, 105}, 0xff0000},
                                    {{100, 125}, 0x00ff00},
                                    {{145, 145}, 0xff0000},
                                    {{55, 155}, 0x000000}});
    // A quarter turn about the box's origin takes a point (x, y) in it to (50 - y, 100 + x) on the
    // stage. The middle of green, (50, 25), comes to (25, 150), and the old place (100, 125) is
    // left empty.
    box->setRotation(float(M_PI / 2));
    // Half green over red leaves half of both, hence 0x808000.
    green->setAlpha(0.5f);
    stage.expectPicture("colours turned",
                        {{{100, 125}, 0x000000}, {{25, 150}, 0x808000}, {{45, 195}, 0xff0000}});
}

// Otherwise what ends after a moment would end after what starts half a second later.
TEST(Stage, ALongFrameIsManyShortOnes) {
    // Lasts 0.1 seconds and remembers the longest slice of time it was given. Once it returns
    // false, the clock should no longer contain it.
    struct Animation : Animated {
        bool advance(double seconds) override {
            longest = std::max(longest, seconds);
            return (left -= seconds) > 0;
        }
        double left = 0.1;
        double longest = 0;
    };
    StageForTests stage;
    const auto animation = std::make_shared<Animation>();
    stage->clock().add(animation);
    bool hasEnded = false;
    // Asks at 0.2 seconds, while the single step below is still being worked off, whether the
    // animation of 0.1 seconds is gone by then.
    stage->clock().call(0.2, [&] { hasEnded = !stage->clock().contains(animation.get()); });
    stage->step(0.5);
    EXPECT_TRUE(hasEnded);
    // Just above a thirtieth of a second. A step of 0.5 therefore has to be cut into 15 parts at
    // least, and the parts must still add up to 0.5.
    EXPECT_LT(animation->longest, 0.034);
    EXPECT_DOUBLE_EQ(stage->clock().now(), 0.5);
}

TEST(Stage, AFingerStaysWithItsTargetWhateverHappensToTheTree) {
    StageForTests stage;
    std::vector<std::string> words;
    auto box = std::make_shared<Container>();
    auto button = placedQuad({10, 10, 50, 50}), other = placedQuad({100, 10, 50, 50});
    box->add(button);
    stage->add(box);
    stage->add(other);
    Heard heardButton(*button, "button", words), heardBox(*box, "box", words),
        heardOther(*other, "other", words);

    stage->touch(1, TouchPhase::BEGAN, {20, 20});
    stage->touch(2, TouchPhase::BEGAN, {110, 20});
    // The button is removed with true and hears nothing more. The box is removed without it and
    // still hears finger 1, although neither is on the stage any longer.
    button->removeFromParent(true);
    box->removeFromParent();
    button = nullptr;
    // This place lies on the other quad, yet the move goes to the box, where the finger came down.
    stage->touch(1, TouchPhase::MOVED, {110, 20});
    // Going inactive ends both fingers as cancelled, so nobody is left waiting for an end.
    stage->setActive(false);
    EXPECT_THAT(words, ElementsAre("button began", "box began", "other began", "box moved",
                                   "box ended cancelled", "other ended cancelled"));
}

TEST(Stage, AFingerBesideAButtonMeansTheNearestOne) {
    StageForTests stage(1000, 750);
    std::string pressed;
    const auto add = [&](const char* name, float x, float y, float size, bool isPressable) {
        auto thing = placedQuad({x, y, size, size});
        thing->setPressable(isPressable);
        stage->add(thing);
        return thing->on(DisplayObject::TOUCH, [&pressed, name](const Touch& touch) {
            if (touch.phase == TouchPhase::BEGAN)
                pressed = name;
        });
    };
    // What is added later lies on top: the ground is below the buttons, and the cover, from 350 to
    // 550, hides the last button completely.
    const Listener listeners[] = {add("ground", 0, 0, 700, false), add("left", 100, 100, 40, true),
                                  add("right", 170, 100, 40, true), add("hidden", 400, 100, 40, true),
                                  add("cover", 350, 50, 200, false)};
    // Left ends at x 140 and right begins at 170. A finger at 150 is 10 from left and 20 from
    // right, so left is meant; at 161 it is 21 against 9. Below left, which ends at y 140, a
    // distance of 25 still counts and 35 does not. The mouse gets no such help, and a covered
    // button is not found, neither on it nor 5 beside it.
    const struct {
        int finger;
        Point place;
        const char* meant;
    } CASES[] = {{1, {120, 120}, "left"},  {1, {150, 120}, "left"},   {1, {161, 120}, "right"},
                 {1, {120, 165}, "left"},  {1, {120, 175}, "ground"}, {Fingers::MOUSE, {150, 120}, "ground"},
                 {1, {420, 120}, "cover"}, {1, {445, 120}, "cover"}};
    for (const auto& [finger, place, meant] : CASES) {
        stage->touch(finger, TouchPhase::BEGAN, place);
        // Lifts the finger again, so that the next case begins with a new touch.
        stage->touch(finger, TouchPhase::ENDED, place);
        EXPECT_EQ(pressed, meant) << place.x << " " << place.y;
    }
}

// What a finger came down on is asked again when it goes up.
TEST(Stage, APressCountsOnlyWhileTheButtonCanBeReached) {
    struct Case {
        const char* what;
        std::function<void(Stage&, Container& box, DisplayObject& button)> happens;
        bool counts;
    };
    // Each change happens between finger down and finger up at (20, 20). In the second case the
    // button has moved to x 210 and is no longer under the finger, but the press still counts.
    const Case cases[] = {
        {"nothing", [](Stage&, Container&, DisplayObject&) {}, true},
        {"it moves with the map", [](Stage&, Container& box, DisplayObject&) { box.setX(200); }, true},
        {"a notice covers it",
         [](Stage& stage, Container&, DisplayObject&) { stage.add(placedQuad({0, 0, 320, 240})); }, false},
        {"something that can't be touched flies over it",
         [](Stage& stage, Container&, DisplayObject&) {
             // The quad is handed over at once, so it is fetched back as the topmost child to
             // change it.
             stage.add(placedQuad({0, 0, 320, 240}));
             stage.at(stage.count() - 1)->setTouchable(false);
         },
         true},
        {"it vanishes", [](Stage&, Container& box, DisplayObject&) { box.setVisible(false); }, false},
        {"it goes", [](Stage&, Container&, DisplayObject& button) { button.removeFromParent(); }, false},
        {"it means something else now",
         [](Stage& stage, Container& box, DisplayObject&) { stage.giveUpPresses(box); }, false},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(one.what);
        StageForTests stage;
        const auto box = std::make_shared<Container>();
        const auto button = placedQuad({10, 10, 50, 50});
        button->setPressable(true);
        box->add(button);
        stage->add(box);
        // Stays empty if no end is heard, which equals neither true nor false. A press that
        // doesn't count must therefore still end, as cancelled, even for a button that was
        // removed.
        std::optional<bool> counts;
        const Listener listener = button->on(DisplayObject::TOUCH, [&](const Touch& touch) {
            if (touch.phase == TouchPhase::ENDED)
                counts = !touch.cancelled;
        });
        stage->touch(1, TouchPhase::BEGAN, {20, 20});
        one.happens(*stage, *box, *button);
        stage->touch(1, TouchPhase::ENDED, {20, 20});
        EXPECT_EQ(counts, one.counts);
    }
}

TEST(Stage, TouchesBubbleUntilSomebodyStopsThem) {
    StageForTests stage;
    std::vector<std::string> words;
    auto box = std::make_shared<Container>(), panel = std::make_shared<Container>();
    auto button = placedQuad({10, 10, 50, 50}), veil = placedQuad({0, 0, 320, 240});
    panel->add(box);
    box->add(button);
    stage->add(panel);
    stage->add(veil);
    // Heard on the box is added before the listener that stops the touch, and so has its entry in
    // the list; panel and stage come later on the way up and have none.
    Heard heardButton(*button, "button", words), heardBox(*box, "box", words),
        heardPanel(*panel, "panel", words), heardStage(*stage, "stage", words);
    Listener stops = box->on(DisplayObject::TOUCH, [&](const Touch& touch) {
        // The target stays the button while the box listens, and its own coordinates are 15 - 10 =
        // 5 both ways.
        EXPECT_EQ(touch.target, button);
        EXPECT_EQ(touch.in(*button), (Point{5, 5}));
        box->stopTouch();
    });
    veil->setTouchable(false);
    stage->touch(0, TouchPhase::BEGAN, {15, 15});
    EXPECT_THAT(words, ElementsAre("button began", "box began"));
    words.clear();
    stage.wait(2.0 / 60); // one frame in which the finger came and one in which it rested
    stage->touch(0, TouchPhase::ENDED, {15, 15});
    // Here is only the veil, which can't be touched, so the stage itself is the target and no box
    // stands in the way.
    stage->touch(0, TouchPhase::BEGAN, {200, 200});
    EXPECT_THAT(words, ElementsAre("button stationary", "box stationary", "button ended", "box ended",
                                   "stage began"));
}

TEST(Stage, TheMouseTellsWhomItEntersAndLeaves) {
    StageForTests stage;
    std::vector<std::string> words;
    auto left = placedQuad({0, 0, 50, 50}), right = placedQuad({50, 0, 50, 50});
    stage->add(left);
    stage->add(right);
    auto over = [&](const std::string& name, DisplayObject& object) {
        return object.on(DisplayObject::TOUCH, [&words, &object, name](const Touch& touch) {
            // An object hears both the move that brings the finger onto it and the one that takes
            // it away; whether the touch is on it tells them apart.
            words.push_back(name + (touch.on(object) ? " entered" : " left"));
        });
    };
    Listener heardLeft = over("left", *left), heardRight = over("right", *right);
    // Finger 0 moves without having come down. The second place is on the right quad, and left is
    // told before right; the third is on neither.
    for (Point place : {Point{10, 10}, {60, 10}, {60, 100}})
        stage->touch(0, TouchPhase::MOVED, place);
    EXPECT_THAT(words, ElementsAre("left entered", "left left", "right entered", "right left"));
}

TEST(Stage, CountsTapsThatFollowEachOtherAtOnePlace) {
    StageForTests stage;
    std::vector<int> taps;
    Listener listener = stage->on(DisplayObject::TOUCH, [&](const Touch& touch) {
        if (touch.phase == TouchPhase::ENDED)
            taps.push_back(touch.taps);
    });
    stage.tap(Point{50, 50});
    stage.wait(0.1);
    // Five away and 0.1 seconds later counts as the second tap. The next is 145 away and the last
    // comes a second later, so both start again at 1.
    stage.tap(Point{55, 50});
    stage.tap(Point{200, 50});
    stage.wait(1);
    stage.tap(Point{200, 50});
    EXPECT_THAT(taps, ElementsAre(1, 2, 1, 1));
}

TEST(Stage, ListenersMayTearDownTheStage) {
    auto stage = std::make_unique<StageForTests>();
    auto button = placedQuad({10, 10, 50, 50});
    (*stage)->add(button);
    // The stage is destroyed while its own touch() is still running, so that call may not use the
    // stage after its listeners return. The button is also held by the test and outlives it.
    Listener listener = button->on(DisplayObject::TOUCH, [&] { stage.reset(); });
    (*stage)->touch(0, TouchPhase::BEGAN, {20, 20});
    EXPECT_FALSE(Stage::current());
}

TEST(Stage, AWindowThatNobodySeesIsNotDrawnAndLetsTheScreenRest) {
    struct Restless : Quad {
        Restless() : Quad(10, 10) {}
        void draw(Painter&) override { ++drawings; }
        int drawings = 0;
    };
    StageForTests stage;
    const auto restless = std::make_shared<Restless>();
    stage->add(restless);
    stage->setKeepAwake(true);
    SDL_Window* const window = SDL_GL_GetCurrentWindow();
    for (const bool isSeen : {true, false, true}) {
        isSeen ? SDL_ShowWindow(window) : SDL_HideWindow(window);
        restless->drawings = 0;
        // Gives each round a change to show, so that a missing drawing is due to the hidden
        // window.
        restless->setX(restless->x() + 1);
        const double before = stage->clock().now();
        stage->runFrame();
        // A bool compared with a count: exactly one drawing when the window is seen, none when it
        // is hidden. The third round checks that both drawing and keeping awake come back.
        EXPECT_EQ(restless->drawings, isSeen);
        EXPECT_EQ(SDL_IsScreenSaverEnabled(), !isSeen);
        EXPECT_GT(stage->clock().now(), before) << "the game goes on";
    }
}

TEST(Stage, ABackKeyThatIsHeldCountsOnce) {
    StageForTests stage;
    std::vector<int> heard;
    const Listener listener = stage->on(Stage::KEY_DOWN, [&](const Key& key) { heard.push_back(key.code); });
    for (const int code : {SDLK_ESCAPE, SDLK_BACKSPACE})
        for (const bool isRepeated : {false, true, true}) {
            // Both keys are pushed once as a first press and twice as repeats. Of the escape key
            // only the first gets through, while backspace is heard three times, as a text field
            // needs it for deleting.
            SDL_Event event{.key = {.type = SDL_KEYDOWN, .repeat = isRepeated, .keysym = {.sym = code}}};
            SDL_PushEvent(&event);
        }
    stage->runFrame();
    EXPECT_THAT(heard, ElementsAre(SDLK_ESCAPE, SDLK_BACKSPACE, SDLK_BACKSPACE, SDLK_BACKSPACE));
}

// A slow phone draws ten pictures a second, and a finger crosses several gems between two of them.
TEST(Stage, ALineDrawnWithinOneFrameIsHeardAllAlongItsWay) {
    // The finger goes from 0 to 200 in steps of 1, across five cells. Fewer than 50 moves may be
    // heard, but they must lie less than 20 apart, which takes at least 11.
    constexpr int STEPS = 200, CELL = 40;
    StageForTests stage(9 * CELL, 16 * CELL);
    std::vector<float> heard;
    const Listener listener = stage->on(DisplayObject::TOUCH, [&](const Touch& touch) {
        if (touch.phase == TouchPhase::MOVED)
            heard.push_back(touch.global.x);
    });
    SDL_Event press{.button = {.type = SDL_MOUSEBUTTONDOWN, .button = SDL_BUTTON_LEFT}};
    SDL_PushEvent(&press);
    for (int step = 1; step <= STEPS; ++step) {
        SDL_Event event{.motion = {.type = SDL_MOUSEMOTION, .x = step}};
        SDL_PushEvent(&event);
    }
    stage->runFrame();
    // Has to stop the test here, since back() of an empty vector is undefined.
    ASSERT_FALSE(heard.empty());
    EXPECT_FLOAT_EQ(heard.back(), STEPS);
    EXPECT_LT(heard.size(), STEPS / 4) << "small moves count as one";
    float before = 0;
    // The exchange hands out the previous place and stores this one; the first is measured from 0,
    // where the button was pressed.
    for (const float place : heard)
        EXPECT_LT(place - std::exchange(before, place), CELL / 2) << "at " << place;
}

TEST(Stage, KeysCanBeConsumed) {
    StageForTests stage;
    std::vector<std::string> words;
    Listener game = stage->on(Stage::KEY_DOWN, [&] { words.push_back("game"); });
    // The priority of 10 puts the dialog before the game, although it was added later. It lets 'a'
    // pass on and stops the back key, so the game hears only one of the two.
    Listener dialog = stage->on(
        Stage::KEY_DOWN,
        [&](const Key& key) {
            words.push_back("dialog");
            if (key.back)
                stage->stopEvent();
        },
        10);
    stage->key({.code = 'a'});
    stage->key({.back = true});
    EXPECT_THAT(words, ElementsAre("dialog", "game", "dialog"));
}
