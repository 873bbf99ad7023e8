// Turns that the game's levels seldom or never come to, played on a visible board.
#include "match3/ShownBoard.h"

#include "match3/actions/CombinationToActionsAdapter.h"
#include "match3/board/level/BossLevelModel.h"

// Swapping (0, 2) and (1, 2) makes a red row.
static constexpr std::string_view ONE_MOVE = "G B R Y O V\nR R G B Y G\nY O B R O B\nO G Y B R V";

// The view belongs to the gem and not to the cell, so a pointer taken before a move follows the
// gem wherever it goes. The cell must hold a gem.
static std::shared_ptr<GemView> viewAt(ShownBoard& shown, CellPosition cell) {
    return shown.view->getEntityViewByModel(*shown.board->fieldUtils().getCellAt(cell)->gem());
}

// Makes a chain gem of the upper left gem, and draws from it through the cells.
static void drawChain(ShownBoard& shown, std::initializer_list<CellPosition> cells) {
    // The board has to be at rest before the first gem is changed and touched, or the touch would
    // come while gems still move.
    shown.settle();
    shown.board->cells()[0]->gem()->setSubType(GemSubType::CHAIN_CLONE_BOMB);
    shown.stage->touch(0, TouchPhase::BEGAN, shown.middle({0, 0}));
    shown.stage.wait(0.2);
    // The finger is still down when this returns, so that a test can look at the open chain; the
    // test itself sends ENDED.
    for (const CellPosition cell : cells)
        shown.stage->touch(0, TouchPhase::MOVED, shown.middle(cell));
}

TEST(RareTurns, AnEscapedBugFliesToTheCounterAndTakesTheMovesAlong) {
    ShownBoard shown("G B R Y O V&\nR R G B Y G\nY O B R O B\nO G Y B R V");
    shown.settle();
    // Taken before the swap, since the gem leaves its cell. The pointer also keeps the view alive,
    // so that its disposal can be checked at the end.
    const auto bug = viewAt(shown, {0, 5});
    bool isLost = false;
    const Listener lost = shown.board->on(BaseGameFieldEvent::GAME_IS_LOST, [&] { isLost = true; });
    ASSERT_TRUE(shown.swap({0, 2}, {1, 2}));
    // A change of parent to the flight layer marks the start of the flight, and the 0.7 seconds
    // are counted from there, however long the match took before it.
    shown.waitUntil([&] { return bug->parent() == &shown.view->layerFlight(); });
    shown.stage.wait(0.7);
    EXPECT_LT((bug->toGlobal({}) - shown.screen.movesCounterCenter()).length(), 60);
    // The moves are still there while the bug flies. They drop to 0 only by the time the game is
    // lost.
    EXPECT_GT(shown.board->count(), 0);
    shown.waitUntil([&] { return isLost; });
    EXPECT_EQ(shown.board->count(), 0);
    EXPECT_TRUE(bug->disposed());
}

TEST(RareTurns, AChainFromABombShowsBombsUntilTheFingerGoesBack) {
    ShownBoard shown("G B R Y O V\nR- R G B Y G\nY O B R O B\nO G Y B R V");
    // The way goes down, right and then diagonally up to (0, 2), so a chain may also join cells
    // that touch at a corner.
    drawChain(shown, {{1, 0}, {1, 1}, {0, 2}});
    const auto last = viewAt(shown, {0, 2});
    EXPECT_EQ(last->count(), 3u) << "a frame, the gem and a bomb's mark";
    // Going back to the cell before takes the last gem out of the chain, and it loses its frame
    // and mark at once, leaving one child: the gem.
    shown.stage->touch(0, TouchPhase::MOVED, shown.middle({1, 1}));
    EXPECT_EQ(last->count(), 1u);
    shown.stage->touch(0, TouchPhase::ENDED, shown.middle({1, 1}));
    shown.stage.wait(0.1);
    shown.settle();
    EXPECT_TRUE(shown.isWaiting());
}

TEST(RareTurns, AChainGemFliesToTheGoalOfItsPartner) {
    ShownBoard shown(ONE_MOVE);
    drawChain(shown, {{1, 0}, {1, 1}});
    LevelObjectiveVO& goal = *shown.board->objectives()[0];
    // The goal's place is set by hand to a point far from the chain, so a gem that ends near it
    // can only have been sent there.
    goal.viewPointX = 700;
    goal.viewPointY = 20;
    const auto collector = viewAt(shown, {0, 0});
    shown.stage->touch(0, TouchPhase::ENDED, shown.middle({1, 1}));
    // The end of the chain command is the moment to measure: the collector has reached the goal
    // but has not yet been cleared away by what follows.
    shown.waitUntil([&] { return !shown.controller.chainCommand(); });
    EXPECT_LT((collector->toGlobal({}) - Point{700, 20}).length(), 40);
    shown.settle();
    EXPECT_TRUE(shown.isWaiting());
}

TEST(RareTurns, AFinishedTraceryHurtsTheBossAtOnce) {
    FieldEditorVO level = levelFromText(ONE_MOVE);
    level.levelType = LevelType::ERA_OF_TRANSITION;
    level.boss = BossRecord{.skillId = BossConstants::REGENERATION_SKILL,
                            .cooldown = 9,
                            .health = 1000,
                            .hits = {GemTypes::COCOON}};
    level.screens[0].objectives.push_back({.type = GemTypes::TRACERY_FOR_BOSS, .objectiveCount = 99});
    // The tracery's group has one part, in cell (1, 0), and the red row covers that cell. One
    // match therefore finishes the whole tracery. The goal of 99 keeps the level from being won by
    // it.
    level.cellFeatures.push_back(
        {.type = CellFeatureTypes::TRACERY, .position = {1, 0}, .count = 2, .group = 1, .total = 1});
    ShownBoard shown(level);
    shown.settle();
    // The feature is kept here because its cell is cleared, and the last check still needs it to
    // ask for its view.
    const FeaturePtr tracery = shown.board->fieldUtils().getCellAt(1, 0)->getFeatures().front();
    ASSERT_TRUE(shown.swap({0, 2}, {1, 2}));
    // The first points mark the match itself. The boss's life must already have gone from 1000 to
    // 990 by then, before the board has settled.
    shown.waitUntil([&] { return shown.score.currentScore() > 0; });
    EXPECT_EQ(shown.board->bossLevelModel()->life(), 990);
    shown.settle();
    EXPECT_FALSE(shown.view->getCellFeatureByModel(*tracery));
}

TEST(RareTurns, ALayerThatAGoalWantsFliesOffAndItsFeatureStays) {
    using CellFeatureTypes::REED_FEATURE_ELEMENT;
    FieldEditorVO level = levelFromText(ONE_MOVE);
    level.screens[0].objectives.push_back({.type = REED_FEATURE_ELEMENT,
                                           .objectiveType = LevelObjectiveTypes::CELL_FEATURE_TYPE,
                                           .objectiveCount = 9});
    ShownBoard shown(level);
    shown.settle();
    const FeaturePtr reed = CellFeatureModel::create(REED_FEATURE_ELEMENT, 2);
    shown.board->cells()[0]->addFeature(reed);
    shown.view->featureAdded(reed);
    // The count drops only after the view was made with 2 layers, so one layer has been taken and
    // one is left.
    reed->setCount(1);

    // The hit is built by hand with no gems in it, only the reed, so whatever flies must come from
    // the feature.
    GemCombinationModel hit(GemCombinationType::MATCH_SINGLE, {}, false);
    hit.cellFeatures = {reed};
    FieldActionsModel& actions = shown.controller.fieldActions();
    FieldAction& match =
        CombinationToActionsAdapter(*shown.board, actions.factory()).convertToActionsChain(hit);
    // The collecting action sits two levels below the match. Reading it with at() throws if the
    // tree is shallower, instead of reading past its end.
    EXPECT_EQ(match.subActions.at(0)->subActions.at(0)->actionType, FieldActionType::COLLECT_CELL_FEATURE);
    actions.enqueueSingleAction(match, [] {});
    // The layer is in flight as soon as the action is enqueued. Two seconds later it is gone, but
    // the reed still has its view because one layer remains.
    EXPECT_GT(shown.view->layerFlight().count(), 0u);
    shown.stage.wait(2);
    EXPECT_EQ(shown.view->layerFlight().count(), 0u);
    EXPECT_TRUE(shown.view->getCellFeatureByModel(*reed));
}

TEST(RareTurns, AClearedFeatureFliesToTheGoalThatCountedIt) {
    FieldEditorVO level = levelFromText("G B R Y O V\nR= R G B Y G\nY O B R O B\nO G Y B R V");
    // One cleared feature meets this goal, and the second iteration then becomes the current one.
    // The flight arrives after that change, so it must remember which goal counted it, or the
    // first would still show 0.
    level.screens[0].objectives.push_back({.type = CellFeatureTypes::GRID_FEATURE_ELEMENT,
                                           .objectiveType = LevelObjectiveTypes::CELL_FEATURE_TYPE,
                                           .objectiveCount = 1,
                                           .iteration = 2});
    ShownBoard shown(level);
    shown.settle();
    ASSERT_TRUE(shown.swap({0, 2}, {1, 2}));
    shown.stage.wait(3);
    EXPECT_EQ(shown.board->objectives()[0]->visualCount(), 1) << "though the next stage has begun";
}

TEST(RareTurns, TheLastBlastOfATimerBombCallsBackOnceEvenOnANewView) {
    for (const bool isRebuilt : {false, true}) {
        FieldEditorVO level = withGoal("G B R Y O V\nR R G B Y G\nY O B R O B\nO~ G Y B R V");
        // Index 23 is the last cell, 3 * 6 + 5. Its timer of 1 runs out with the single move made
        // below.
        level.screens[0].gems[23] = {.type = 5, .subType = GemSubType::TIMER_BOMB, .timer = 1};
        ShownBoard shown(level);
        shown.settle();
        ASSERT_TRUE(shown.swap({0, 2}, {1, 2}));
        // The paused commands show that the bomb has gone off and that the game waits.
        shown.waitUntil([&] { return shown.controller.getGameCommandsMap()->isPaused(); });

        int calls = 0;
        shown.controller.explodeAvailableBomb([&] { ++calls; });
        shown.stage.wait(0.4);
        EXPECT_EQ(calls, 0);
        EXPECT_EQ(shown.view->entitisLayer().count(), 1u) << "only the bomb is left";
        // The field is torn down and started again while the last blast is still running. The
        // callback must neither get lost with the old view nor come a second time from the new
        // one.
        if (isRebuilt) {
            shown.controller.clear();
            shown.controller.startGame();
        }
        shown.stage.wait(1.5);
        EXPECT_EQ(calls, 1);
        EXPECT_EQ(shown.view->entitisLayer().count(), 1u);
    }
}

TEST(RareTurns, AShakeEndsWhereItBegan) {
    ShownBoard shown(ONE_MOVE);
    int calls = 0;
    shown.view->shake(4, [&] { ++calls; });
    // The shake works on the pivot of the board's parent and ends between 0.7 and 0.8 seconds. The
    // callback comes only when the pivot is back at 0, so nothing stays displaced.
    shown.stage.wait(0.7);
    EXPECT_NE(shown.place->pivotX(), 0);
    EXPECT_EQ(calls, 0);
    shown.stage.wait(0.1);
    EXPECT_EQ(shown.place->pivotX(), 0);
    EXPECT_EQ(calls, 1);
}

TEST(RareTurns, AGemThatStillBouncesFallsOnAfterwards) {
    ShownBoard shown(ONE_MOVE);
    shown.settle();
    const auto gem = viewAt(shown, {0, 0});
    // It rests for two steps on its way, so it lands twice.
    const GemFallSteps steps = {{{gem->gem(), {0, 0}, {1, 0}}}, {}, {}, {{gem->gem(), {1, 0}, {2, 0}}}};
    bool isOver = false;
    shown.view->showFall(steps, [&] { isOver = true; });
    shown.waitUntil([&] { return isOver; });
    EXPECT_EQ(gem->position(), shown.view->getCellCenterPoint({2, 0}));
    // The right final place alone would also come from two falls that never met. The log proves
    // that the second one really had to wait for the bounce.
    EXPECT_TRUE(shown.logged.has("waiting gem for bouncing! 3-4:{(x=64, y=320)},false,0"));
}

TEST(RareTurns, ACommandMayKeepTouchesFromLaterListeners) {
    // Only the answer about touches differs; all else is the ordinary waiting command, so the tap
    // must still select the gem.
    class Jealous : public TQSwapWaitMatchCommand {
        bool shouldPreventTouchEvent() const override { return true; }
    };
    ShownBoard shown(ONE_MOVE);
    // The replacement is registered before the board settles, so the command that waits for the
    // tap is made by this factory.
    shown.controller.adaptCommand(typeid(TQSwapWaitMatchCommand), [] { return std::make_shared<Jealous>(); });
    shown.settle();
    int heard = 0;
    const Listener later = shown.view->cellsGroundLayer().on(DisplayObject::TOUCH, [&] { ++heard; });
    shown.stage.tap(shown.middle({0, 0}));
    EXPECT_TRUE(viewAt(shown, {0, 0})->isSelected());
    EXPECT_EQ(heard, 0);
}
