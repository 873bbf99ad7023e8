// What arrives late, and what goes on while the phone sleeps or its time of day is wrong.
#include "plays/map/Traveller.h"

#include "features/event/EventLocationModel.h"
#include "map/chests/TreasureChestModel.h"
#include "shop/FirstPaidModel.h"

TEST(Sleep, DoesNotStopWhatEndsAtATime) {
    constexpr int DAY = 86400, SLEEP = 4000; // an offer ends with the server's day, and a new one begins
    Traveller robot({.isLoggedIn = true, .level = 12, .programme = backstage::Programme::whole()});
    robot.changeOnServer([](Json& record) { record["chests"]["1"] = backstage::serverTime() + 10'000; });
    robot.server().authorizeAgain({}, nullptr);
    robot.openMap();
    const auto& chests = *robot.system().getModel<TreasureChestModel>();
    const auto& event = *robot.system().getModel<EventLocationModel>();
    const auto& offer = *robot.system().getModel<FirstPaidModel>();
    robot.until("the chest is known", [&] { return chests.getOpenData(1) != nullptr; });
    const int chestLeft = chests.getOpenData(1)->timeout(),
              offerLeft = (offer.firstPaidTime() - SLEEP + DAY) % DAY;
    const int left = event.expires();
    ASSERT_GT(left, SLEEP);

    robot.stage->dispatch(Stage::DEACTIVATED);
    robot.skipTime(SLEEP);
    robot.stage->dispatch(Stage::ACTIVATED);
    robot.stage.wait(2);
    const auto expectAllAsBefore = [&] {
        EXPECT_NEAR(chests.getOpenData(1)->timeout(), chestLeft - SLEEP, 20);
        EXPECT_NEAR(offer.firstPaidTime(), offerLeft, 20);
        EXPECT_NEAR(event.expires(), left - SLEEP, 20);
    };
    expectAllAsBefore();

    for (const int days : {30, -30, 0}) {
        robot.setClockAhead(days * 86400);
        robot.stage.wait(2);
        expectAllAsBefore();
    }
}

TEST(Invitation, FromAVictoryComesBackToItBeforeAnythingElseFollows) {
    Traveller robot({.isLoggedIn = true, .level = 12});
    robot.openMap();
    robot.dialogs().show(Victory{11, 5000, 2});
    robot.dialogs().show(FinishLocation{1});
    robot.await<Victory>("the victory is told");
    robot.stage.wait(1);
    robot.press("BtAdd");
    robot.await<InviteFriends>("friends can be invited");
    robot.press("BtnClose");
    robot.await<Victory>("the victory comes back");
    robot.press("BtnClose");
    robot.await<FinishLocation>("the land is finished");
}
