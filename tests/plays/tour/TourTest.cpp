// A player who is logged in, with friends, letters and the whole programme, goes through the screens and
// their dialogs. Each dialog speaks all languages. With FILMS=1 he goes in three windows, and leaves a
// picture of each stop.
#include "attic/Dialogs.h"
#include "features/home/NotEnoughResourcesDialog.h"
#include "features/presents/ViralQuest.h"
#include "hud/dialogs/SystemDialogs.h"
#include "platform/display/Fingers.h"
#include "platform/text/TextLayout.h"
#include "plays/shop/Customer.h"

namespace {

// One window and language of the tour. Each entry becomes a test of its own.
struct Window {
    int width, height;
    const char* language;
};

// Without FILMS a single small window keeps the run short. Each of the seven others has a
// different language, so the pictures cover them all in one pass.
std::vector<Window> windows() {
    if (!std::getenv("FILMS"))
        return {{640, 360, "en"}};
    return {{1024, 768, "en"}, {1280, 720, "ru"}, {720, 1280, "de"}, {1024, 768, "fr"},
            {1280, 720, "es"}, {720, 1280, "it"}, {1024, 768, "pt"}};
}

// What a child could not touch or read on a phone of 6 inches, each with its millimetres.
std::string tooSmallOn(const Stage& phone, const DisplayObject& part, float letters) {
    constexpr float DIAGONAL = 152.4f, FINGER = 9;
    if (!part.visible())
        return "";
    // Millimetres for each unit of the stage. At 640 by 360 the diagonal is about 734 units, so
    // one unit is about 0.21 mm.
    const float scale = DIAGONAL / std::hypot(phone.stageWidth(), phone.stageHeight());
    const Matrix place = part.matrixTo(nullptr);
    std::string found;
    if (part.pressable() && part.touchable()) {
        const Rect area = place.map(part.bounds());
        // The shorter side counts, and the reach is added on both sides, because a touch that
        // lands a little beside a button still finds it.
        const float size = std::min(area.width, area.height) * scale + 2 * Fingers::REACH * DIAGONAL;
        if (size < FINGER)
            found += part.name() + " is " + std::to_string(size) + " to touch\n";
    }
    if (const auto* text = dynamic_cast<const Text*>(&part); text && !text->text().empty()) {
        // Laid out again with the same style and box, since text may be shrunk to fit and the size
        // in its style would then be too kind.
        const TextLayout layout(text->text(), text->style(), text->boxWidth(), text->boxHeight());
        // The second column of the matrix tells how much the height is scaled, even if the part is
        // turned.
        const float size = layout.size * std::hypot(place.c, place.d) * scale;
        if (size < letters)
            found += text->text() + " is " + std::to_string(size) + " to read\n";
    }
    if (const auto* parts = dynamic_cast<const Container*>(&part))
        for (const auto& inner : parts->children())
            found += tooSmallOn(phone, *inner, letters);
    return found;
}

// Words that lie on other words, or under a picture. Each has a little room in which it may touch the next.
std::string overlapsIn(const DisplayObject& dialog) {
    struct Seen {
        const Text* words; // none for a picture
        std::string name;
        Rect place;
    };
    std::vector<Seen> seen; // from the back to the front
    std::string found;
    // A std::function, because it calls itself for the parts of a container.
    const std::function<void(const DisplayObject&, const std::string&)> look = [&](const DisplayObject& part,
                                                                                   const std::string& path) {
        // An old price is struck through, and the place of a puppet is larger than what is seen of it.
        if (!part.visible() || part.alpha() < 0.5f || part.name().ends_with("Stroke") ||
            part.name().starts_with("Anim"))
            return;
        // Nameless parts take the path of their parent, so a message still leads to the right
        // place.
        const std::string name = part.name().empty() ? path : path + "." + part.name();
        if (const auto* parts = dynamic_cast<const Container*>(&part)) {
            for (const auto& inner : parts->children())
                look(*inner, name);
            // A container is judged by its parts alone, as its own bounds would cover everything
            // in it.
            return;
        }
        const auto* words = dynamic_cast<const Text*>(&part);
        if (words && words->text().empty())
            return;
        const Rect place = part.matrixTo(nullptr).map(words ? words->textBounds() : part.ownBounds());
        for (const Seen& below : seen) {
            if (!below.words)
                continue;
            const Rect both = place.intersected(below.place);
            // Height of one line. Words 60 high with two line breaks make 20, so an overlap counts
            // only if it is over 3 wide and also over 5 high.
            const float line =
                below.place.height / static_cast<float>(1 + std::ranges::count(below.words->text(), '\n'));
            if (both.width > 0.15f * line && both.height > 0.25f * line)
                found += name + " lies on " + below.name + " (" + below.words->text() + ")\n";
        }
        // Added after the comparison, so a part is never held against itself.
        seen.push_back({words, name, place});
    };
    look(dialog, "");
    return found;
}

// The folder is declared before the robot, so it is there when the robot starts and is removed
// only after the robot has ended.
struct Tour : testing::TestWithParam<Window> {
    TemporaryFolder folder;
    Robot robot{folder.path,
                {.isLoggedIn = true,
                 .level = 15,
                 .coins = 500,
                 .programme = backstage::Programme::whole(),
                 .width = GetParam().width,
                 .height = GetParam().height,
                 .launchParameters = {{"language", GetParam().language}}}};

    // Does nothing without FILMS, not even the second of waiting.
    void film(const std::string& name) {
        if (!std::getenv("FILMS"))
            return;
        robot.stage.wait(1);
        robot.look("tour_" + std::to_string(GetParam().width) + GetParam().language + "_" + name);
    }

    void expectChildsSize(const DisplayObject& view, const std::string& name) {
        // Translations may be shrunk a little.
        const std::string& language = robot.system().languageManager()->currentLanguageCode();
        const float letters = language == "en" ? 2 : 1.6f;
        EXPECT_EQ(tooSmallOn(*robot.stage, view, letters), "") << name << " in " << language;
    }

    // With the dialogs that open there by themselves, such as the daily present and the news.
    template <class Shown> void meetScreen() {
        robot.until("the screen is there",
                    [&] { return robot.screens().shows<Shown>() && robot.isResting(); });
        for (robot.stage.wait(1); robot.dialogs().currentDialog(); robot.stage.wait(1))
            meetDialog(robot.dialogs().currentDialog()->request().type());
        film(std::string(TypeKey::of<Shown>().name()));
        expectChildsSize(*robot.screens().currentScreen()->viewObject(), "the screen");
        EXPECT_EQ(overlapsIn(*robot.screens().currentScreen()->viewObject()), "");
    }

    // The dialog must come, with all its words in the window. Then it is closed.
    void meetDialog(TypeKey type) {
        const std::string name(type.name());
        robot.until(
            name.c_str(),
            [&] {
                const Dialog* dialog = robot.dialogs().currentDialog();
                // The pointer is tested first, as no dialog may be there yet. Rest is asked for
                // too, so that nothing is measured while it still moves.
                return dialog && dialog->request().type() == type && robot.isResting();
            },
            10);
        film(name);
        robot.stage.wait(1); // until all has unfolded
        const DisplayObject& view = *robot.dialogs().currentDialog()->viewObject();
        LanguageManager& languages = *robot.system().languageManager();
        // The language changes while the dialog stays open, so its words must follow at once, and
        // each translation is measured in the same view.
        for (const std::string& language : AppConfig::languageCodeArray()) {
            languages.setCurrentLanguageCode(language);
            EXPECT_EQ(flawsOf(view), "") << name << " in " << language;
            EXPECT_EQ(overlapsIn(view), "") << name << " in " << language;
            expectChildsSize(view, name);
        }
        // Back to the language of this window, or the rest of the tour would go on in the last one
        // of the list.
        languages.setCurrentLanguageCode(GetParam().language);
        robot.dialogs().hide(type, true);
        robot.stage.wait(0.1);
    }

    // For dialogs that a button of the screen opens. Those without such a way are shown by call.
    template <class Shown> void touch(const std::string& button) {
        robot.press(button);
        meetDialog(TypeKey::of<Shown>());
    }

    // Takes the dialogs strictly one by one: each is closed again before the next is asked for.
    void call(std::initializer_list<ShowRequest> requests) {
        for (const ShowRequest& request : requests) {
            robot.dialogs().show(request);
            meetDialog(request.type());
            if (robot.dialogs().checkShowing<BannerPromo>()) // it may follow an offer that was turned down
                meetDialog(TypeKey::of<BannerPromo>());
        }
    }
};

TEST_P(Tour, EveryStopShowsItsWordsAndNoErrorIsLogged) {
    bindSleepingDialogs(robot.dialogs());
    film("Start");
    call({ExitGame{}, ConnectionError{}, AskPermission{}, DuplicateGameStarted{}});
    // This flag is shared by the whole program, so it is set for one dialog and taken back right
    // after it.
    MobileBackloadAssetsUpdater::setIsBaseContentUsed(true);
    call({LoadOriginContent{}});
    MobileBackloadAssetsUpdater::setIsBaseContentUsed(false);
    robot.press("BtnPlay");
    meetScreen<Lobby>();
    // The daily present was among the dialogs met in the lobby, and it may be accepted only once.
    EXPECT_EQ(robot.calls("main/acceptdailybonus").size(), 1u);
    touch<Mail>("BtnMailInPanel");
    touch<InviteFriends>("BtnAddFriend");
    touch<WheelOfFortune>("BtnWheel");

    const StuffItem mirror =
        robot.system().getController<ShopController>()->stuffShopModel().getBoosterStuffItemVOByID(2);
    call({AskLives{}, AskResources{}, EventMail{}});
    call({CashShop{}, BuyLife{}, BuyVip{}, BuyGoods{mirror}, FirstPurchase{}, StarterPack{}, SeasonalSale{}});
    call({News{}, ReferrerReward{}, RateGame{}, BannerPromo{}, OffersPromo{}, LocationPromo{}});
    call({EventInvitation{}, EventInformation{}, FinishLocation{1}});
    call({EnterLevel{12}, EnterBossLevel{15}, BoosterDiscovered{mirror}, OvertakeFriend{"gretel", 11}});
    call({Victory{11, 5000, 2}, PagedCashShop{}, PromotionPack{}, LikeUs{}});
    const auto scores = std::make_shared<const Json>(
        Json{{{"user_id", backstage::PLAYER}, {"score", 9000}}, {{"user_id", "gretel"}, {"score", 7000}}});
    call({BeatFriendRecord{11, scores}, FbConnect{}, ViralQuest{}});

    // Whoever has paid once sees the dearest pack, too.
    robot.system().getController<ServerConnection>()->dispatchSections({{"profile", {{"paid", 1}}}});
    call({CashShop{}});

    robot.press("BtnHome");
    meetScreen<Home>();
    call({HeroSkills{}, HeroLevelUp{.heroID = 3, .heroLevel = 2}, NotEnoughResources{3}});

    robot.screens().show(PlayLevel{15});
    meetScreen<PlayLevel>();
    call({BuyBooster{}, ChargeHeroSkill{}, LeaveLevel{}, OverCombinations{}, OutOfMoves{12, "plus5"}});
    // Nobody asks for this dialog. It follows when the offer of more moves is closed, so it must
    // be met here before the errors are counted.
    meetDialog(TypeKey::of<Defeat>());
    EXPECT_EQ(robot.errors(), "");
}

// Makes one test for each window. The list is read from the environment when the program starts,
// so FILMS must be set before that.
INSTANTIATE_TEST_SUITE_P(Windows, Tour, testing::ValuesIn(windows()));

}
