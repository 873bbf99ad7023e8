/*
 * Ties the date to the stage clock, starts an event with a short expiry and checks its button at
 * two moments: a tap during the event shows the event's location, and after the expiry the
 * button's picture is invisible. Waiting on the stage is therefore enough to let the event run
 * out.
 */
#include "attic/map/EventLocationButton.h"
#include "core/utils/DateUtil.h"
#include "features/event/EventLocationController.h"
#include "game/TestGame.h"
#include "map/MapBranchesModel.h"
#include "platform/display/Image.h"
#include "player/DialogRequests.h"

struct EventButton : testing::Test, TestGame {
    EventButton() {
        // Milliseconds from a fixed starting point: one second of stage time adds 1000.
        DateUtil::now = [this] { return static_cast<int64_t>(1.7e12 + 1000 * stage->clock().now()); };
    }
    // The lambda holds this fixture, so the shared clock function has to be put back before the
    // fixture dies.
    ~EventButton() override { DateUtil::now = realTime; }

    // Initialised before the constructor's body runs, so it keeps the former clock and not the
    // lambda.
    std::function<int64_t()> realTime = DateUtil::now;
};

TEST_F(EventButton, IsThereForAsLongAsTheEventGoesOn) {
    systemManager.registerModel(std::make_shared<MapBranchesModel>(systemManager));
    systemManager.registerModel(std::make_shared<EventLocationModel>(connection()));
    systemManager.registerController(std::make_shared<EventLocationController>(systemManager));
    const Pack plain = addPack("Plain", R"({"w": 100, "h": 100, "c": []})");
    screens().bind<EmptyScreen<EventLocation>>();
    connection().dispatchSections({{"event_status", {{"event_id", 3}, {"expires", 3}}}});
    auto view = std::make_shared<Container>();
    view->add(std::make_shared<Quad>(100, 100, 0xff0000));
    stage->add(view);
    EventLocationButton button;
    button.setViewObject(view);
    stage.tap(*view);
    stage.wait(1);
    EXPECT_TRUE(screens().shows<EventLocation>());
    // With the second waited above, four have passed, which is more than the 3 given as the
    // expiry.
    stage.wait(3);
    EXPECT_FALSE(view->visible());
    button.dispose();
}
