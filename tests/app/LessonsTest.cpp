// A robot learns from the lessons and knows no more than they show. With FILMS=1 it learns all of them, lying
// and standing, and leaves a picture of each step.
#include "app/Robot.h"
#include "heroes/HeroesController.h"
#include "player/PlayerController.h"
#include "server/GameServerManager.h"

namespace {

// A robot that has a player of level 20 with one of each of three boosters, and that waits for a
// level until it can be played.
struct Pupil : Robot {
    explicit Pupil(const std::filesystem::path& folder, int width = 1024, int height = 768)
        : Robot(folder, width, height) {
        Json boosters = Json::array();
        for (const char* id : {"1", "2", "3"})
            boosters.push_back({{"booster_id", id}, {"amount", 1}});
        auto& server = *system().getController<ServerConnection>();
        server.gameServerManager().saveOfflineSave(
            {{"profile", {{"level", 20}, {"life", 5}, {"max_life", 5}}}, {"user_boosters", boosters}});
        // The robot is already running when the save is changed, so the same data is also handed
        // to its controllers.
        server.dispatchSections(server.gameServerManager().getOfflineSave());
    }

    GameFieldModel& begin(int level) {
        system().getController<GameController>()->startGame(level);
        // The parameter hides the robot's own level(), hence this->. The number of the board is
        // compared so that a level left earlier isn't taken for the new one, and the level and its
        // board are tested before anything is asked of them.
        until("the level is there", [&] {
            return this->level() && this->level()->board() && board().id() == level && canMove() &&
                   isResting();
        });
        return board();
    }
    GameFieldModel& board() { return level()->board()->model(); }
    bool isLearning() { return lessons().hasAnyTutorial(); }
};

}

TEST(Lessons, OnlyTheMoveThatIsShownCanBeMade) {
    TemporaryFolder folder;
    Pupil pupil(folder.path);
    const GameFieldModel& board = pupil.begin(1);
    const int moves = board.count();
    // Neither of these two swaps is the one the lesson shows, and the back key must not open a
    // dialog either. The move count and the step have to stay as they were.
    pupil.swap({0, 1}, {1, 1});
    pupil.swap({4, 3}, {5, 3});
    pupil.stage->key({.back = true});
    pupil.stage.wait(1);
    EXPECT_TRUE(pupil.isResting() && !pupil.dialogs().currentDialog()) << "a lesson is not left";
    EXPECT_EQ(board.count(), moves);
    EXPECT_EQ(board.currentTutorialStep, 1);

    // The turn rebuilds the view, and the lesson must still be at its first step afterwards.
    pupil.turn(768, 1024);
    pupil.until("the phone is turned", [&] { return pupil.isResting() && pupil.canMove(); });
    EXPECT_EQ(board.currentTutorialStep, 1);
    EXPECT_TRUE(pupil.learn());
    // The shown move costs one like any other. The next step only shows the goals and costs
    // nothing, so after one ordinary move the count is two below the start.
    EXPECT_EQ(board.count(), moves - 1);
    EXPECT_TRUE(pupil.learn()) << "the goals";
    EXPECT_FALSE(pupil.isLearning());
    pupil.play(1);
    EXPECT_EQ(board.count(), moves - 2);
}

TEST(Lessons, ABoosterIsTakenAimedAndUsed) {
    TemporaryFolder folder;
    Pupil pupil(folder.path);
    const GameFieldModel& board = pupil.begin(12);
    const int moves = board.count();
    // The first step takes the booster and the second aims and uses it. Neither counts as a move,
    // yet the goal must have gone up by one.
    EXPECT_TRUE(pupil.learn());
    EXPECT_TRUE(pupil.learn());
    pupil.until("the lesson is over", [&] { return !pupil.isLearning(); });
    EXPECT_EQ(board.count(), moves);
    EXPECT_EQ(board.objectives()[0]->currentCount(), 1) << "the stone that was aimed at";
}

// The level is made up here so that its lesson has exactly four steps: the hero's skill, the
// coins, the purchase and the aim.
TEST(Lessons, ASkillIsChargedWithAPresentAndUsed) {
    TemporaryFolder folder;
    Pupil pupil(folder.path);
    Json level = Json::parse(R"({
        "id": 700, "levelType": 0, "count": 20, "scoreTargets": [1, 2, 3], "entityTypes": [0, 1, 2, 3],
        "chances": [1, 1, 1, 1, 0, 0], "objectives": [{"type": 0, "requirementCount": 99}],
        "tutorial": [{"highlightForClickHeroPanelSkill1": 1, "text": "lesson_charge"},
                     {"highlightCoins": 1, "text": "lesson_coins"},
                     {"highlightBuyButton": 1, "text": "lesson_buy"},
                     {"field": [[], [], [9, 9, 3]], "arrow": [[2, 2]]}]})");
    // Round brackets matter: Json(6, x) is a list of six times x, so this is a board of six by six
    // cells. In curly brackets it would be a list of two things.
    level["cells"] = Json(6, Json(6, Json(1)));
    level["entities"] = Json(6, Json(6, Json::object()));
    pupil.levels().addLevels(Json::array({level}));
    // Noted before the lesson, which leads the player through a purchase. At the end the coins
    // must be the same, so the lesson costs him nothing.
    const int coins = pupil.system().getController<PlayerController>()->mePlayerModel().coins();
    const GameFieldModel& board = pupil.begin(700);
    for (int step = 1; step <= 4; ++step) {
        EXPECT_EQ(board.currentTutorialStep, step);
        pupil.stage.wait(0.5);
        pupil.look("lesson_charge_" + std::to_string(step));
        EXPECT_TRUE(pupil.learn());
        // After the fourth step there is no fifth to wait for, so the end of the lesson counts as
        // well.
        pupil.until("the next step", [&] { return !pupil.isLearning() || board.currentTutorialStep > step; });
    }
    EXPECT_FALSE(pupil.isLearning());
    EXPECT_EQ(board.count(), 20);
    EXPECT_EQ(pupil.system().getController<PlayerController>()->mePlayerModel().coins(), coins);
}

TEST(Lessons, CanAllBeLearned) {
    // Only the presence of the variable is asked for, so even FILMS=0 runs this.
    if (!std::getenv("FILMS"))
        GTEST_SKIP() << "only with FILMS=1";
    for (const Point size : {Point{1024, 768}, Point{768, 1024}}) {
        TemporaryFolder folder;
        Pupil pupil(folder.path, int(size.x), int(size.y));
        for (int level : pupil.levels().ids()) {
            // Levels without a lesson are left out.
            if (!pupil.levels().getLevelById(level)->tutorial)
                continue;
            pupil.begin(level);
            for (int step = 1; pupil.isLearning(); ++step) {
                pupil.stage.wait(1);
                pupil.look("lesson_" + std::to_string(level) + "_" + std::to_string(step) +
                           (size.x > size.y ? "_lying" : "_standing"));
                // When the lesson shows nothing to do, learn() gives false, and an ordinary move
                // brings the game further.
                if (!pupil.learn())
                    pupil.play(1);
                // Waits for a step beyond the one just pictured, or for the end: after the picture
                // of step 1 the lesson has to reach 2. So no step is pictured twice.
                pupil.until("the next step", [&] {
                    return !pupil.isLearning() || pupil.lessons().getCurrentTutorial()->currentStep() > step;
                });
            }
            // The level is left even when it isn't finished, so the next one starts from the
            // lobby.
            pupil.system().getController<GameController>()->exitGame();
            pupil.until("the lobby is there", [&] { return !pupil.level() && pupil.isResting(); });
            pupil.stage.wait(1);
            pupil.dialogs().hideCurrDialogAndRemoveQueue(); // a booster may have won the level
        }
    }
}
