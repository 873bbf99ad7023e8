// A small phone has art of half the size, and everything stands where the large art has it.
#include "attic/Dialogs.h"
#include "features/home/NotEnoughResourcesDialog.h"
#include "features/presents/ViralQuest.h"
#include "framework/layouts/GUIView.h"
#include "hud/dialogs/SystemDialogs.h"
#include "platform/text/Text.h"
#include "plays/map/Traveller.h"

namespace {

using Areas = std::map<std::string, Rect>; // on the stage, of every part that can be seen

// Puppets move on their own, and each board has other gems.
void findAreas(const Container& container, const std::string& path, Areas& areas) {
    // Counts siblings of one name, so that each gets a path of its own: two children named Gem
    // become .Gem#0 and .Gem#1. The number goes up before anything is skipped, so a hidden child
    // still uses one and those after it keep theirs.
    std::map<std::string, int> count;
    for (const auto& child : container.children()) {
        const std::string& name = child->name();
        const std::string place = path + "." + name + "#" + std::to_string(count[name]++);
        // What is skipped here is skipped with everything inside it, because the walk goes no
        // deeper from there.
        if (!child->visible() || child->alpha() == 0 || name.starts_with("Anim") || name == "_entitysLayer")
            continue;
        const auto* inner = dynamic_cast<const Container*>(child.get());
        // A part without a name gets no area, but its children are still visited, under a path
        // such as .#0.Title#0.
        if (!name.empty())
            areas[place] = child->bounds(child->root());
        // A text counts as one area. Whatever it is built of is not compared.
        if (inner && !dynamic_cast<const Text*>(inner))
            findAreas(*inner, place, areas);
    }
}

// Walks the parts of the large art only. One that the small art lacks is passed over, and one that
// only the small art has is never looked at.
std::string differences(const Areas& small, const Areas& large) {
    constexpr float PIXELS = 4;
    // Paths begin with a dot, so nothing starts with this first value.
    std::string found, last = "-";
    for (const auto& [path, area] : large) {
        const auto other = small.find(path);
        // The map is sorted, so everything inside a part follows right after it. Once a part is
        // reported, those inside it are left out, since they moved along with it.
        if (path.starts_with(last) || other == small.end())
            continue;
        const Rect& its = other->second;
        // All four edges must agree, so a part with the right corner but half the width is found
        // too. An edge at 10 in one and 13.9 in the other passes, and at 14 it no longer does.
        if (std::abs(its.x - area.x) < PIXELS && std::abs(its.y - area.y) < PIXELS &&
            std::abs(its.right() - area.right()) < PIXELS && std::abs(its.bottom() - area.bottom()) < PIXELS)
            continue;
        last = path;
        std::ostringstream line;
        line << "  " << path << " at " << its.x << ", " << its.y << " to " << its.right() << ", "
             << its.bottom() << ", in large art at " << area.x << ", " << area.y << " to " << area.right()
             << ", " << area.bottom() << "\n";
        found += line.str();
    }
    return found;
}

// Plays through the same places with one kind of art. The result has an entry for each place and
// window width, such as "Lobby 480" and "Lobby 800".
std::map<std::string, Areas> visit(bool isSmall) {
    TemporaryFolder folder;
    Traveller robot(folder, {.isLoggedIn = true,
                             .level = 22,
                             .coins = 500,
                             .programme = backstage::Programme::whole(),
                             .width = 800,
                             .height = 480,
                             .isSmallPhone = isSmall});
    bindSleepingDialogs(robot.dialogs());
    std::map<std::string, Areas> seen;
    const Container& screens = *robot.system().screensLayer();
    const auto note = [&](const std::string& name, const Container& layer) {
        // The wide window comes last and is the size the robot began with, so the next screen or
        // dialog opens in the same window as the one before.
        for (const Point window : {Point{480, 800}, Point{800, 480}}) {
            robot.turn(int(window.x), int(window.y));
            robot.until("everything rests", [&] { return robot.isResting(); });
            robot.stage.wait(3);
            findAreas(layer, "", seen[name + " " + std::to_string(int(window.x))]);
        }
    };
    const auto noteDialogs = [&](std::initializer_list<ShowRequest> requests) {
        for (const ShowRequest& request : requests) {
            robot.dialogs().show(request);
            robot.stage.wait(2);
            // Measures the whole layer and not just the dialog, so that what stands beside it
            // there is compared as well.
            note(std::string(request.type().name()), *robot.system().dialogsLayer());
            robot.dialogs().hide(request.type(), true);
            robot.closeDialogs();
        }
    };
    note("Start", screens);
    robot.openMap();
    note("Lobby", screens);
    noteDialogs({EnterLevel{11}, EnterBossLevel{15}, Victory{11, 5000, 2}, FinishLocation{1}});
    noteDialogs({EventInvitation{}, EventInformation{}, OvertakeFriend{"gretel", 11}, Mail{}, EventMail{}});
    noteDialogs({CashShop{}, BuyLife{}, BuyVip{}, InviteFriends{}, AskLives{}, ExitGame{}, WheelOfFortune{}});
    noteDialogs({FirstPurchase{}, StarterPack{}, SeasonalSale{}, PagedCashShop{}, RateGame{}});
    noteDialogs({News{}, ReferrerReward{}, BannerPromo{}, OffersPromo{}, LocationPromo{}, ViralQuest{}});
    noteDialogs({AskResources{}, ConnectionError{}, AskPermission{}, DuplicateGameStarted{}, FbConnect{}});
    robot.screens().show(EventLocation{});
    robot.arrive<EventLocation>("the event's map is there");
    robot.closeDialogs();
    note("EventLocation", screens);
    robot.screens().show(Home{});
    robot.arrive<Home>("the heroes are there");
    note("Home", screens);
    noteDialogs({HeroSkills{}, HeroLevelUp{.heroID = 3, .heroLevel = 2}, NotEnoughResources{3}});
    // Begun a second time before Defeat, because closing OutOfMoves loses the level.
    const auto beginLevel = [&] {
        robot.screens().show(PlayLevel{12});
        robot.arrive<PlayLevel>("the level begins");
    };
    beginLevel();
    note("PlayLevel", screens);
    noteDialogs({BuyBooster{}, ChargeHeroSkill{}, LeaveLevel{}, OverCombinations{}, OutOfMoves{12, "plus5"}});
    beginLevel();
    noteDialogs({Defeat{12}});
    return seen;
}

}

TEST(SmallArt, StandsWhereTheLargeArtDoes) {
    const auto small = visit(true), large = visit(false);
    // Both visits fill the same names, so at() finds each of them; a name that was missing would
    // throw. A failure does not end the loop, so one run tells of every place that differs.
    for (const auto& [name, areas] : large)
        if (const std::string wrong = differences(small.at(name), areas); !wrong.empty())
            ADD_FAILURE() << name << "\n" << wrong;
}
