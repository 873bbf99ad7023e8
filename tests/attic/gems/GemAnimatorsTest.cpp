/*
 * Plays gem animations, blasts and transform effects on a small shown board and checks when they
 * complete and what they leave behind. A test settles the board, takes a gem's view, starts
 * something on it and lets the stage's time run. Completion is counted rather than just noticed,
 * because a second call would be as wrong as none.
 */
#include "attic/gems/GemAnimators.h"
#include "attic/gems/Blast.h"
#include "attic/gems/TransformAnimations.h"

#include "match3/ShownBoard.h"

// No row or column has three alike in a line, so nothing matches by itself while an animation is
// watched.
static constexpr std::string_view QUIET_ROWS = "G B R Y O V\nR R G B Y G\nY O B G O B\nO G Y B G V";

// Settles first, so the view returned belongs to the gem that rests in the first cell.
static std::shared_ptr<GemView> cornerGem(ShownBoard& shown) {
    shown.settle();
    return shown.view->getEntityViewByModel(*shown.board->cells().front()->gem());
}

TEST(GemAnimators, EveryKindCompletesOnceAndLeavesTheGemAsItWas) {
    ShownBoard shown(QUIET_ROWS);
    const auto gem = cornerGem(shown);
    const Point place = gem->position();
    const size_t pictures = gem->count();
    GemAnimators registry = GemAnimators::standard();
    // Goes through the kinds by number, so a kind placed outside IDLE to FALL_DOWN isn't tried
    // here.
    for (int kind = GemAnimators::IDLE; kind <= GemAnimators::FALL_DOWN; ++kind) {
        SCOPED_TRACE(kind);
        int completed = 0;
        bool isSeen = false;
        // Taken before the animation starts, as the picture that later ones are compared with.
        const Bitmap still = shown.stage->picture();
        gem->animate(registry.createByType(GemAnimators::Kind(kind), [&] { ++completed; }))
            ->completeOnDestroy = true;
        EXPECT_EQ(completed, 0);
        const auto isOver = [&] {
            // Once seen stays seen, because an animation may end looking just as it began.
            isSeen =
                isSeen || !std::ranges::equal(std::as_const(still).pixels(), shown.stage->picture().pixels());
            return completed > 0;
        };
        shown.waitUntil(isOver, 3);
        EXPECT_EQ(isSeen, kind != GemAnimators::VIBRATION) << "a push without a direction leads nowhere";
        EXPECT_EQ(completed, 1);
        // Completing on destruction is switched on above, yet stopping after the end must not
        // report it a second time.
        gem->stopAnimation();
        EXPECT_EQ(completed, 1);
        EXPECT_EQ(gem->position(), place);
        EXPECT_EQ(gem->count(), pictures);
        EXPECT_TRUE(gem->children().front()->visible());
    }
    registry.clear();
    EXPECT_FALSE(registry.createByType(GemAnimators::GLOW));
}

TEST(GemAnimators, AGlowPulsesAndASplashFollows) {
    ShownBoard shown(QUIET_ROWS);
    const auto gem = cornerGem(shown);
    gem->animate(GemGlow{.startScale = 2, .endScale = 3});
    // The glow grows from 2 to 3 and then shrinks back, each way in about 0.7 seconds.
    for (const float scale : {3.0f, 2.0f}) {
        shown.stage.wait(0.7);
        EXPECT_NEAR(gem->children().front()->scaleX(), scale, 0.1);
    }

    const auto other = shown.view->getEntityViewByModel(*shown.board->cells().back()->gem());
    gem->animate(GemSplash{.followed = other});
    shown.stage.wait(0.1);
    // The splash is a child of its gem, so the followed gem's place has to be taken relative to
    // that gem.
    EXPECT_LT((gem->children().front()->position() - (other->position() - gem->position())).length(), 1);
}

TEST(BlastWave, CallsBackOnceWithTheArgumentsThatTheCallbackTakes) {
    ShownBoard shown(QUIET_ROWS);
    // Lets information lines into the log; the null callback is checked by one of them.
    Log::defaultPriority = Log::INFO_PRIORITY;
    const auto bomb = cornerGem(shown);
    std::vector<int> heard;
    GameFieldBlowUpAnimator blast(*shown.view, *bomb->gem());
    // Both calls pass 3 and 4. A callback with two parameters adds them to 7, and one without
    // parameters is still called and adds 0.
    blowByOrderFromTarget(blast, [&](int a, int b) { heard.push_back(a + b); }, std::tuple{3, 4});
    blowByOrderFromTarget(blast, [&] { heard.push_back(0); }, std::tuple{3, 4});
    blast.blowByOrderFromTarget(nullptr);
    shown.stage.wait(1);
    EXPECT_EQ(heard.size(), 2u) << "the splashes are over before the deadline";
    shown.stage.wait(0.5);
    // The extra half second gives late repeats time to show. The order of the two calls isn't
    // fixed, so they are compared as a multiset.
    EXPECT_EQ(std::multiset(heard.begin(), heard.end()), (std::multiset{0, 7}));
    EXPECT_EQ(shown.logged.count("onCompleteHandler _callback == null"), 1);
}

TEST(Effects, ThoseOfATransformPlayForAThirdOfASecond) {
    ShownBoard shown(QUIET_ROWS);
    addTransformAnimations(shown.view->effects());
    const auto sheet = shown.view->effects().receiveAnimation<SplashTransformAnimation>();
    const auto sparks = shown.view->effects().receiveAnimation<SparksTransformAnimation>();
    sheet->init(-1, 40, 20, 90, true);
    sparks->init(30);
    for (const auto& effect : std::initializer_list<std::shared_ptr<BaseAnimation>>{sheet, sparks}) {
        int completed = 0;
        effect->onComplete = [&] { ++completed; };
        // Stopping fails before the start. After it, stop() answers true but the effect plays to
        // its end.
        EXPECT_FALSE(effect->stop());
        EXPECT_TRUE(effect->start());
        EXPECT_TRUE(effect->stop()) << "what moves goes on";
        shown.view->clock().add(effect);
        // Not over at 0.3 seconds but over at 0.4, which encloses a third of a second.
        shown.stage.wait(0.3);
        EXPECT_EQ(completed, 0);
        shown.stage.wait(0.1);
        EXPECT_EQ(completed, 1);
    }
    EXPECT_STREQ(sparks->animationType().name, "sparksForTransform");
    EXPECT_STREQ(nameOf(sparks->animationType().conflictBehaviour), "InstantComplete");
    // Nothing was added for this type, so none is received. COUNT, one past the types, falls back
    // to DEFAULT.
    EXPECT_FALSE(shown.view->effects().receiveAnimation(AnimationType::MATCH3_SQUARE_EXPLOSION));
    EXPECT_EQ(AnimationType::getType(AnimationType::COUNT).id, AnimationType::DEFAULT);
}
