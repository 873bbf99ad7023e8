/*
 * Shows overlays on the layer under the dialogs and checks how they end. A victory overlay runs on
 * a clock of its own, which hangs on the clock of the stage, and calls back when its time is over.
 * Purging that clock removes it without a call.
 */
#include "match3/view/scenes/BoardOverlay.h"

#include "framework/TestFramework.h"

static const char* LAYOUT = R"({"name": "VictoryAnimation", "width": 1000, "height": 600, "c": [
    {"name": "AllVictoryImage", "width": 1000, "height": 600, "c": [
        {"name": "Picture", "width": 1000, "height": 600},
        {"name": "tfTitle", "width": 600, "height": 100, "fontName": "Comfortaa", "fontSize": 60}]}]})";

TEST(BoardOverlay, LastsAsLongAsItIsReadAndEndsWithItsClock) {
    TestFramework game;
    const Pack pack = game.addPack("ScreenGameH", "{}");
    pack->addObject("VictoryAnimation", Json::parse(LAYOUT));
    const Container& layer = *game.systemManager.underDialogsLayer();
    const auto clock = std::make_shared<Clock>();
    game.stage->clock().add(clock);
    int completed = 0;
    const auto show = [&](BoardOverlay::Kind kind) {
        BoardOverlay::show(kind, "cat", *clock, [&] { ++completed; });
    };

    show(BoardOverlay::VICTORY);
    EXPECT_EQ(layer.count(), 1);
    // Together the two waits bracket the duration: longer than 2.3 seconds, at most 2.5.
    game.stage.wait(2.3);
    EXPECT_EQ(completed, 0);
    game.stage.wait(0.2);
    EXPECT_EQ(completed, 1);
    EXPECT_EQ(layer.count(), 0);

    // A level that is left takes it along.
    show(BoardOverlay::VICTORY);
    game.stage.wait(1);
    clock->purge();
    EXPECT_EQ(layer.count(), 0);
    EXPECT_EQ(completed, 1);

    // Without its drawing the game goes on.
    show(BoardOverlay::BONUS_TIME);
    // The layout holds no drawing for this kind, so the callback comes at once, without any wait.
    EXPECT_EQ(completed, 2);
}
