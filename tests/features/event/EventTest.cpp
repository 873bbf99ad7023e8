/*
 * Runs the event model and its controller in a simulated game: the server's word arrives as an
 * event_status section, level files come from a local web server, and the date moves only with the
 * stage. A test announces an event, gives its levels time to load, and then reads phases, rewards,
 * time left or the requests sent. Phases need the levels first. The last two tests check the bar
 * that shows rewards.
 */
#include "core/utils/DateUtil.h"
#include "features/event/EventLocationController.h"
#include "features/event/EventRewardsBar.h"
#include "game/TestGame.h"
#include "map/MapBranchesModel.h"
#include "platform/text/Text.h"
#include "player/DialogRequests.h"
#include "tools/TestServer.h"

namespace {

// Level number n has the id FIRST - 1 + n, so level 5 is FIRST + 4, or 1000030005.
constexpr int FIRST = 1000030001; // of event 3

struct EventTest : testing::Test, TestGame {
    EventTest() {
        // Milliseconds on top of a fixed date: a second on the stage's clock adds 1000, so a
        // countdown runs exactly as far as stage.wait lets it.
        DateUtil::now = [this] { return static_cast<int64_t>(1.7e12 + 1000 * stage->clock().now()); };
        AppConfig::initialize({{"lang_list", "en"}}, Json::object());
        texts = addPack("Translate", "{}");
        texts->addObject(
            "en",
            {{"days_text_1", "d"}, {"hours_text_1", "h"}, {"minutes_text_1", "m"}, {"seconds_text_1", "s"}});
        systemManager.languageManager()->loadLanguages(texts.get(), [] {});
        systemManager.registerModel(std::make_shared<MapBranchesModel>(systemManager));
        systemManager.registerModel(std::make_shared<EventLocationModel>(connection()));
        systemManager.registerController(std::make_shared<EventLocationController>(systemManager));
        readLevels(Json::array({level(1)}));
        connection().gameServerManager().authorize("no", "", [](const Json&) {});
    }

    // The clock set in the constructor reads this fixture's stage and must not outlive it.
    // realTime was filled before the constructor's body ran, so it still holds the earlier one.
    ~EventTest() override { DateUtil::now = realTime; }

    EventLocationModel& model() { return *systemManager.getModel<EventLocationModel>(); }
    EventLocationController& event() { return *systemManager.getController<EventLocationController>(); }

    // emplace keeps an event_id that is already there, so 3 is only the default and a status with
    // event_id 4 stays with 4.
    void announce(Json status) {
        status.emplace("event_id", 3);
        connection().dispatchSections({{"event_status", std::move(status)}});
    }
    // Serves count levels, announces them and gives the download a second. Rewards in status are
    // kept, but levels_url and expires are overwritten.
    void announceLevels(int count, Json status = Json::object()) {
        Json file = {{"levels", Json::array()}};
        for (int number = 0; number < count; ++number)
            file["levels"].push_back(level(7)); // whatever they are called there
        web.answer("/levels", {.body = file.dump()});
        status["levels_url"] = web.address("/levels");
        status["expires"] = 100'000;
        announce(status);
        second();
    }
    // Counts levels from 1, so win(3) passes 1000030003. Earlier wins stay.
    void win(int number) { levels().setPassedLevelVOVec({{{"level", FIRST - 1 + number}, {"score", 100}}}); }
    void second() {
        stage.wait(1);
        settle();
    }

    std::function<int64_t()> realTime = DateUtil::now;
    Pack texts;
    TestServer web;
};

}

// Every fifth level ends a phase, so the rewards of level 5 belong to phase 1 and those of level
// 10 to phase 2. In rewards_status a 1 means taken, a list means still waiting and a 0 means
// neither.
TEST_F(EventTest, KnowsWhatItsLevelsBring) {
    const Json gift = {{{"type", "booster"}, {"id", 2}, {"count", 3}}};
    announce({{"expires", 60},
              {"rewards", {{"1000030005", gift}, {"1000030010", gift}}},
              {"rewards_status", {{"1000030005", 1}, {"1000030010", gift}, {"1000030015", 0}}}});
    EXPECT_TRUE(model().isAvailable());
    EXPECT_EQ(model().getEventLevelId(5), 1000030005);
    EXPECT_EQ(model().getNormalLevelId(1000030005), 5);
    ASSERT_TRUE(model().getRewardsForPhase(2));
    EXPECT_EQ(model().getRewardsForPhase(2)->front().id, "2");
    EXPECT_FALSE(model().getRewardsForPhase(3));
    EXPECT_TRUE(model().isAlreadyGotRewards(1000030005) && !model().isRewardsAwaiting(1000030005));
    EXPECT_TRUE(!model().isAlreadyGotRewards(1000030010) && model().isRewardsAwaiting(1000030010));
    EXPECT_FALSE(model().isAlreadyGotRewards(1000030015) || model().isRewardsAwaiting(1000030015));

    // What can't be true changes nothing. No rewards may come as an empty list.
    announce({{"event_id", 999'999'999}, {"expires", 5}});
    // Level ids built like FIRST for that event would be far too large for an int. Its expires of
    // 5 isn't taken over either.
    EXPECT_EQ(model().expires(), 60);
    announce({{"expires", "5"}, {"rewards", Json::array()}, {"rewards_status", false}});
    EXPECT_EQ(model().expires(), 5);
    EXPECT_FALSE(model().getRewardsForPhase(2));

    // Fractions are cut, and a list may come as an object.
    const Json table = {{"0", {{"type", "coins"}, {"count", 2.7}}}};
    announce({{"expires", 9.9},
              {"rewards", {{"1000030005", table}}},
              {"rewards_status", {{"1000030005", table}}}});
    // 9.9 becomes 9 and 2.7 becomes 2; rounding would give 10 and 3.
    EXPECT_EQ(model().expires(), 9);
    EXPECT_EQ(model().getRewardsForPhase(1)->front().count, 2);
    EXPECT_TRUE(model().isRewardsAwaiting(1000030005));
    EXPECT_EQ(EventLocationModel::getEventIdByLevel(1000030005), 3);
}

// With a day or more left the seconds are dropped: 93784 is 86400 + 2 * 3600 + 3 * 60 + 4 and
// loses its 4, while 86399 still shows its 59.
TEST_F(EventTest, CountsItsTimeDown) {
    const std::pair<int, const char*> texts[] = {{93'784, "1d 02h 03m"},
                                                 {86'400, "1d 00h 00m"},
                                                 {86'399, "23h 59m 59s"},
                                                 {3725, "1h 02m 05s"},
                                                 {0, "0h 00m 00s"}};
    for (const auto& [seconds, text] : texts) {
        announce({{"expires", seconds}});
        EXPECT_EQ(event().getTimeLeft(), std::string(text) + " ");
    }
    std::string told;
    const Listener over =
        event().on(EventLocationController::AVAILABLE_STATUS_CHANGE, [&] { told += "over "; });
    const Listener time = event().on(EventLocationController::TIME_CHANGE,
                                     [&] { told += std::to_string(model().expires()) + " "; });
    // The announcement itself reports nothing. The first second leaves 1, the next one ends the
    // event, and the change of status is told before the time of 0. The remaining 2.5 seconds add
    // nothing, as the countdown has stopped.
    announce({{"expires", 2}});
    stage.wait(4.5);
    EXPECT_EQ(told, "1 over 0 ");
}

// Only the network differs from round to round, so an event kept by the id alone would still be
// there for the next player.
TEST_F(EventTest, BelongsToAPlayerAndNotToAnybodyOfTheSameId) {
    for (const char* network : {"fb", "vk", "no"}) {
        connection().gameServerManager().authorize(network, "7", [](const Json&) {});
        systemManager.getController<PlayerController>()->changePlayer({{"id", "7"}}, {});
        EXPECT_FALSE(model().isAvailable()) << network;
        announce({{"expires", 60}});
        EXPECT_TRUE(model().isAvailable());
    }
}

TEST_F(EventTest, InvitesOnlyOnceItsLevelsAreThereAndAsksForThemAgain) {
    // Nothing is served at this address yet. The event is announced just once, so the levels found
    // later must come from another try that the game makes by itself within the 30 seconds.
    announce({{"levels_url", web.address("/levels")}, {"expires", 100'000}});
    second();
    EXPECT_FALSE(event().canShowEventDialog());
    web.answer("/levels", {.body = Json{{"levels", Json::array({level(7)})}}.dump()});
    stage.wait(30);
    second();
    EXPECT_TRUE(event().canShowEventDialog());
}

TEST_F(EventTest, LeadsFromPhaseToPhase) {
    const Json gift = {{{"type", "coins"}, {"count", 100}}};
    announceLevels(12, {{"rewards", {{"1000030005", gift}}}});
    EXPECT_EQ(levels().getLevelTypeById(FIRST + 11), 0);
    EXPECT_EQ(levels().getLevelTypeById(FIRST + 12), -1);
    EXPECT_TRUE(event().canShowEventDialog());

    const MapBranchesModel& branches = *systemManager.getModel<MapBranchesModel>();
    std::string phases = std::to_string(event().getCurrentPhase());
    for (int number = 1; number <= 12; ++number) {
        EXPECT_TRUE(branches.isLevelOpen(FIRST - 1 + number));
        EXPECT_FALSE(branches.isLevelOpen(FIRST + number)) << "level " << number << " is not won yet";
        win(number);
        phases += std::to_string(event().getCurrentPhase());
    }
    // The first digit is from before any win. Winning level 5 keeps phase 1 because its reward
    // waits, and winning level 6 moves on to 2 all the same. The win of level 10 leads to 3 at
    // once.
    EXPECT_EQ(phases, "1111112222333") << "the reward of level 5 was not taken yet, and level 10 has none";
}

TEST_F(EventTest, StaysInAPhaseUntilItsRewardIsTaken) {
    const Json gift = {{{"type", "coins"}, {"count", 100}}};
    announceLevels(10, {{"rewards", {{"1000030005", gift}}}});
    for (int number : {1, 2, 3, 4, 5})
        win(number);
    // The key joins the event's id and the phase, which moves on to 2 once rewards_status holds a
    // 1 for level 5.
    EXPECT_EQ(event().getLocationUniqueKeyId(), "3_1");
    EXPECT_TRUE(event().isNextPhaseAvailable(FIRST + 4));
    announce({{"expires", 60}, {"rewards", {{"1000030005", gift}}}, {"rewards_status", {{"1000030005", 1}}}});
    EXPECT_EQ(event().getLocationUniqueKeyId(), "3_2");
    EXPECT_FALSE(event().isNextPhaseAvailable(FIRST + 9));
    win(7);
    EXPECT_EQ(event().getEventLastCompletedLevel(), FIRST + 4) << "level 6 is missing";
    // Without rewards_status the earlier 1 is gone, so the reward of level 5 counts as waiting
    // again.
    announce({{"expires", 0}, {"rewards", {{"1000030005", gift}}}});
    EXPECT_FALSE(event().isNextPhaseAvailable(FIRST + 4)) << "the event is over";
    EXPECT_EQ(event().levelWithReward(), FIRST + 4) << "but the reward still waits";
}

TEST_F(EventTest, TriesAgainForLevelsThatDidNotCome) {
    announce({{"expires", 60}, {"levels_url", TestServer::closedAddress()}});
    second();
    EXPECT_EQ(event().finalLevel(), 0);
    announceLevels(6);
    EXPECT_EQ(event().finalLevel(), FIRST + 5);
    announceLevels(6);
    EXPECT_EQ(web.requests().size(), 1u) << "once is enough";

    const Json other = {{"event_id", 4}, {"expires", 60}, {"levels_url", web.address("/missing")}};
    // No wait follows, so an answer for event 4 may still be on its way when event 3 returns, and
    // it must not replace those levels.
    announce(other);
    announceLevels(6);
    EXPECT_EQ(event().finalLevel(), FIRST + 5) << "another event was announced meanwhile";
    const size_t before = web.requests().size();
    for (int answer = 0; answer < 20; ++answer) {
        announce(other);
        second();
    }
    // One more request is allowed, as the missing address may not have been asked before. Twenty
    // announcements in twenty seconds must not add others.
    EXPECT_LE(web.requests().size(), before + 1) << "an answer is no reason to try again";
}

TEST_F(EventTest, TellsTheServerOfItsLevels) {
    announce({{"expires", 60}});
    server->requests.clear();
    model().startLevel(FIRST + 4, nullptr);
    // Event 4 takes over while a level of event 3 is being played. Its end is still reported as
    // 3:5, because event and number come from the level's id.
    announce({{"event_id", 4}, {"expires", 60}});
    model().endLevel({.level = FIRST + 4, .score = 900, .stars = 2, .isComplete = true, .skillIDs = "1;2"},
                     nullptr);
    std::string told;
    for (const auto& [method, values] : server->requests)
        told += method + " " + values["action_id"].dump() + ":" + values["level_id"].dump() + " " +
                values.value("complete", Json()).dump() + " ";
    EXPECT_EQ(told, "event/startlevel 3:5 null event/endlevel 3:5 1 ");

    // A guest's game has no events, so the reward isn't taken either.
    model().acceptReward(FIRST + 4, [](const ServerAnswer& answer) { EXPECT_FALSE(answer.ok()); });
    EXPECT_FALSE(model().isAlreadyGotRewards(FIRST + 4));
}

TEST_F(EventTest, FillsTheItemsOfADialogThatNamesThemOtherwise) {
    const Json gifts = Json::parse(
        R"([{"type": "booster", "id": 4, "count": 3}, {"type": "service", "id": 6, "count": 1}])");
    announceLevels(10, {{"rewards", {{"1000030005", gifts}}}});
    const auto dialog = std::make_shared<Container>();
    std::vector<std::shared_ptr<Text>> words;
    for (const char* name : {"Gift1", "Gift2", "Gift3", "Gift4"}) {
        const auto item = std::make_shared<Container>();
        item->setName(name);
        item->add(words.emplace_back(std::make_shared<Text>(100, 40, "", TextStyle{})));
        words.back()->setName("words");
        dialog->add(item);
    }
    // The layout covers three items whose names start with Gift. Two gifts fill the first two,
    // Gift3 is left over and hidden, and Gift4 lies beyond the count and stays as it was.
    const auto bar = makeComponent<EventRewardsBar>(
        dialog, texts, EventRewardsLayout{3, "hours_text_1", "Gift", "words", "Box"});
    EXPECT_EQ(words[0]->text(), "x3");
    EXPECT_EQ(words[1]->text(), "h");
    EXPECT_FALSE(dialog->find("Gift3")->visible());
    EXPECT_TRUE(dialog->find("Gift4")->visible()) << "it is none of the bar's";
}

// The three services become one item of 2.5 hours, put last although the first of them came
// second. The other four keep their order, and booster 4 is listed even without a picture name.
TEST(EventRewardsBar, AddsUpHoursOfEndlessLives) {
    std::string shown;
    for (const auto& [picture, isHours, count] : EventRewardsBar::itemsOf({{"booster", "1", 2},
                                                                           {"service", "13", 1},
                                                                           {"service", "6", 1},
                                                                           {"coins", "", 100},
                                                                           {"resource", "3", 30},
                                                                           {"booster", "4", 1},
                                                                           {"service", "8", 1}}))
        shown += picture + ":" + count + (isHours ? "h " : " ");
    EXPECT_EQ(shown,
              "ImagesBooster_1:x2 ImageResourceChest:x100 ImageResource_2:x30 :x1 ImageResourceHeart:x2.5h ");
}
