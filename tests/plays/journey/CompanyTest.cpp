// A player who logs in against backstage meets every screen and dialog that the running game can open.
// Nothing is opened by request: each comes of a touch, of a level's end or of time that passes.
#include "app/SmallPackage.h"
#include "features/home/NotEnoughResourcesDialog.h"
#include "features/promo/PromoDialogs.h"
#include "features/promo/offers/OffersReward.h"
#include "hud/dialogs/SystemDialogs.h"
#include "plays/journey/Adventurer.h"

namespace {

using Met = std::set<std::string>;

template <class... Shown> Met namesOf() {
    return {std::string(TypeKey::of<Shown>().name())...};
}

// One run of the game on the player's phone.
class Evening : public Adventurer {
public:
    Evening(const ::TemporaryFolder& phone, Met& met, RobotSetup setup = {})
        : Adventurer(phone, withEverything(std::move(setup))),
          _watch(stage->on(Stage::FRAME, [this, &met] { notice(met); })) {}

    ~Evening() { EXPECT_EQ(errors(), ""); }

    // Presses a button, and then one of the dialog that comes.
    template <class Shown> void visit(const std::string& button, const std::string& answer = "BtnClose") {
        press(button);
        this->answer<Shown>(answer);
    }

    // Whatever comes before it is closed.
    template <class Shown> void answer(const std::string& button = "BtnClose") {
        constexpr int MOST_SECONDS = 600;
        for (int second = 0; !sees<Shown>(); ++second, stage.wait(1)) {
            if (second > MOST_SECONDS)
                fail(std::string(TypeKey::of<Shown>().name()) + " never comes");
            if (dialogs().currentDialog() && isResting() && !dialogs().currentDialog()->isHiding())
                answerDialog();
        }
        stage.wait(0.5);
        press(button);
        stage.wait(1);
    }

    template <class Shown> void go(const std::string& button) {
        press(button);
        arrive<Shown>("the screen is there");
    }

    void answerAll() {
        for (stage.wait(1); dialogs().currentDialog(); stage.wait(1))
            answerDialog();
    }

    void beginLevel(int number) {
        visit<EnterLevel>(pointName(number), "BtnNext");
        until("the level begins", [this] { return level() && isResting() && canMove(); });
    }

private:
    static RobotSetup withEverything(RobotSetup setup) {
        setup.programme = backstage::Programme::whole();
        setup.programme.laterContent = true;
        setup.width = 800;
        setup.height = 600;
        return setup;
    }

    void notice(Met& met) {
        if (const Dialog* screen = screens().currentScreen())
            met.emplace(screen->request().type().name());
        for (const TypeKey& type : dialogs().showedDialogTypeArray())
            met.emplace(type.name());
    }

    Listener _watch;
};

// The first try to log in finds no network, and the second needs the rest of the content. Then come
// the first levels, with their lessons and presents.
void firstEvening(Evening&& player) {
    player.pressBack();
    player.answer<ExitGame>();
    player.press("BtnSocialFb");
    player.await<FbConnect>("a login is offered");
    player.setNetwork(false);
    player.press("ButtonEnerSocial");
    player.answer<ConnectionError>("BtnOk");
    player.setNetwork(true);
    player.stage.wait(5);
    player.answerAll();
    player.changeOnServer([](Json& record) { record["save"]["profile"]["coins"] = 100'000; });
    player.visit<FbConnect>("BtnSocialFb", "ButtonEnerSocial");
    player.answer<LoadOriginContent>("BtnDownload");
    player.until("the player is logged in", [&] { return player.isLoggedIn(); });
    player.travelBeyond(11);
}

// What the map offers, a level that is left and one that is lost.
void eveningOnTheMap(Evening&& player) {
    player.go<Lobby>("BtnPlay");
    player.answer<Victory>(); // the last evening ended in the middle of it
    player.answer<EnterLevel>();
    player.closeDialogs();
    player.visit<Mail>("BtnMailInPanel");
    player.visit<InviteFriends>("BtnAddFriend");
    player.visit<WheelOfFortune>("BtnWheel");
    player.visit<FirstPurchase>("BtnSale");
    player.visit<StarterPack>("BtnSaleStartPack");
    player.visit<BuyVip>("BtnVip");
    player.visit<CashShop>("PanelCoins.BtnAdd");

    player.beginLevel(12);
    player.answer<BuyBooster>();
    player.pressBack();
    player.answer<LeaveLevel>("BtnCheck");
    player.answer<OffersPromo>("ButtonGoNext");
    player.answerAll();

    player.beginLevel(12);
    player.level()->board()->model().setCount(1);
    player.play(1);
    player.answer<OutOfMoves>();
    player.answer<Defeat>();
    player.arrive<Lobby>("the map is back");
    player.answerAll();
    player.visit<BuyLife>("PanelLifes.BtnAdd", "BtnAsk");
    player.answer<AskLives>();
    player.answerAll();

    player.go<Home>("BtnHome");
    player.visit<HeroSkills>("ItemPers_1", "BtnSkillUp");
    player.answer<NotEnoughResources>("BtnAsk");
    player.answer<AskResources>();
    player.answerAll();
}

void eveningOfTheEvent(Evening&& player) {
    constexpr int FIRST_LEVEL = 1000010001;
    player.answer<OffersPresent>("BtnTake");
    player.go<Lobby>("BtnPlay");
    player.answer<EventInvitation>("BtnBegin");
    player.answer<EventMail>();
    player.visit<EventInformation>("BtnInfo");
    player.press(Traveller::pointName(FIRST_LEVEL));
    player.playUntil([&] { return player.sees<EventAward>(); });
    player.answer<EventAward>("BtnTake");
}

// Days later, when the player is no longer new, the tale is told to its end.
void lastEvening(Evening&& player) {
    player.skipTime(2 * 86400);
    player.travelBeyond(45);
    player.answer<LocationPromo>();
}

}

TEST(Journey, APlayerWithFriendsMeetsEveryScreenAndDialog) {
#ifndef NDEBUG
    GTEST_SKIP() << "only in the optimised build";
#endif
    TemporaryFolder phone;
    installSmallPackage(phone.path / "install");
    Met met;
    firstEvening({phone, met});
    eveningOnTheMap({phone, met});
    eveningOfTheEvent({phone, met});
    lastEvening({phone, met});

    const Met all =
        namesOf<Start, Lobby, Home, EventLocation, PlayLevel, ExitGame, FbConnect, Disconnected,
                ConnectionError, LoadOriginContent, EnterLevel, EnterBossLevel, LeaveLevel, OutOfMoves,
                Defeat, Victory, OvertakeFriend, BeatFriendRecord, FinishLocation, HeroLevelUp, HeroSkills,
                NotEnoughResources, ChargeHeroSkill, BoosterDiscovered, BuyBooster, CashShop, BuyLife, BuyVip,
                FirstPurchase, StarterPack, Mail, EventMail, AskLives, InviteFriends, AskResources,
                EventInvitation, EventInformation, EventAward, WheelOfFortune, DailyReward, News, RateGame,
                LocationPromo, BannerPromo, OffersPromo, OffersGreeting, OffersPresent>();
    Met missed;
    std::ranges::set_difference(all, met, std::inserter(missed, missed.end()));
    EXPECT_EQ(missed, Met{});
}
