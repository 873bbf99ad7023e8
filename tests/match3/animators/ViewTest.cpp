// What the board's picture shows besides its gems.
#include "match3/ShownBoard.h"

#include "match3/board/gems/GemModelGenerator.h"
#include "match3/effects/ParticleGenerator.h"
#include "platform/motion/Skeleton.h"

static constexpr std::string_view PLAIN_ROWS = "G B R Y O V\nR R G B Y G\nY O B G O B\nO G Y B G V";

TEST(View, NewGemsEnterAgainstGravity) {
    FieldEditorVO level = withGoal(PLAIN_ROWS);
    level.hasGravity = true;
    // All cells pull to the right, and only the first of each six makes new gems, so they come in
    // at the left edge.
    for (size_t cell = 0; cell < level.screens[0].cells.size(); ++cell) {
        level.screens[0].cells[cell].gravity = DirectionType::RIGHT;
        level.screens[0].cells[cell].spawn =
            cell % 6 == 0 ? SpawnCellType::SPAWN_GENERATE_NORMAL_GEM : SpawnCellType::HAS_NO_SPAWN;
    }
    ShownBoard shown(level);
    shown.settle();
    std::optional<Point> start;
    const Listener added = shown.board->gemModelGenerator().on(
        GameFieldEvent::GAME_FIELD_GEM_ADDED, [&](const GameFieldEvent::Added& event) {
            // Only the first new gem that already has a view is measured; later ones would
            // overwrite the place.
            if (const auto view = shown.view->getEntityViewByModel(*event.gem); view && !start)
                start = view->position();
        });
    ASSERT_TRUE(shown.swap({0, 2}, {1, 2}));
    shown.settle();
    // The red row of row 1 is cleared, so the first gem enters that row from column -1, one cell
    // left of the board. If no gem came, start is empty and the comparison fails.
    EXPECT_EQ(start, shown.view->getCellCenterPoint({1, -1}));
}

TEST(View, TheLevelAloneDecidesOnArrows) {
    for (const bool isAsked : {true, false}) {
        FieldEditorVO level = withGoal(PLAIN_ROWS);
        level.showGravitation = isAsked;
        ShownBoard shown(level);
        size_t most = 0;
        // The wait ends with the first arrows, or gives up when none come. The board has 4 * 6 =
        // 24 cells, each with one arrow.
        shown.waitUntil([&] { return (most = shown.view->gravitationLayer().count()) > 0; });
        EXPECT_EQ(most, isAsked ? 24u : 0u);
    }
}

TEST(View, AnExitIsMarkedOnceAndOverTheGems) {
    FieldEditorVO level = withGoal(PLAIN_ROWS);
    // Cell 8 is (1, 2) in rows of six. The change reported below concerns another cell, and must
    // not mark the exit a second time.
    level.screens[0].cells[8].spawn = SpawnCellType::SPAWN_COLLECT;
    ShownBoard shown(level);
    shown.view->cellChanged(*shown.board->cells()[0]);
    const Container& layer = shown.view->gemsEffectsLayer();
    ASSERT_EQ(layer.count(), 1);
    // Stage y grows downwards, so the mark lies more than 30 below the middle of its cell, towards
    // its lower edge.
    EXPECT_GT(layer.bounds(&*shown.stage).center().y, shown.middle({1, 2}).y + 30);
}

TEST(View, AGemThatHasBecomeAnotherKindLeavesAsItWas) {
    ShownBoard shown(PLAIN_ROWS);
    const GemPtr gem = shown.board->cells()[0]->gemPtr();
    const auto view = shown.view->getEntityViewByModel(*gem);
    gem->setSubType(GemSubType::H_BOMB);
    // The model is already a bomb when its view is asked for the last picture, but the view must
    // still show the plain gem, with one child.
    view->showLast();
    EXPECT_EQ(view->count(), 1) << "it bears no mark";
}

TEST(View, ACellHasOneVeilAtMost) {
    ShownBoard shown(PLAIN_ROWS);
    shown.settle();
    TQGameFieldView& view = *shown.view;
    EXPECT_TRUE(view.addLockedView({1, 1}));
    // Disabling takes the veil off the layer but keeps it for its cell, so the count is back at
    // the 24 gems. The next call to add answers false because it makes no new veil, yet the kept
    // one returns as the 25th child. Once removed, there is none left to enable, and after a
    // second it has gone from the layer.
    EXPECT_TRUE(view.disableLockedView({1, 1}));
    EXPECT_EQ(view.entitisLayer().count(), 24u);
    EXPECT_FALSE(view.addLockedView({1, 1}));
    EXPECT_EQ(view.entitisLayer().count(), 25u);
    EXPECT_TRUE(view.removeLockedView({1, 1}));
    EXPECT_FALSE(view.enableLockedView({1, 1}));
    shown.stage.wait(1);
    EXPECT_EQ(view.entitisLayer().count(), 24u);
}

TEST(View, EveryPuppetHasTheMovesThatAreAskedOfIt) {
    StageForTests stage(16, 16);
    const std::pair<const char*, std::vector<const char*>> puppets[] = {
        {"AnimElementFrog", {"idle", "move"}},
        {"AnimElementButterfly", {"idle"}},
        {"AnimElementJug", {"idle", "action"}},
        {"AnimElementReeds", {"create", "action"}},
        {"AnimElementFluff", {"burst"}},
        {"AnimBubble", {"anim_bubble_destroy"}},
        {"AnimMosaic", {"count_1", "count_2", "count_3", "finish"}},
        {"AnimElementPattern", {"burst"}},
        {"AnimElementDoor", {"open", "close"}},
        {"AnimPopupWin", {"burst"}}};
    // A puppet that is missing stops the test, since its moves can't be asked for; a missing move
    // is reported and the rest are still checked.
    for (const auto& [name, moves] : puppets) {
        const auto puppet = boardArt()->puppet(name);
        ASSERT_TRUE(puppet) << name;
        for (const char* move : moves)
            EXPECT_TRUE(puppet->hasAnimation(move)) << name << " " << move;
    }
}

TEST(View, ParticlesComeAtTheirPaceAndOutliveTheirGenerator) {
    StageForTests stage(64, 64);
    const auto generator = std::make_shared<ParticleGenerator>(stage->clock());
    const auto layer = std::make_shared<Container>();
    stage->add(layer);
    layer->add(generator);
    // One particle comes every 0.1 seconds and lives for 1. Within 0.35 seconds that makes three,
    // at 0.1, 0.2 and 0.3.
    generator->pushParticleInQueue({boardArt()->texture("SmallParticle"), 0.1, 1});
    generator->startGeneration();
    stage.wait(0.35);
    generator->stop();
    // The particles belong to the layer and not to the generator, so its removal leaves them
    // alone. At 0.65 seconds the oldest is about 0.55 old and all three remain; a second later
    // even the youngest has passed its end.
    generator->removeFromParent(true);
    stage.wait(0.3);
    EXPECT_EQ(layer->count(), 3u);
    stage.wait(1);
    EXPECT_EQ(layer->count(), 0u);
}
