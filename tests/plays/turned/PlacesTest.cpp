// Every screen and dialog is turned, resized and put to sleep, and must then look as if it were opened anew:
// whatever belongs somewhere stands there again.
#include "attic/Dialogs.h"
#include "features/home/NotEnoughResourcesDialog.h"
#include "features/presents/ViralQuest.h"
#include "hud/dialogs/SystemDialogs.h"
#include "platform/motion/Skeleton.h"
#include "platform/text/Text.h"
#include "plays/shop/Customer.h"
#include "services/MobileController.h"

namespace {

// Two points of everything that can be seen: where it stands, and how large it is drawn. With them,
// whether it shows, can be touched and says something.
struct Place {
    // The points 0, 0 and 100, 100 of the part itself, as they lie on the stage. They tell of its
    // place and scale, not of its width: drawn at half size, the second lies 50 further right and
    // 50 further down.
    Point origin, further;
    float alpha = 1;
    bool isTouchable = true;
    bool hasWords = false;

    // Lets small differences of rounding and fading pass. Of words it asks only whether there are
    // any, so another number or name in a text is no difference, but a label that has become empty
    // is one.
    bool isAt(const Place& other) const {
        constexpr float PIXELS = 1.5f;
        return (origin - other.origin).length() < PIXELS && (further - other.further).length() < PIXELS &&
               std::abs(alpha - other.alpha) < 0.1f && isTouchable == other.isTouchable &&
               hasWords == other.hasWords;
    }
    std::string toString() const {
        std::ostringstream text;
        // The size is that of a square of 100, so "200 x 200" means drawn twice as large.
        text << origin.x << ", " << origin.y << " size " << (further - origin).x << " x "
             << (further - origin).y << ", alpha " << alpha << (isTouchable ? "" : ", untouchable")
             << (hasWords ? ", with words" : "");
        return text.str();
    }
};
using Places = std::map<std::string, Place>;

// The puppets move on their own, each board has other gems, and friends take turns in some lists.
void findPlaces(const DisplayObject& object, const std::string& path, Places& places) {
    const std::string& name = object.name();
    // A hidden part is not recorded at all, so one that shows in only one of the two walks is
    // reported as missing or too much. One with an alpha of 0 is still recorded.
    if (!object.visible() || name.starts_with("Anim") || name == "_entitysLayer" || name == "VipAvatar")
        return;
    const auto* text = dynamic_cast<const Text*>(&object);
    places[path] = {object.toGlobal({}), object.toGlobal({100, 100}), object.alpha(), object.touchable(),
                    text && !text->text().empty()};
    const auto* view = dynamic_cast<const GUIView*>(&object);
    const auto* container = dynamic_cast<const Container*>(&object);
    std::map<std::string, int> count;
    // Anything that is no container has no children to visit, and the loop ends before it begins.
    for (int index = 0; container && index < container->count(); ++index) {
        const auto& child = container->at(index);
        // The skeleton of a view moves as well, but may not have a name that tells so. It is known
        // by being the display of the view's armature.
        if (view && view->armature() && view->armature()->display() == child)
            continue;
        // The first of a name stands without a number: .Button, then .Button#1. Hidden children
        // are counted too, so the others keep their paths whether those show or not.
        const int number = count[child->name()]++;
        findPlaces(*child, path + "." + child->name() + (number > 0 ? "#" + std::to_string(number) : ""),
                   places);
    }
}

// Without what only follows from the place of the part around it.
std::string differences(const Places& turned, const Places& opened) {
    // The outermost part has an empty path. If that one is wrong, every other path starts with it,
    // and this first pass reports a single line.
    std::string found, last = "-";
    for (const auto& [path, place] : opened) {
        const auto other = turned.find(path);
        // Sorted paths put whatever is inside a part right behind it, so remembering the last one
        // reported is enough to pass over its contents.
        if (path.starts_with(last) || (other != turned.end() && other->second.isAt(place)))
            continue;
        last = path;
        found += "  " + path + (other == turned.end() ? " is missing" : " at " + other->second.toString()) +
                 ", opened anew at " + place.toString() + "\n";
    }
    // The second pass looks for what only the turned one has. It starts afresh, or the last path
    // of the first pass could hide something here.
    last = "-";
    for (const auto& [path, place] : turned)
        if (!path.starts_with(last) && !opened.contains(path))
            found += "  " + (last = path) + " is too much\n";
    return found;
}

// Runs each test twice: with large art, a backstage and a player who is logged in, and with small
// art and neither of those.
struct Turned : testing::TestWithParam<bool> {
    // Stands before the robot, and is therefore removed only after the robot is gone.
    TemporaryFolder folder;
    std::unique_ptr<Robot> robot;
    // What happens to a dialog or screen between its opening and the first look at it. A test may
    // put something else here.
    std::function<void(Point window)> disturb = [this](Point window) { turnAndSleep(window); };

    void SetUp() override {
        robot = std::make_unique<Robot>(folder.path, RobotSetup{.hasBackstage = !GetParam(),
                                                                .isLoggedIn = !GetParam(),
                                                                .level = 15,
                                                                .coins = 500,
                                                                .programme = backstage::Programme::whole(),
                                                                .isSmallPhone = GetParam()});
        bindSleepingDialogs(robot->dialogs());
    }

    // The steps after the rest are 60 to a second, so rest(3) makes about 180 and rest() none.
    void rest(double seconds = 0) {
        robot->until("everything rests", [&] { return robot->isResting(); });
        for (; seconds > 0; seconds -= 1.0 / 60) // with the files that are asked for meanwhile
            robot->step(1.0 / 60);
    }

    void turnAndSleep(Point window) {
        robot->turn(480, 720);
        rest();
        robot->turn(800, 427);
        // Sleep and waking follow the turn at once, with no rest between, so they meet a layout
        // that may still be in motion.
        robot->stage->dispatch(Stage::DEACTIVATED);
        robot->stage->dispatch(Stage::ACTIVATED);
        rest();
        robot->turn(int(window.x), int(window.y));
        // As long as compare waits after opening anew, so that both looks come equally late.
        rest(3);
    }

    // With FILMS=1, both pictures of each are kept.
    void compare(const ShowRequest& request, const std::function<void()>& open,
                 const std::function<void()>& close, const std::function<const DisplayObject&()>& view) {
        // The second opening happens when the window already has its final size, so it shows how
        // things stand if nothing was ever moved. The first one of the next round opens in the
        // window that this round leaves behind.
        for (const Point window : {Point{640, 480}, Point{480, 800}}) {
            const std::string name = std::string(request.type().name()) + " " + std::to_string(int(window.x));
            Places turned, anew;
            open();
            disturb(window);
            // The view is asked for again at each look, because closing and opening may have built
            // another one.
            findPlaces(view(), "", turned);
            if (std::getenv("FILMS"))
                robot->look("turned_" + name);
            close();
            open();
            rest(3);
            findPlaces(view(), "", anew);
            if (std::getenv("FILMS"))
                robot->look("turned_" + name + "_anew");
            close();
            if (const std::string wrong = differences(turned, anew); !wrong.empty())
                ADD_FAILURE() << name << "\n" << wrong;
        }
    }

    // The step before goes with every opening: two windows with two openings each make four times
    // for a request.
    void check(std::initializer_list<ShowRequest> requests, const std::function<void()>& before = [] {}) {
        const auto current = [&] { return robot->dialogs().currentDialog(); };
        for (const ShowRequest& request : requests)
            compare(
                request,
                [&] {
                    before();
                    robot->dialogs().show(request);
                    // Waits for this very type, since some other dialog may be the current one
                    // first. The name is a temporary string, which lives until the whole call has
                    // ended, so the pointer into it stays valid during the wait.
                    robot->until(std::string(request.type().name()).c_str(), [&] {
                        return current() && current()->request().type() == request.type() &&
                               robot->isResting();
                    });
                },
                [&] {
                    robot->dialogs().hide(request.type(), true);
                    // Closes whatever else has opened meanwhile, or it would be in the way of the
                    // next opening.
                    robot->closeDialogs();
                },
                // With the list that stands beside some.
                [&]() -> const DisplayObject& { return *current()->viewObject()->parent(); });
    }

    // Goes to a screen and leaves it without dialogs, also those that come up by themselves on
    // arrival.
    void enter(const ShowRequest& screen) {
        robot->screens().show(screen);
        robot->until(std::string(screen.type().name()).c_str(), [&] {
            const Dialog* current = robot->screens().currentScreen();
            return current && current->request().type() == screen.type() && robot->isResting();
        });
        robot->closeDialogs();
    }

    // A screen is closed by going to the other one. That has to be of another type: enter only
    // looks at the type, and would be content with the view that is already there.
    void checkScreen(const ShowRequest& screen, const ShowRequest& other) {
        compare(
            screen, [&] { enter(screen); }, [&] { enter(other); },
            [&]() -> const DisplayObject& {
                // A dialog may have come up while the screen rested, and it must be gone before
                // the screen is looked at.
                robot->closeDialogs();
                return *robot->screens().currentScreen()->viewObject();
            });
    }

    void checkWithFriendsAndOffers();
};

// The player's score stands first, above the one of the friend who was beaten.
BeatFriendRecord beatenRecord() {
    return {11, std::make_shared<const Json>(Json{{{"user_id", backstage::PLAYER}, {"score", 9000}},
                                                  {{"user_id", "gretel"}, {"score", 7000}}})};
}

void Turned::checkWithFriendsAndOffers() {
    // One item from the shop's own model serves both dialogs that need one.
    const StuffItem mirror =
        robot->system().getController<ShopController>()->stuffShopModel().getBoosterStuffItemVOByID(2);
    check({CashShop{}, InviteFriends{}, WheelOfFortune{}, AskLives{}, AskResources{}, EventMail{},
           BuyGoods{mirror}});
    check({FirstPurchase{}, StarterPack{}, SeasonalSale{}, PagedCashShop{}, PromotionPack{}, LikeUs{}});
    check({News{}, ReferrerReward{}, BannerPromo{}, OffersPromo{}, LocationPromo{}, ViralQuest{}});
    check({EventInvitation{}, EventInformation{}, BoosterDiscovered{mirror}, OvertakeFriend{"gretel", 11}});
    check({beatenRecord()});
}

TEST_P(Turned, EveryScreenStandsAsIfItWereOpenedAnew) {
    // Each line ends on its second screen, and the next one goes on from there.
    checkScreen(Start{}, Lobby{});
    checkScreen(Lobby{}, Home{});
    checkScreen(Home{}, Lobby{});
    // The event is part of the programme of the backstage, which the run with small art does not
    // have.
    if (robot->hasBackstage())
        checkScreen(EventLocation{}, Lobby{});
    checkScreen(PlayLevel{12}, Lobby{});
}

TEST_P(Turned, EveryDialogStandsAsIfItWereOpenedAnew) {
    // These are checked before any map is open, the rest of them over the screen they belong to.
    check({ExitGame{}, ConnectionError{}, AskPermission{}, DuplicateGameStarted{}});
    MobileBackloadAssetsUpdater::setIsBaseContentUsed(true);
    check({LoadOriginContent{}});
    // The setting belongs to the class and not to the robot, so it would outlast this test if it
    // were not taken back.
    MobileBackloadAssetsUpdater::setIsBaseContentUsed(false);
    robot->openMap();
    check({Mail{}, BuyLife{}, BuyVip{}, RateGame{}, FinishLocation{1}, EnterLevel{11}});
    check({EnterBossLevel{15}, Victory{11, 5000, 2}, FbConnect{}});
    if (robot->hasBackstage())
        checkWithFriendsAndOffers();

    enter(Home{});
    check({HeroSkills{}, HeroLevelUp{.heroID = 3, .heroLevel = 2}, NotEnoughResources{3}});

    enter(PlayLevel{12});
    check({BuyBooster{}, ChargeHeroSkill{}, LeaveLevel{}, OverCombinations{}});
    // Whoever closes one of these has lost the level.
    check({OutOfMoves{12, "plus5"}, Defeat{12}}, [&] { enter(PlayLevel{12}); });
}

TEST_P(Turned, EveryDialogFollowsWhoeverLogsInOrOutBehindIt) {
    if (!robot->hasBackstage())
        GTEST_SKIP() << "there is nobody to log in with";
    // Logging in or out takes the place of turning, and the window stays as it is. The two rounds
    // of compare then cover both ways: the first opens logged in and looks logged out, the second
    // the other way round. Each request thus ends with the player logged in, as it began.
    disturb = [this](Point) {
        const bool wasLoggedIn = robot->isLoggedIn();
        robot->system().getController<MobileController>()->mobile().socialLogIn(wasLoggedIn ? "no" : "fb");
        // The change is not there as soon as it is asked for. Without the wait, the look could
        // still find the old player.
        robot->until("the player has changed", [&] { return robot->isLoggedIn() != wasLoggedIn; });
        rest(3);
    };
    robot->openMap();
    check({Mail{}, EventMail{}, AskLives{}, BuyLife{}, Victory{11, 5000, 2}, OvertakeFriend{"gretel", 11}});
    check({WheelOfFortune{}, FirstPurchase{}, beatenRecord()});
}

// The names end the tests' own, as in Art/Turned.EveryScreenStandsAsIfItWereOpenedAnew/small.
INSTANTIATE_TEST_SUITE_P(Art, Turned, testing::Bool(),
                         [](const auto& info) { return info.param ? "small" : "large"; });

}
