/*
 * Checks two panels of the game screen, the progress bar and the counter of goals, without the
 * real layouts. The helpers build small trees of named containers, because the panels find their
 * parts by name. A test changes the score, the boss or a goal on a board, lets time pass where
 * something moves, and then reads sizes, texts and visibility from the tree. What a panel looks up
 * must therefore be in the tree under exactly that name.
 */
#include "game/TestGame.h"
#include "game/ruler/GameFieldProgressBar.h"
#include "game/screen/UICounterPanel.h"
#include "match3/board/level/BossLevelModel.h"
#include "match3/board/level/TextBoard.h"
#include "platform/display/Image.h"
#include "platform/text/Text.h"
#include "services/MobileController.h"

namespace {

std::shared_ptr<Container> named(const std::string& name, const Rect& place,
                                 const std::vector<std::shared_ptr<DisplayObject>>& children = {}) {
    auto made = std::make_shared<Container>();
    made->setName(name);
    made->setPosition({place.x, place.y});
    // An empty place adds no quad, so such a container is a mere group and takes its size from its
    // children.
    if (!place.empty())
        made->add(std::make_shared<Quad>(place.width, place.height));
    for (const auto& child : children)
        made->add(child);
    return made;
}

// The text begins empty, so whatever a test reads from it was written by the panel.
std::shared_ptr<Text> words(const std::string& name) {
    auto made = std::make_shared<Text>(40.0f, 20.0f, "", TextStyle());
    made->setName(name);
    return made;
}

FieldEditorVO plainLevel() {
    FieldEditorVO level = levelFromText("R R R G");
    // The tests of the bar reckon with these three targets, one for each star.
    level.scoreTargets = {100, 200, 400};
    return level;
}

// The boss has 30 lives, which divide evenly into the bar of 300.
FieldEditorVO bossLevel(std::vector<int> hits) {
    FieldEditorVO level = plainLevel();
    level.levelType = LevelType::ERA_OF_TRANSITION;
    level.boss = BossRecord{.cooldown = 3, .health = 30, .hits = std::move(hits)};
    return level;
}

struct GamePanelsTest : testing::Test, TestGame {
    GamePanelsTest() { systemManager.registerController(std::make_shared<MobileController>(systemManager)); }

    GameScoreController& score() { return *systemManager.getController<GameScoreController>(); }

    // A bar of 300 whose stars stand at a third and at a half of it.
    std::shared_ptr<Container> progressBar(bool isLying) {
        // Puts the middle of a 20 wide star at the given way along the bar. Lying, 100 + 40 + 10
        // is 150, which is 100 past the bar's left end at 50. Upright, the way is measured from
        // the lower end at 350: 340 - 100 + 10 is 250.
        auto at = [&](float way) { return isLying ? Rect{way + 40, 0, 20, 20} : Rect{0, 340 - way, 20, 20}; };
        const Rect bar = isLying ? Rect{50, 0, 300, 20} : Rect{0, 50, 20, 300};
        auto view = named("ProgressBar", {},
                          {named("Progress", bar), named("ProgressBoss", bar),
                           named("ImageBubbles", {0, 0, 10, 10}), named("ProgressStar_1", at(100)),
                           named("ProgressStar_2", at(150)), named("StarsWin", at(300)),
                           named("ProgressOverBoss", {}, {words("tfLifes")}), named("StarPlaces", {}),
                           named("CrownChampion", {}), named("AvaChampion", {}), named("AvaPlayer", {})});
        systemManager.screensLayer()->add(view);
        return view;
    }

    void earn(GameFieldModel& board, int points) {
        constexpr int LINE_POINTS = 30;
        // The line of three brings 30 points itself, so the bonus is what is missing: for 50
        // points it is 20. With fewer than 30 points the bonus would be negative.
        score().setBonusPoints(points - LINE_POINTS);
        const GemPtr gem = board.cells()[0]->gemPtr();
        score().collectCombination(
            GemCombinationModel(GemCombinationType::MATCH_3LINE, {gem, gem, gem}, false, nullptr));
        // The bar glides to its new length, so a test must not read it earlier.
        stage.wait(0.6);
    }
};

}

TEST_F(GamePanelsTest, TheBarReachesEachStarWithItsTarget) {
    for (bool isLying : {false, true}) {
        auto view = progressBar(isLying);
        std::shared_ptr<GameFieldModel> board = boardFromLevel(plainLevel());
        score().initialize(*board);
        GameFieldProgressBar bar(score(), {});
        bar.setViewObject(view);
        bar.showBoard(board);
        auto shown = [&] {
            // The picture of the bar keeps its size, and its clip decides how much is seen. A star
            // counts as won when it is fully opaque.
            const Rect clip = *std::static_pointer_cast<Container>(view->find("Progress"))->clip();
            int stars = 0;
            for (const char* name : {"ProgressStar_1", "ProgressStar_2", "StarsWin"})
                stars += view->find(name)->alpha() == 1;
            return std::pair(std::lround(isLying ? clip.width : clip.height), stars);
        };
        EXPECT_EQ(shown(), std::pair(0L, 0));
        // Up to the first star, 100 points stand for 100 pixels, so 50 points show 50.
        earn(*board, 50);
        EXPECT_EQ(shown(), std::pair(50L, 0));
        earn(*board, 50);
        EXPECT_EQ(shown(), std::pair(100L, 1));
        // With 200 points the second target is met, and the bar ends at the second star, at 150
        // and not at 200.
        earn(*board, 100);
        EXPECT_EQ(shown(), std::pair(150L, 2));
        // 300 points lie halfway between the targets 200 and 400, so the bar ends halfway between
        // 150 and 300, at 225.
        earn(*board, 100);
        EXPECT_EQ(shown(), std::pair(225L, 2));
        // 1200 points are far above the last target, but the bar stops at its full length.
        earn(*board, 900);
        EXPECT_EQ(shown(), std::pair(300L, 3));
    }
}

TEST_F(GamePanelsTest, TheBarShowsTheBossUntilItIsBeaten) {
    auto view = progressBar(false);
    std::shared_ptr<GameFieldModel> board = boardFromLevel(bossLevel({0}));
    score().initialize(*board);
    GameFieldProgressBar bar(score(), {});
    bar.setViewObject(view);
    bar.showBoard(board);
    const auto& lifes = static_cast<Text&>(
        *std::static_pointer_cast<Container>(view->find("ProgressOverBoss"))->find("tfLifes"));
    EXPECT_EQ(lifes.text(), "30");
    // The hit changes the boss, and the event sent after it makes the bar look again. The number
    // follows at once: 30 - 20 = 10.
    board->bossLevelModel()->hitBoss(20);
    board->bossLevelModel()->dispatch(BossEvent::DAMAGE_CHANGE);
    EXPECT_EQ(lifes.text(), "10");
    stage.wait(0.6);
    // Ten of 30 lives are left, a third of 300. Unlike the number, the length needs time.
    EXPECT_EQ(std::static_pointer_cast<Container>(view->find("ProgressBoss"))->clip()->height, 100);
    board->bossLevelModel()->hitBoss(10);
    board->bossLevelModel()->dispatch(BossEvent::DAMAGE_CHANGE);
    // With the last life the number goes at once, but the star of victory waits until the bar has
    // run out.
    EXPECT_FALSE(lifes.visible());
    EXPECT_FALSE(view->find("StarsWin")->visible());
    stage.wait(0.6);
    EXPECT_TRUE(view->find("StarsWin")->visible());
    EXPECT_FALSE(view->find("ProgressBoss")->visible());
}

TEST_F(GamePanelsTest, GoalsTakeTheirPlacesAndCountWhatHasLanded) {
    auto goals = named("PanelIngrid", {});
    for (const std::string number : {"1", "2", "3", "4"}) {
        const Rect picture{0, 0, 50, 50};
        // The fourth background carries no number in its name, unlike the other three.
        goals->add(named("IngridBg" + (number == "4" ? "" : number), {0, 0, 100, 50}));
        goals->add(named("PanelIngridItem" + number, {},
                         {named("ContainerImage", picture), words("tfCount"), named("IconCheck", picture)}));
        goals->add(named("PanelIngridBoss" + number, {}, {named("ContainerImage", picture)}));
    }
    auto view = named("ScreenGame", {},
                      {named("Elements", {}, {named("PanelTimeMoves", {}, {words("tfMovesCount")}), goals}),
                       named("BossPosition", {}, {named("ContainerBoss", {500, 400, 100, 100})})});
    systemManager.screensLayer()->add(view);
    // Lists the visible children in short. Eleven letters, "PanelIngrid", are cut from an item and
    // six, "Ingrid", from a background, so that "PanelIngridItem1" becomes "Item1" and "IngridBg2"
    // becomes "Bg2".
    auto seen = [&] {
        std::string names;
        for (const auto& child : goals->children())
            names += child->visible()
                         ? child->name().substr(11 - 5 * child->name().starts_with("IngridBg")) + " "
                         : "";
        return names;
    };
    const Pack pack = addPack("GameFieldPack", "{}");

    FieldEditorVO level = plainLevel();
    level.count = 75;
    level.screens.front().objectives = {{.type = 0, .objectiveCount = 2}, {.type = 1, .objectiveCount = 5}};
    std::shared_ptr<GameFieldModel> board = boardFromLevel(level);
    UICounterPanel panel(board, pack);
    panel.setViewObject(view);
    // Two goals take the first two places and the background made for two. All the other parts are
    // hidden.
    EXPECT_EQ(seen(), "Item1 Bg2 Item2 ");
    auto item = std::static_pointer_cast<Container>(goals->find("PanelIngridItem1"));
    const auto& count = static_cast<Text&>(*item->find("tfCount"));
    LevelObjectiveVO& goal = *board->objectives()[0];
    goal.setCurrentCount(2);
    EXPECT_EQ(count.text(), "0/2"); // both still fly
    EXPECT_FALSE(item->find("IconCheck")->visible());
    // Each call lets one gem land, so it takes two until the text has caught up with the goal and
    // the check mark appears.
    goal.updateVisualCount();
    goal.updateVisualCount();
    EXPECT_EQ(count.text(), "2/2");
    EXPECT_TRUE(item->find("IconCheck")->visible());
    // The first panel lets go of the view before a second one is put on the same tree.
    panel.dispose();

    board = boardFromLevel(bossLevel({}));
    std::vector<ObjectivePtr> hits;
    // The pizza gets no place among the boss's goals: the second stays hidden, while the third
    // keeps its own and does not move up.
    for (int type : {0, GemTypes::PIZZA, 2}) {
        hits.push_back(std::make_shared<LevelObjectiveVO>());
        hits.back()->setType(type);
    }
    board->setObjectives(hits);
    UICounterPanel ofBoss(board, pack);
    ofBoss.setViewObject(view);
    ofBoss.arrange();
    EXPECT_EQ(seen(), "Bg1 Boss1 Boss3 ");
    // The gems fly to the middle of the boss, which is 500 + 100 / 2.
    EXPECT_EQ(hits[2]->viewPointX, 550);
}
