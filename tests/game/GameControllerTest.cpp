/*
 * Plays levels from start to end through the game controller and checks whom it tells: the server,
 * an event that the player is in, the statistics and the map. The fixture records what each of
 * them hears, and the tests compare it as strings, so the order counts as well. Between two levels
 * a test waits half a second for the screens to change. The last test needs no game and checks
 * plain functions for what follows a victory.
 */
#include "core/LoggedLines.h"
#include "game/AfterVictory.h"
#include "game/GameScreen.h"
#include "game/LevelStatistics.h"
#include "game/TestGame.h"
#include "heroes/ResourcesModel.h"
#include "heroes/SkillsController.h"
#include "player/DialogRequests.h"
#include "services/MobileController.h"
#include "shop/ShopController.h"
#include "statistics/Statistics.h"

namespace {

// Notes what the controller tells an event. The callbacks are left uncalled, so no answer ever
// comes from here.
struct TestEvent : IEventLocationModel {
    bool isInEventLocation() const override { return isInside; }
    void startLevel(int level, ServerConnection::Callback) override {
        told += "start " + std::to_string(level) + " ";
    }
    void endLevel(const LevelEnd& end, ServerConnection::Callback) override {
        told += (end.isComplete ? "win " : "loss ") + std::to_string(end.level) + " ";
    }
    bool isInside = false;
    std::string told;
};

// Keeps the names of all events, but the fields of the last one alone. A test has to look at the
// fields before the next event replaces them.
struct LastStatistics : StatisticsService {
    void track(const std::string& event, const Json& told) override {
        // Cuts off the first six letters, "EVENT_", without looking at them. A name shorter than
        // that would throw.
        events += event.substr(std::string("EVENT_").size()) + " ";
        fields = told;
    }
    std::string events;
    Json fields;
};

struct GameControllerTest : testing::Test, TestGame {
    GameControllerTest() {
        plain = addPack("Plain", R"({"w": 100, "h": 100, "c": []})");
        // The game moves between the level and the lobby, so both requests need a screen, and an
        // empty one is enough.
        screens().bind<EmptyScreen<PlayLevel>>();
        screens().bind<EmptyScreen<Lobby>>();
        systemManager.registerModel<IEventLocationModel>(event);
        readLevels({level(1), level(2)});
        server->authorize("no", "", [](const Json&) {});
        // Whatever the login has sent is thrown away, so that told() begins with the first level.
        server->requests.clear();
    }

    void start(int level) {
        ASSERT_TRUE(game().startGame(level));
        levels().generateGameSessionModel(level); // as the game screen does
        stage.wait(0.5);
    }

    // "start 1 end 1:0" and so on, each request once.
    std::string told() {
        std::string told;
        // The exchange leaves an empty list behind, so the next call tells what came since this
        // one. Six letters of each method's name are cut off, and a request without "complete"
        // gets no colon.
        for (auto& [method, parameters] : std::exchange(server->requests, {}))
            told += method.substr(6) + " " + parameters["id"].dump() +
                    (parameters.contains("complete") ? ":" + parameters["complete"].dump() : "") + " ";
        return told;
    }

    Pack plain;
    std::shared_ptr<TestEvent> event = std::make_shared<TestEvent>();
};

}

TEST_F(GameControllerTest, TellsTheServerEachStartAndEachEndInTheirOrder) {
    EXPECT_TRUE(game().isLastLevelWon());
    // The fixture has read levels 1 and 2, so there is no third to start.
    EXPECT_FALSE(game().startGame(3));
    start(1);
    EXPECT_EQ(told(), "start 1 ");
    // A restart ends the running try as not complete before it starts the next one.
    game().restartGame();
    EXPECT_EQ(told(), "end 1:0 start 1 ");
    game().exitGame();
    EXPECT_EQ(told(), "end 1:0 ");
    // Two tries ended without a win, the restarted one and the one that was left.
    EXPECT_EQ(levels().getLevelReplayAmount(1), 2);
    EXPECT_FALSE(game().isLastLevelWon());
    stage.wait(0.5);
    levels().clearGameSessionModel();
    game().exitGame(); // nothing runs any more
    EXPECT_EQ(told(), "");
}

TEST_F(GameControllerTest, AWinOpensTheNextLevelAndTellsTheMap) {
    Json answer;
    Listener listener = game().on(GameController::UPDATE_MAP, [&](const Json& data) { answer = data; });
    // The first win unlocks level 2. Winning level 1 once more unlocks nothing, and unlockLevel
    // goes back to 0.
    for (int unlocked : {2, 0}) {
        start(1);
        // A win is told when the goals are reached, and again with the points of the bonus round.
        game().keepWin();
        game().gameWin(250, 2);
        EXPECT_EQ(levels().unlockLevel, unlocked);
        stage.wait(0.5);
        // A win leads back to the map by itself, without exitGame().
        EXPECT_TRUE(screens().currentScreen()->request().type() == TypeKey::of<Lobby>());
        EXPECT_EQ(answer["user_level"], Json::parse(R"([{"level": 1, "score": 250, "stars": 2}])"));
    }
    EXPECT_EQ(told(), "start 1 end 1:1 end 1:1 start 1 end 1:1 end 1:1 ");
    EXPECT_EQ(systemManager.getController<PlayerController>()->mePlayerModel().level(), 2);
    // The win has set the count of replays back.
    EXPECT_EQ(levels().getLevelReplayAmount(1), 0);
}

TEST_F(GameControllerTest, TheStatisticsHearHowEachTryEnded) {
    const auto statistics = std::make_shared<LastStatistics>();
    Statistics::addService(statistics);
    LoggedLines log;
    start(1);
    game().restartGame();
    // Nine reds count as no more than the five that were asked for. With none of five oranges that
    // makes 5 of 10, so 50 percent is left.
    const ObjectiveRecord reds{.type = 0, .objectiveCount = 5, .currentCount = 9};
    const ObjectiveRecord oranges{.type = 1, .objectiveCount = 5};
    levels().gameSessionFieldModel()->setObjectives(
        {std::make_shared<LevelObjectiveVO>(reds), std::make_shared<LevelObjectiveVO>(oranges)});
    game().giveUp();
    EXPECT_EQ(statistics->fields["incompleteTasks"], 50) << "reds don't make up for oranges";
    // Giving up was already told as a failure, and leaving afterwards adds no second event.
    // Leaving level 2 below without giving up is told as abandoned.
    game().exitGame(true);
    stage.wait(0.5);
    start(2);
    game().exitGame();
    stage.wait(0.5);
    start(2);
    game().gameWin(250, 2);
    stage.wait(0.5);
    // The restart shows up as a second start with no end before it. The last win brings two
    // events, and the fields are those of LEVEL_UP.
    EXPECT_EQ(statistics->events, "MISSION_STARTED MISSION_STARTED MISSION_FAILED "
                                  "MISSION_STARTED MISSION_ABANDONED "
                                  "MISSION_STARTED MISSION_COMPLETED LEVEL_UP ");
    EXPECT_EQ(statistics->fields["levelUpName"], "LevelUp 3");
    EXPECT_FALSE(log.has(" lacks ") || log.has(" has no "));
}

TEST_F(GameControllerTest, LevelsOfAnEventAreToldToTheEvent) {
    // Inside an event the server hears nothing of starts and ends.
    event->isInside = true;
    start(2);
    game().restartGame();
    EXPECT_EQ(event->told, "start 2 loss 2 start 2 ");
    EXPECT_EQ(told(), "");
    event->isInside = false; // from now on unfinished levels count
    game().restartGame();
    game().exitGame();
    // The restart and the exit outside the event count, the earlier restart inside it does not.
    // Restarting inside the event sets the count back to 0.
    EXPECT_EQ(game().loseCount(), 2);
    event->isInside = true;
    game().restartGame();
    EXPECT_EQ(game().loseCount(), 0);
}

TEST_F(GameControllerTest, TheHeroesChargesGoFromLevelToLevel) {
    systemManager.registerController(std::make_shared<MobileController>(systemManager));
    systemManager.registerController(std::make_shared<ShopController>(systemManager));
    systemManager.registerModel(std::make_shared<ResourcesModel>(systemManager));
    systemManager.registerModel(std::make_shared<HeroesModel>(systemManager));
    const auto heroes = std::make_shared<HeroesController>(systemManager);
    systemManager.registerController(heroes);
    const auto skills = std::make_shared<SkillsController>(systemManager);
    systemManager.registerController(skills);
    // The charges travel under the skill ids 5 and 6, which return in the request at the end of
    // the level.
    const Json active = {{"5", {{"count", 270}}}, {"6", {{"count", 270}}}};
    const Json save = {{"heroes", {{{"id", 3}, {"min_level", 2}, {"skills", {{"active", active}}}}}},
                       {"profile", {{"level", 3}, {"life", 5}, {"max_life", 5}}}};
    server->saveOfflineSave(save);
    connection().dispatchSections(save);

    start(1);
    EXPECT_EQ(heroes->getActivatedHero(), "cat") << "the newest one goes along";
    // This charge has to outlive a restart, an exit and the start of another level.
    skills->setCurrentHeroActiveSkillsCount(HeroTypes::DESTROY_SKILL, 42);
    game().restartGame();

    const auto statistics = std::make_shared<LastStatistics>();
    Statistics::addService(statistics);
    LoggedLines log;
    LevelStatistics::trackHeroSkill(systemManager, {"cat", HeroTypes::USEFUL_SKILL});
    EXPECT_EQ(statistics->fields["featureID"], "SKILL_CAT_2");
    EXPECT_EQ(statistics->fields["missionName"], "Уровень 1");
    EXPECT_EQ(statistics->fields["replay"], 1);
    EXPECT_FALSE(log.has("EVENT_FEATURE_USED")) << "a field lacks or is too many";

    game().exitGame();
    EXPECT_EQ(server->requests.back().second["skill_id"], "5;6");
    // The amounts stand in the order of the ids: 42 for skill 5 and 0 for skill 6, which was never
    // charged.
    EXPECT_EQ(server->requests.back().second["count"], "42;0");
    stage.wait(0.5);
    start(2);
    EXPECT_EQ(skills->currentHeroActiveSkillsCount(HeroTypes::DESTROY_SKILL), 42);
}

TEST(AfterVictory, BossesHaveAchievementsAndFriendsAreBeaten) {
    // Among the small levels each multiple of 15 here has a boss, whose number is the quotient:
    // 210 / 15 = 14. The two large levels are named in another way, and 10004 has no boss.
    for (const auto& [level, key] : std::initializer_list<std::pair<int, std::string>>{
             {15, "BOSS_1_15"}, {14, ""}, {210, "BOSS_14_210"}, {30015, "BOSS_3_5"}, {10004, ""}})
        EXPECT_EQ(AfterVictory::bossAchievement(level), key);

    // My old score is 300 and Ann's is 500, given as text. Reaching 500 is enough to beat her, 499
    // is not. Ann was ahead of me already, so a better score of hers beats nobody new.
    const Json top = Json::parse(R"([{"user_id": "me", "score": 300}, {"user_id": "Ann", "score": "500"}])");
    EXPECT_TRUE(AfterVictory::isFriendBeaten(top, 500, "me"));
    EXPECT_FALSE(AfterVictory::isFriendBeaten(top, 499, "me"));
    EXPECT_FALSE(AfterVictory::isFriendBeaten(top, 900, "Ann")) << "she led before";
    EXPECT_FALSE(AfterVictory::isFriendBeaten(Json::array(), 900, "me"));
}
