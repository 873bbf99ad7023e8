// What the board's picture can do although no level asks for it today.
#include "match3/ShownBoard.h"

#include "match3/board/gems/GemModelGenerator.h"
#include "match3/effects/CollectItemAnimation.h"
#include "match3/effects/ExplosionAnimations.h"
#include "match3/mechanics/moves/DimmerCommand.h"
#include "match3/view/scenes/GameFieldBlowUpAnimator.h"
#include "match3/view/scenes/ViewFullDownGems.h"

#include <set>

static constexpr std::string_view QUIET_ROWS = "G B R Y O V\nR R G B Y G\nY O B G O B\nO G Y B G V";

static std::shared_ptr<GemView> cornerGem(ShownBoard& shown) {
    shown.settle();
    return shown.view->getEntityViewByModel(*shown.board->cells().front()->gem());
}

// A pause holds the shiver until play is called again, while a stop is final: play then does
// nothing until reset has put the gem back where the shiver found it.
TEST(GemAnimators, GoOnAfterAPauseButNotAfterAStop) {
    ShownBoard shown(QUIET_ROWS);
    const auto gem = cornerGem(shown);
    const Point place = gem->position();
    GemAnimator& push = *gem->animate(GemShiver{.seconds = 4, .direction = {1, 0}});
    // Each call lets 0.1 seconds pass, so asking also moves the test on. The five calls take 0.5
    // of the shiver's 4 seconds, so a gem that stands still was halted and has not simply
    // finished. The push goes along x alone, so comparing x is enough.
    const auto moves = [&] {
        const float before = gem->x();
        shown.stage.wait(0.1);
        return gem->x() > before;
    };
    EXPECT_TRUE(moves());
    push.pause();
    EXPECT_FALSE(moves());
    push.play();
    EXPECT_TRUE(moves());
    push.stop();
    push.play();
    EXPECT_FALSE(moves());
    push.reset();
    EXPECT_EQ(gem->position(), place);
    push.play();
    EXPECT_TRUE(moves());
}

TEST(SimpleCollect, FliesToItsTargetAndLosesItsShadowHalfWay) {
    ShownBoard shown(QUIET_ROWS);
    const auto gem = cornerGem(shown);
    const auto shadow = std::make_shared<Quad>(10, 10);
    const Point target = shown.middle({3, 5});
    const auto flight = std::make_shared<SimpleCollectItemAnimation>();
    // Stays empty until the flight reports its end, so the later ASSERT_TRUE tells a flight that
    // never finished from one that ended in the wrong place.
    std::optional<Point> arrival;
    flight->init(gem, shown.view->layerFlight(), target, 1, shadow);
    // The gem's place is taken in stage coordinates, the same ones that middle() gives for the
    // target, because the flight layer is not the gem's usual parent.
    flight->onComplete = [&] { arrival = gem->toGlobal({}); };
    flight->start();
    shown.view->clock().add(flight);
    shown.stage.wait(0.5);
    EXPECT_NEAR(gem->scaleX(), 2, 0.1);
    EXPECT_NEAR(shadow->alpha(), 0, 0.05);
    shown.stage.wait(0.6);
    ASSERT_TRUE(arrival);
    EXPECT_LT((*arrival - target).length(), 1);
    // After empty() the flight must hold nothing: the one reference left to the shadow is this
    // test's own.
    flight->empty();
    EXPECT_EQ(shadow.use_count(), 1);
}

TEST(FieldActions, APackCompletesOnceWhenAllItsTreesHave) {
    FieldActionsModel actions;
    int completed = 0;
    const Listener listener = actions.on(FieldActionsModel::COMPLETE, [&] { ++completed; });
    FieldAction* const pack[] = {&actions.factory().receive(FieldActionType::MATCH),
                                 &actions.factory().receive(FieldActionType::MATCH)};
    // No clock runs here, so both actions must complete within this call. The pack reports
    // COMPLETE once rather than once for each action, and both actions are back in the factory
    // afterwards.
    actions.enqueueActionPack(pack);
    EXPECT_EQ(completed, 1);
    EXPECT_EQ(actions.factory().actionsInUse(), 0);
}

TEST(GemAnimators, AGlowWindsDownWithTheRoundThatItIsIn) {
    ShownBoard shown(QUIET_ROWS);
    const auto gem = cornerGem(shown);
    // With no delay the gem is already rocking after 0.2 seconds, so stopAfterStep lets the
    // current round finish and onComplete comes later. With a delay of 10 seconds no round has
    // begun, so onComplete comes within the call. The 100 repeats keep the glow from ending by
    // itself while the test looks.
    for (const double delay : {0.0, 10.0}) {
        bool isOver = false;
        GemAnimator& glow = *gem->animate(
            GemGlow{.rocking = GemRocking{.delay = delay, .repeatCount = 100, .fps = 15, .onComplete = [&] {
                                              isOver = true;
                                          }}});
        shown.stage.wait(0.2);
        glow.stopAfterStep();
        EXPECT_EQ(isOver, delay > 0) << "one whose gem does not rock yet ends at once";
        shown.stage.wait(0.6);
        EXPECT_TRUE(isOver);
    }
}

TEST(EntityViews, AreFoundByAnyEntityAndKnowTheirCurves) {
    ShownBoard shown("G R= B");
    const CellModel& cell = *shown.board->cells()[1];
    // The general lookup and the one made for gems must lead to the same view, and likewise below
    // for a cell feature.
    EXPECT_EQ(shown.view->getFieldEntity(*cell.gem()), shown.view->getEntityViewByModel(*cell.gem()));
    const CellFeatureModel& thorns = *cell.getFeatures().front();
    EXPECT_EQ(shown.view->getFieldEntity(thorns), shown.view->getCellFeatureByModel(thorns));
    EXPECT_TRUE(shown.view->getAnyEntityView());
    // Without a view object the picture leaves the stage but keeps its entity views, so they can
    // still be found. Giving the object back puts them on the stage again.
    shown.view->setViewObject(nullptr);
    EXPECT_FALSE(shown.view->getAnyEntityView()->stage());
    shown.view->setViewObject(shown.place);
    EXPECT_TRUE(shown.view->getAnyEntityView()->stage());

    struct Leaper : FieldEntityView {
        // The base class is complete when this body runs, and so is the member way. The virtual
        // call made by createBezierAnimation therefore reaches the override below and can store
        // the points.
        Leaper() : FieldEntityView(nullptr, nullptr) { createBezierAnimation({0, 0}, {8, 0}, {4, -8}, 0.5); }
        void buildBezierAnimation(const std::vector<Point>& points) override { way = points; }
        std::vector<Point> way;
    };
    // The control point (4, -8) is not on the curve. Half way along, y is 0.5 * -8 = -4 and x is
    // 0.5 * 4 + 0.25 * 8 = 4, which gives the middle point (4, -4).
    EXPECT_EQ(Leaper().way, (std::vector<Point>{{0, 0}, {4, -4}, {8, 0}}));
}

TEST(BlastWave, EndsAtItsDeadlineWhenASplashNeverDoes) {
    ShownBoard shown(QUIET_ROWS);
    // The last check looks for a logged line, so messages of info priority have to get through.
    Log::defaultPriority = Log::INFO_PRIORITY;
    const auto bomb = cornerGem(shown);
    int calls = 0;
    GameFieldBlowUpAnimator(*shown.view, *bomb->gem()).blowByOrderFromTarget([&] { ++calls; });
    // Emptying the newest effect takes away its end, so the wave can't finish by counting its
    // splashes. The cast is to a reference and throws if the last child is no animation, so the
    // test can't go on with the wrong object.
    dynamic_cast<BaseAnimation&>(*shown.view->gemsEffectsLayer().children().back()).empty();
    // The deadline lies between 1.2 and 1.35 seconds; the handler must be silent before it and
    // called exactly once after it.
    shown.stage.wait(1.2);
    EXPECT_EQ(calls, 0);
    shown.stage.wait(0.15);
    EXPECT_EQ(calls, 1);
    EXPECT_TRUE(shown.logged.has("onExtraCompleteHandler"));
}

TEST(Falling, MayBeShiftedAndTellsOfEachLanding) {
    ShownBoard shown(QUIET_ROWS);
    const auto gem = cornerGem(shown);
    std::string told;
    // The string records the order of the callbacks as well as their number: a second landing or a
    // swapped order changes it. A landing of some other gem would add a question mark. The shift
    // must still be there when the gem rests, so it belongs to the final place and not just to the
    // way down.
    const ViewFullDownGems::Options options{
        .shift = {5, 7},
        .onStartBounceCallback = [&] { told += "bounce "; },
        .onGemFallDownComplete = [&](GemView& landed) { told += &landed == gem.get() ? "rest " : "? "; }};
    const GemFallSteps steps = {{{gem->gem(), {0, 0}, {1, 0}}}};
    shown.view->clock().add(
        std::make_shared<ViewFullDownGems>(steps, *shown.view, options, [&] { told += "over"; }));
    shown.stage.wait(1.5);
    EXPECT_EQ(told, "bounce rest over");
    EXPECT_EQ(gem->position(), shown.view->getCellCenterPoint({1, 0}) + options.shift);
}

TEST(Falling, ANewGemWaitsAboveItsCellAndKeepsItsSpace) {
    ShownBoard shown(QUIET_ROWS);
    const auto gem = cornerGem(shown);
    gem->setSpace(3);
    // The event is sent by hand for a gem that already has a view, so no move is needed to get a
    // new one. The view must go to row -1, one cell above the top row, and keep its space of 3 on
    // both axes.
    shown.board->gemModelGenerator().dispatch(
        GameFieldEvent::GAME_FIELD_GEM_ADDED,
        GameFieldEvent::Added{shown.board->cells().front(), gem->gem()});
    EXPECT_EQ(gem->position(), shown.view->getCellCenterPoint({-1, 0}) + Point(3, 3));
}

TEST(EffectSets, ThePlainOneShowsWhatItHas) {
    ShownBoard shown("R O* Y G\nY G@ B V\nB V- R O\nR O Y% G");
    shown.settle();
    // The player holds a reference to the view and the controller a pointer to it, so both let go
    // before the view is destroyed. The new parts are put together in the opposite order, and the
    // game starts only when all are in place.
    shown.player.reset();
    shown.controller.inject(nullptr);
    shown.view.reset();
    shown.view.emplace(shown.place, shown.board, boardArt(), shown.stage->clock(), shown.screen,
                       EffectsFactory::Set::PLAIN);
    shown.player.emplace(shown.controller.fieldActions(), *shown.view);
    shown.controller.inject(&*shown.view);
    shown.controller.startGame();
    shown.settle();
    const int moves = shown.board->count();
    // This swap lines up no three of a colour, so it is the marked gem that makes it a move and
    // costs one.
    EXPECT_TRUE(shown.swap({0, 1}, {0, 0}));
    shown.settle();
    EXPECT_EQ(shown.board->count(), moves - 1);
    bool isOver = false;
    // In a board of four columns, cell 8 is the first of the third row. Its gem is whichever one
    // lies there after the swap has played out.
    shown.view->showBombBlast(shown.board->cells()[8]->gemPtr(), [&] { isOver = true; });
    shown.stage.wait(2);
    EXPECT_TRUE(isOver);
}

TEST(EffectSets, TheTheatreReplacesTwoOfThePlainEffects) {
    EffectsFactory plain(EffectsFactory::Set::PLAIN);
    EXPECT_FALSE(plain.receiveAnimation(AnimationType::COLOR_SPLASH));
    const auto line = plain.receiveAnimation<BaseLinearExplosionAnimation>();
    bool isOver = false;
    line->onComplete = [&] { isOver = true; };
    line->init(1, 3);
    // The plain line has nothing to play: start() itself calls onComplete, with no clock involved.
    // A caller must therefore set onComplete before it calls start.
    EXPECT_TRUE(line->start());
    EXPECT_TRUE(isOver);
    EXPECT_EQ(line->animationType().toString(), "name:LinearExplosion");

    // Asking for the richer class gives null in the plain set, which has only the base class to
    // offer. A factory made without arguments has the richer one.
    EXPECT_FALSE(plain.receiveAnimation<LinearExplosionAnimation>());
    EXPECT_TRUE(EffectsFactory().receiveAnimation<LinearExplosionAnimation>());
}
