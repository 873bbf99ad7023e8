/*
 * Checks how the system manager registers, finds and ends its models, controllers and managers,
 * and how it ticks and pauses. The sample types write into a shared story when they start or end,
 * which makes the order of these steps visible. The manager can be reached through getInstance()
 * only between initialize() and dispose().
 */
#include "core/SystemManager.h"

#include "core/LoggedLines.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

namespace {

// Global because the destructors of the sample types write to it. The fixture empties it before
// each test.
std::vector<std::string> story;

struct ShopModel {
    int coins = 7;
    ~ShopModel() { story.push_back("model ends"); }
};

struct ShopController {
    virtual ~ShopController() {
        // Looks up the model while ending, as real controllers may. It finds 7 coins only if
        // controllers end before models and the instance can still be reached; otherwise it writes
        // 0.
        auto* model = SystemManager::getInstance()->getModel<ShopModel>();
        story.push_back("controller ends with " + std::to_string(model ? model->coins : 0));
    }
};

struct Painted {
    virtual ~Painted() = default;
    int color = 3;
};
// Painted comes first, so the ShopController part lies at another address than the whole object. A
// lookup that skipped the proper cast would return the wrong pointer.
struct CardShopController : Painted, ShopController {};

struct SecondManager;
struct Manager : BaseManager {
    void initialize(SystemManager& systemManager) override {
        BaseManager::initialize(systemManager);
        // Asks for the second manager even from the first, which works only if all are added
        // before any is initialized.
        story.push_back(name() + (systemManager.getManager<SecondManager>() ? " knows all" : " is alone"));
    }
    void dispose() override {
        // Written before the base class disposes, while the manager is still whole.
        story.push_back(name() + " ends");
        BaseManager::dispose();
    }
    virtual std::string name() const { return "first"; }
};
struct SecondManager : Manager {
    std::string name() const override { return "second"; }
};

struct SystemManagerTest : testing::Test {
    SystemManagerTest() { story.clear(); }

    LoggedLines logged;
    // Declared before the system manager, which is built with it and so must end first.
    Clock clock;
    SystemManager systemManager{clock};
};

}

TEST_F(SystemManagerTest, FindsServicesByTypeUntilItEnds) {
    EXPECT_EQ(SystemManager::getInstance(), nullptr);
    systemManager.initialize();
    ASSERT_EQ(SystemManager::getInstance(), &systemManager);

    systemManager.registerModel(std::make_shared<ShopModel>());
    auto shop = std::make_shared<CardShopController>();
    ShopController* asBase = shop.get();
    systemManager.registerController<ShopController>(shop);
    // Registers the same object under its own class too and gives up the test's last pointer. From
    // here on only the system manager keeps it alive, so it ends inside dispose().
    systemManager.registerController(std::exchange(shop, nullptr));
    EXPECT_EQ(systemManager.getController<ShopController>(), asBase)
        << "cast to the class it was asked for by";
    EXPECT_EQ(systemManager.getController<CardShopController>()->color, 3);
    // Models and controllers are kept apart, so a controller's type finds nothing among the
    // models.
    EXPECT_EQ(systemManager.getModel<ShopController>(), nullptr);

    systemManager.dispose();
    EXPECT_EQ(SystemManager::getInstance(), nullptr);
    EXPECT_THAT(story, ElementsAre("controller ends with 7", "model ends"));
}

TEST_F(SystemManagerTest, KeepsTheFirstAndTakesNoneOnceLocked) {
    systemManager.initialize();
    systemManager.registerModel(std::make_shared<ShopModel>());
    ShopModel* first = systemManager.getModel<ShopModel>();
    systemManager.lock();
    systemManager.registerModel(std::make_shared<ShopModel>());
    systemManager.registerController(std::make_shared<Painted>());

    EXPECT_EQ(systemManager.getModel<ShopModel>(), first);
    EXPECT_EQ(systemManager.getController<Painted>(), nullptr);
    // The second model is refused as a duplicate and the controller because of the lock, so each
    // message appears once.
    EXPECT_EQ(logged.count("is already registered!"), 1);
    EXPECT_EQ(logged.count("SystemManager is already locked! You cannot register any global controller. "),
              1);
}

TEST_F(SystemManagerTest, InitialisesItsManagersWhenAllExist) {
    systemManager.addManager(std::make_shared<Manager>());
    systemManager.addManager(std::make_shared<SecondManager>());
    systemManager.initialize();
    systemManager.dispose();
    // Managers end in the order they were added, not in reverse.
    EXPECT_THAT(story, ElementsAre("first knows all", "second knows all", "first ends", "second ends"));
}

TEST_F(SystemManagerTest, TicksEverySecondUnlessPaused) {
    systemManager.initialize();
    int ticks = 0;
    std::vector<bool> pauses;
    auto tick = systemManager.on(SystemManager::TIMER_EVERY_SECOND, [&] { ++ticks; });
    auto pause = systemManager.on(SystemManager::PAUSE, [&](bool paused) { pauses.push_back(paused); });
    clock.advance(2.5);
    systemManager.pause();
    // Pausing twice is reported once.
    systemManager.pause();
    clock.advance(10);
    systemManager.resume();
    // The half second left over from before the pause is dropped. Had it counted, the third tick
    // would have come 0.5 seconds after resuming; it comes after a full second.
    clock.advance(0.9);
    EXPECT_EQ(ticks, 2);
    clock.advance(0.1);
    EXPECT_EQ(ticks, 3);
    EXPECT_THAT(pauses, ElementsAre(true, false));
}
