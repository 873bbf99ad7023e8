// Boosters on a board that nobody looks at: how they are aimed, paid for and used.
#include "game/boosters/BoostersController.h"

#include "game/TestPlay.h"
#include "game/boosters/BoosterCommands.h"
#include "game/boosters/BoosterViews.h"
#include "game/boosters/NewBoosters.h"
#include "services/MobileController.h"
#include "shop/ShopController.h"

using namespace BoosterTypes;

namespace {

// The tests go through the controller as the player would, and read the outcome from three places:
// the gems on the board, the stock and coins, and the string told, to which the listeners add.
struct BoostersTest : testing::Test, TestPlay {
    BoostersTest() {
        systemManager.registerController(std::make_shared<MobileController>(systemManager));
        systemManager.registerController(std::make_shared<ShopController>(systemManager));
        systemManager.registerController(std::make_shared<BoostersController>(systemManager, play()));
        addBoosterCommands(play(), [this]() -> PlayStage& { return playStage; });
        // The bow, the mirror and the lamp get the ids 1, 2 and 3, by which the stock and the
        // commands name them too. Their prices explain the coins that the tests expect.
        systemManager.getController<ShopController>()->stuffShopModel().update(Json::parse(R"([
            {"id": 1, "type": "booster", "name": "bow", "price": 29, "visible": 1, "min_level": 2, "count": 1},
            {"id": 2, "type": "booster", "name": "mirror", "price": 59, "visible": 1, "min_level": 3},
            {"id": 3, "type": "booster", "name": "lamp", "price": 49, "visible": 1, "min_level": 4}])"));
        server->authorize("no", "", [](const Json&) {});
        // Unless a test says otherwise, the player is at level 9, above each min_level, and owns
        // 100 coins and one bow, but no mirror or lamp.
        have(9, 100, {{"1", 1}});
        // Each event leaves its own mark in told, so one string shows which events came and in
        // what order: "+" for an aim, "-" for a lost one, then "paid " and "cancelled ".
        listeners.push_back(boosters().on(BoostersController::BOOSTER_TARGET, [this] { told += "+"; }));
        listeners.push_back(
            boosters().on(BoostersController::BOOSTER_TARGET_IS_LOST, [this] { told += "-"; }));
        listeners.push_back(boosters().on(BoostersController::BOOSTER_CONFIRM, [this] { told += "paid "; }));
        listeners.push_back(
            boosters().on(BoostersController::BOOSTER_CANCEL, [this] { told += "cancelled "; }));
    }
    // The session ends here because the body of a destructor runs before the members and the base
    // with the board are destroyed.
    ~BoostersTest() override { play().clearGameSession(); }

    // Replaces the whole state: the save is written to the server and its sections are then
    // dispatched, which is how the controllers hear of it. A booster that is not in the list has a
    // stock of 0 afterwards.
    void have(int level, int coins, const std::vector<std::pair<std::string, int>>& stock) {
        Json records = Json::array();
        for (auto& [id, amount] : stock)
            records.push_back({{"booster_id", id}, {"amount", amount}});
        server->saveOfflineSave(
            {{"profile", {{"level", level}, {"coins", coins}, {"life", 5}, {"max_life", 5}}},
             {"user_boosters", records}});
        connection().dispatchSections(server->getOfflineSave());
    }

    // No three equal gems lie in a line, so nothing matches before a booster is used.
    void start() {
        begin("R G R B\n"
              "B R G G\n"
              "G B R R\n"
              "R G B B");
    }

    // Touches and lets go of the same cell, which aims a booster that is in use.
    void tap(int row, int column) {
        CellModel* cell = board->fieldUtils().getCellAt(row, column);
        play().touch({.phase = TouchPhase::BEGAN}, cell);
        play().touch({.phase = TouchPhase::ENDED}, cell);
    }
    int coins() { return systemManager.getController<PlayerController>()->mePlayerModel().coins(); }
    int stock(const char* id) { return boosters().getBoosterByID(id).amount(); }

    BoostersController& boosters() { return *systemManager.getController<BoostersController>(); }

    std::vector<Listener> listeners;
    std::string told;
};

}

TEST_F(BoostersTest, EachComesWithItsLevel) {
    // A booster comes one level after its min_level: at level 2 the bow with its 2 is not there
    // yet, at 3 it is, and at 5 all three are.
    for (auto [level, available] : {std::pair{2, 0}, {3, 1}, {4, 2}, {5, 3}}) {
        have(level, 0, {});
        EXPECT_EQ(boosters().getAvailableBoosterTypes().size(), available) << "at level " << level;
    }
    // The loop has left the stock empty, so the one bow that is expected below comes from these
    // two lines.
    NewBoosters::updateCountForOpenedBoosters(systemManager, {boosters().itemOf("1")});
    connection().dispatchSections(server->getOfflineSave());
    EXPECT_EQ(stock("1"), 1);
}

TEST_F(BoostersTest, TheStockIsWhatTheLastListSays) {
    const struct {
        const char* section;
        int bows, mirrors;
    } CASES[] = {
        {R"([{"booster_id": 1, "amount": "3"}, {"booster_id": "2", "amount": 1, "name": "mirror"}])", 3, 1},
        {R"({"booster_id": 1})", 3, 1},
        {R"([{"booster_id": 2, "amount": 4}, {"amount": 9}])", 0, 4},
        {R"([{"booster_id": 2}])", 0, 0},
    };
    // The cases run in this order on one stock. The second is an object instead of a list and
    // changes nothing, so 3 and 1 remain from the first. In the third the bow is missing and falls
    // to 0, and in the last the mirror does, as its amount is missing. Numbers may come as text.
    for (const auto& [section, bows, mirrors] : CASES) {
        connection().dispatch(Event<Json>{"user_booster_change"}, Json::parse(section));
        EXPECT_EQ(std::pair(stock("1"), stock("2")), std::pair(bows, mirrors)) << section;
    }
    // The entry that had an amount but no id has not become a third booster.
    EXPECT_EQ(boosters().getBoosters().size(), 2u);
}

TEST_F(BoostersTest, TheLampIsOnlyTakenWhereThreePlainGemsLie) {
    start();
    const auto cells = board->cells();
    // Bombs from index 3 on leave exactly three plain gems, the fewest that are enough. One more
    // bomb below leaves two.
    for (size_t index = 3; index < cells.size(); ++index)
        cells[index]->gem()->setSubType(GemSubType::H_BOMB);
    EXPECT_TRUE(MagicLampBoosterCommand::hasEnoughGems(*board));
    cells[0]->gem()->setSubType(GemSubType::H_BOMB);
    EXPECT_FALSE(MagicLampBoosterCommand::hasEnoughGems(*board));
}

TEST_F(BoostersTest, OnlyABoosterThatIsNotPaidForCanBeEndedFromOutside) {
    start();
    // Nobody has confirmed these commands, so apply() ends them, and the boosters must not stay
    // locked after it.
    for (const char* id : {BOOSTER_MAGIC_BOW, BOOSTER_MAGIC_LAMP}) {
        play().runBoosterOrSkillCommand(id)->apply();
        stage.wait(2);
        EXPECT_FALSE(boosters().isLocked()) << id;
    }
    // The pointer is taken before the shot, because the cell need not hold the same gem
    // afterwards.
    const GemPtr gem = board->fieldUtils().getCellAt(2, 1)->gemPtr();
    const auto bow = std::dynamic_pointer_cast<AbstractBoosterCommand>(play().runBoosterOrSkillCommand("1"));
    tap(2, 1);
    // Once it is confirmed, the bow can no longer be stopped: apply() comes right after, and the
    // gem is destroyed all the same.
    bow->confirmMobileBoosterUse();
    bow->apply();
    stage.wait(2);
    EXPECT_TRUE(gem->isDestroyed());
}

TEST_F(BoostersTest, TheBowTakesOneGemAndNoMove) {
    start();
    const GemPtr gem = board->fieldUtils().getCellAt(2, 1)->gemPtr();
    boosters().startBoosterUse(BOOSTER_MAGIC_BOW);
    // The bow is still in use, so this start is ignored.
    boosters().startBoosterUse(BOOSTER_MAGIC_MIRROR);
    EXPECT_EQ(boosters().currentBooster()->id(), "1") << "one at a time";
    // Without an aim the confirmation does nothing, and the bow stays in stock.
    boosters().confirmUsingBooster();
    EXPECT_EQ(stock("1"), 1) << "nothing is aimed at";
    tap(2, 1);
    boosters().confirmUsingBooster();
    EXPECT_EQ(stock("1"), 0);
    stage.wait(2);
    EXPECT_TRUE(gem->isDestroyed());
    // The board's count is still what it was at the beginning, and the coins are too, since the
    // bow came from the stock.
    EXPECT_EQ(board->count(), 20);
    EXPECT_EQ(coins(), 100);
    EXPECT_FALSE(boosters().isLocked());

    boosters().startBoosterUse(BOOSTER_MAGIC_BOW);
    tap(0, 0);
    boosters().confirmUsingBooster();
    stage.wait(2);
    // The stock is used up, so the second bow is bought for 29, and 100 - 29 leaves 71.
    EXPECT_EQ(coins(), 71) << "the next one costs";
    EXPECT_EQ(told, "+paid +paid ");
}

TEST_F(BoostersTest, TheBowLetsAButterflyGrowAndTakesAGrownOneWithASecondArrow) {
    begin("51 G R B\n"
          "B  R G G\n"
          "G  B R R\n"
          "R  G B B");
    // Waits one second and no longer, so that a test can see the butterfly between two steps. The
    // first shot uses the stock, the second costs coins.
    const auto shoot = [this] {
        boosters().startBoosterUse(BOOSTER_MAGIC_BOW);
        tap(0, 0);
        boosters().confirmUsingBooster();
        stage.wait(1);
    };
    const auto type = [this] { return board->fieldUtils().getCellAt(0, 0)->gem()->type(); };
    shoot();
    EXPECT_EQ(type(), GemTypes::BUTTERFLY_2);
    stage.wait(1);
    shoot();
    EXPECT_EQ(type(), GemTypes::BUTTERFLY_3);
    // The second shot has made the butterfly full-grown. Nobody taps again: the same shot destroys
    // it within the next second, so the gem is held on to here.
    const GemPtr butterfly = board->fieldUtils().getCellAt(0, 0)->gemPtr();
    stage.wait(1);
    EXPECT_TRUE(butterfly->isDestroyed());
}

TEST_F(BoostersTest, TheMirrorDrawsInAColour) {
    start();
    const int color = board->fieldUtils().getCellAt(1, 1)->gem()->type();
    // The cells of the tapped colour are gathered beforehand, since their gems are gone when the
    // mirror is done.
    const auto cells = board->fieldUtils().getCellsByTypeSubtype(color);
    std::vector<GemPtr> gems;
    for (const CellModel* cell : cells)
        gems.push_back(cell->gemPtr());
    boosters().startBoosterUse(BOOSTER_MAGIC_MIRROR);
    tap(1, 1);
    boosters().confirmUsingBooster();
    stage.wait(2);
    for (const GemPtr& gem : gems)
        EXPECT_TRUE(gem->isDestroyed());
    // There was no mirror in stock, so its price of 59 is taken from the 100 coins.
    EXPECT_EQ(coins(), 41);
}

TEST_F(BoostersTest, TheLampMakesThreeBombsWithoutAnAim) {
    start();
    boosters().startBoosterUse(BOOSTER_MAGIC_LAMP);
    // The lamp needs no cell and reports its aim at once, before any tap.
    EXPECT_EQ(told, "+");
    tap(1, 1);
    boosters().confirmUsingBooster();
    stage.wait(3);
    const auto isBomb = [](const CellModel* cell) {
        return cell->gem() && cell->gem()->subType() != GemSubType::SIMPLE;
    };
    // The board began with plain gems alone, so each gem with another subtype was made by the
    // lamp.
    EXPECT_EQ(std::ranges::count_if(board->cells(), isBomb), 3);
    EXPECT_FALSE(boosters().isLocked());
}

TEST_F(BoostersTest, WhatIsPutBackCostsNothing) {
    start();
    const std::string before = toText(*board);
    boosters().startBoosterUse(BOOSTER_MAGIC_BOW);
    tap(0, 0);
    play().touch({.phase = TouchPhase::BEGAN}, board->cells()[0]);
    // The finger leaves the board, and with that the aim is lost. This is the "-" in told, while
    // touching the same cell again adds no second "+".
    play().touch({.phase = TouchPhase::MOVED}, nullptr);
    boosters().cancelUsingBooster();
    stage.wait(1);
    EXPECT_EQ(told, "+-cancelled ");
    EXPECT_EQ(stock("1"), 1);
    EXPECT_EQ(toText(*board), before);

    // The player leaves the level while a purchase waits for coins.
    have(9, 5, {});
    // With 5 coins and no stock the bow for 29 cannot be paid, so the purchase stays open when the
    // session ends. The 500 coins that come later must not bring the booster back.
    boosters().startBoosterUse(BOOSTER_MAGIC_BOW);
    tap(0, 0);
    boosters().confirmUsingBooster();
    play().clearGameSession();
    have(9, 500, {});
    stage.wait(2);
    EXPECT_EQ(boosters().currentBooster(), nullptr);
}
