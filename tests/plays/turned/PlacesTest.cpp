// Every screen and dialog is turned, resized and put to sleep, and must then look as if it were opened anew:
// whatever belongs somewhere stands there again.
#include "features/home/NotEnoughResourcesDialog.h"
#include "features/presents/ViralQuest.h"
#include "hud/dialogs/SystemDialogs.h"
#include "platform/motion/Skeleton.h"
#include "plays/shop/Customer.h"

namespace {

// Two points of everything that can be seen: where it stands, and how large it is drawn.
struct Place {
    Point origin, further;

    bool isAt(const Place& other) const {
        constexpr float PIXELS = 1.5f;
        return (origin - other.origin).length() < PIXELS && (further - other.further).length() < PIXELS;
    }
    std::string toString() const {
        std::ostringstream text;
        text << origin.x << ", " << origin.y << " size " << (further - origin).x << " x "
             << (further - origin).y;
        return text.str();
    }
};
using Places = std::map<std::string, Place>;

// The puppets move on their own, and each board has other gems.
void findPlaces(const DisplayObject& object, const std::string& path, Places& places) {
    if (!object.visible() || object.name().starts_with("Anim") || object.name() == "_entitysLayer")
        return;
    places[path] = {object.toGlobal({}), object.toGlobal({100, 100})};
    const auto* view = dynamic_cast<const GUIView*>(&object);
    const auto* container = dynamic_cast<const Container*>(&object);
    std::map<std::string, int> count;
    for (int index = 0; container && index < container->count(); ++index) {
        const auto& child = container->at(index);
        if (view && view->armature() && view->armature()->display() == child)
            continue;
        const int number = count[child->name()]++;
        findPlaces(*child, path + "." + child->name() + (number > 0 ? "#" + std::to_string(number) : ""),
                   places);
    }
}

// Without what only follows from the place of the part around it.
std::string differences(const Places& turned, const Places& opened) {
    std::string found, last = "-";
    for (const auto& [path, place] : opened) {
        const auto other = turned.find(path);
        if (path.starts_with(last) || (other != turned.end() && other->second.isAt(place)))
            continue;
        last = path;
        found += "  " + path + (other == turned.end() ? " is missing" : " at " + other->second.toString()) +
                 ", opened anew at " + place.toString() + "\n";
    }
    last = "-";
    for (const auto& [path, place] : turned)
        if (!path.starts_with(last) && !opened.contains(path))
            found += "  " + (last = path) + " is too much\n";
    return found;
}

struct Turned : testing::TestWithParam<bool> {
    TemporaryFolder folder;
    std::unique_ptr<Robot> robot;

    void SetUp() override {
        if (GetParam()) {
            const auto install = std::filesystem::absolute("build/content-sd/install");
            if (!std::filesystem::exists(install))
                GTEST_SKIP() << "only with the art for small phones";
            std::filesystem::create_directory_symlink(install, folder.path / "install");
        }
        // Nobody serves the small art, so that phone plays alone.
        robot = std::make_unique<Robot>(folder.path, RobotSetup{.hasBackstage = !GetParam(),
                                                                .isLoggedIn = !GetParam(),
                                                                .level = 12,
                                                                .coins = 500,
                                                                .programme = backstage::Programme::whole(),
                                                                .isSmallPhone = GetParam()});
    }

    void rest() {
        robot->until("everything rests", [&] { return robot->isResting(); });
        for (int frame = 0; frame < 120; ++frame) // with the files that are asked for meanwhile
            robot->step(1.0 / 60);
    }

    void disturb(Point window) {
        robot->turn(600, 900);
        rest();
        robot->turn(1200, 640);
        robot->stage->dispatch(Stage::DEACTIVATED);
        robot->stage->dispatch(Stage::ACTIVATED);
        rest();
        robot->turn(int(window.x), int(window.y));
        rest();
    }

    static constexpr Point WINDOWS[] = {{1024, 768}, {720, 1280}};

    void check(std::initializer_list<ShowRequest> requests) {
        for (const ShowRequest& request : requests)
            for (const Point window : WINDOWS) {
                const std::string name =
                    std::string(request.type().name()) + " " + std::to_string(int(window.x));
                const auto open = [&] {
                    robot->dialogs().show(request);
                    robot->until(name.c_str(), [&] {
                        const Dialog* dialog = robot->dialogs().currentDialog();
                        return dialog && dialog->request().type() == request.type() && robot->isResting();
                    });
                    rest();
                };
                const auto places = [&] {
                    Places found;
                    // With what stands beside it.
                    findPlaces(*robot->dialogs().currentDialog()->viewObject()->parent(), "", found);
                    return found;
                };
                open();
                disturb(window);
                const Places turned = places();
                robot->look("turned_" + name);
                robot->dialogs().hide(request.type(), true);
                robot->closeDialogs();
                open();
                if (const std::string wrong = differences(turned, places()); !wrong.empty())
                    ADD_FAILURE() << name << "\n" << wrong;
                robot->look("turned_" + name + "_anew");
                robot->dialogs().hide(request.type(), true);
                robot->closeDialogs();
            }
    }

    void checkWithFriendsAndOffers();

    template <class Shown> void checkScreen(const Shown& shown, const ShowRequest& other) {
        for (const Point window : WINDOWS) {
            const std::string name =
                std::string(TypeKey::of<Shown>().name()) + " " + std::to_string(int(window.x));
            const auto open = [&](const ShowRequest& request) {
                robot->screens().show(request);
                robot->until(name.c_str(), [&] {
                    const Dialog* screen = robot->screens().currentScreen();
                    return screen && screen->request().type() == request.type() && robot->isResting();
                });
                robot->closeDialogs();
                rest();
            };
            const auto places = [&] {
                Places found;
                findPlaces(*robot->screens().currentScreen()->viewObject(), "", found);
                return found;
            };
            open(shown);
            disturb(window);
            robot->closeDialogs();
            const Places turned = places();
            robot->look("turned_" + name);
            open(other);
            open(shown);
            if (const std::string wrong = differences(turned, places()); !wrong.empty())
                ADD_FAILURE() << name << "\n" << wrong;
            robot->look("turned_" + name + "_anew");
            open(other);
        }
    }
};

void Turned::checkWithFriendsAndOffers() {
    const StuffItem mirror =
        robot->system().getController<ShopController>()->stuffShopModel().getBoosterStuffItemVOByID(2);
    check({CashShop{}, InviteFriends{}, WheelOfFortune{}, AskLives{}, AskResources{}, EventMail{},
           BuyGoods{mirror}});
    check({FirstPurchase{}, StarterPack{}, SeasonalSale{}, PagedCashShop{}, PromotionPack{}, LikeUs{}});
    check({News{}, ReferrerReward{}, BannerPromo{}, OffersPromo{}, LocationPromo{}, ViralQuest{}});
    check({EventInvitation{}, EventInformation{}, BoosterDiscovered{mirror}, OvertakeFriend{"gretel", 11}});
    const auto scores = std::make_shared<const Json>(
        Json{{{"user_id", backstage::PLAYER}, {"score", 9000}}, {{"user_id", "gretel"}, {"score", 7000}}});
    check({BeatFriendRecord{11, scores}});
}

TEST_P(Turned, EveryScreenStandsAsIfItWereOpenedAnew) {
    checkScreen(Start{}, Lobby{});
    checkScreen(Lobby{}, Home{});
    checkScreen(Home{}, Lobby{});
    if (robot->hasBackstage())
        checkScreen(EventLocation{}, Lobby{});
    checkScreen(PlayLevel{12}, Lobby{});
}

TEST_P(Turned, EveryDialogStandsAsIfItWereOpenedAnew) {
    check({ExitGame{}, ConnectionError{}, AskPermission{}, DuplicateGameStarted{}});
    MobileBackloadAssetsUpdater::setIsBaseContentUsed(true);
    check({LoadOriginContent{}});
    MobileBackloadAssetsUpdater::setIsBaseContentUsed(false);
    robot->openMap();
    check({Mail{}, BuyLife{}, BuyVip{}, RateGame{}, FinishLocation{1}, EnterLevel{11}});
    check({EnterBossLevel{15}, Victory{11, 5000, 2}, Defeat{12}, FbConnect{}});
    if (robot->hasBackstage())
        checkWithFriendsAndOffers();

    robot->screens().show(Home{});
    robot->until("home", [&] { return robot->screens().shows<Home>() && robot->isResting(); });
    robot->closeDialogs();
    check({HeroSkills{}, HeroLevelUp{.heroID = 1, .heroLevel = 2}, NotEnoughResources{1}});

    robot->screens().show(PlayLevel{12});
    robot->until("a level", [&] { return robot->screens().shows<PlayLevel>() && robot->isResting(); });
    robot->closeDialogs();
    check({BuyBooster{}, ChargeHeroSkill{}, LeaveLevel{}, OverCombinations{}});
}

INSTANTIATE_TEST_SUITE_P(Art, Turned, testing::Bool(),
                         [](const auto& info) { return info.param ? "small" : "large"; });

}
