// The whole life of a game that came with its first lands only. Whatever happens to its files, its network
// and its server, the player can go on, keeps what is there, and gets the rest.
#include "app/SmallPackage.h"
#include "core/net/InternetChecker.h"
#include "hud/dialogs/Curtain.h"
#include "hud/dialogs/SystemDialogs.h"
#include "plays/map/Traveller.h"
#include "services/CurrentMobile.h"
#include "tools/KillEverywhere.h"

namespace {

namespace fs = std::filesystem;
using Backload = MobileBackloadAssetsUpdater;

struct SmallPackage : testing::Test, TemporaryFolder {
    SmallPackage() { installSmallPackage(path / "install"); }

    // Each file keeps its size, so that only who reads it notices.
    static const ::TemporaryFolder& damage(const ::TemporaryFolder& phone,
                                           const std::vector<std::string>& names) {
        const auto fill = [](const fs::path& file) {
            const std::string noise(fs::file_size(file), 'x');
            std::ofstream(file) << noise;
        };
        for (const std::string& name : names) {
            const fs::path place = phone.path / "storage/assets/AND_HD" / name;
            if (fs::is_directory(place))
                std::ranges::for_each(fs::directory_iterator(place), fill);
            else
                fill(place);
        }
        return phone;
    }

    // One run of the game, for a player who stands at `level`. Before it a file of each kind was damaged.
    struct Run : Traveller {
        Run(const ::TemporaryFolder& phone, int level,
            std::function<void(backstage::Backstage&)> prepare = nullptr)
            : Traveller(damage(phone, {"Location2", "ScreenMap", "sound", "en.json", "resource.json",
                                       "levels.json", "locations.json"}),
                        {.level = level,
                         .programme = {.laterContent = true},
                         .width = 640,
                         .height = 480,
                         .prepare = std::move(prepare)}) {}

        void setOnline(NetworkType network) {
            machine.network.pretend(network);
            InternetChecker::checkInternetConnection();
            stage.wait(0.5);
        }
        // It comes by itself where the start screen is there before the player.
        void awaitOffer() {
            stage.wait(1);
            if (!dialogs().currentDialog())
                press("BtnPlay");
            await<LoadOriginContent>("the rest is offered");
        }
    };

    // The same happens to each of the later lands, so one of them is enough.
    static bool isOfOneLand(const fs::path& moment) {
        const std::string changed = moment.filename();
        return changed.find("AND_HD") == changed.npos || changed.find("AND_HD Location3") != changed.npos;
    }

    fs::path file(const char* name) const { return path / "storage/assets/AND_HD" / name; }
    bool hasAllLands() const { return fs::exists(file("Location3")) && fs::exists(file("BossLocation_03")); }
};

}

TEST_F(SmallPackage, PlaysItsWholeLife) {
    const ::TemporaryFolder copies;
    std::vector<fs::path> moments; // of the download
    {
        Robot newcomer(path, {.hasBackstage = false, .width = 640, .height = 480});
        newcomer.press("BtnPlay");
        newcomer.until("the first level begins", [&] { return newcomer.level() && newcomer.isResting(); });
        EXPECT_TRUE(Backload::isBaseContentUsed()) << "also where no server has told of more";
    }
    {
        Run player(*this, 30);
        EXPECT_FALSE(hasAllLands()) << "nobody waits for them at the start";
        player.setOnline(NetworkType::MOBILE);
        player.press("BtnPlay");
        mobile().socialLogIn("fb"); // while the curtain falls
        player.arrive<Lobby>("the last level of the first lands can be played");
        player.await<LoadOriginContent>("a login needs the rest");
        player.press("BtnClose");
        player.stage.wait(2);
        EXPECT_FALSE(player.dialogs().checkShowing<Curtain>()) << "nobody would raise it again";
        player.closeDialogs();
        player.press("Point_30");
        player.await<EnterBossLevel>("it is offered");
        player.press("BtnStartBoss_Empty");
        player.until("it begins", [&] { return player.level() && player.isResting(); });
        player.system().getController<GameController>()->gameWin(1'000'000, 3);
        player.await<LoadOriginContent>("the rest is offered");
        player.press("BtnClose");
        player.stage.wait(10);
        EXPECT_FALSE(hasAllLands()) << "not over mobile data, unless the player asks";
    }
    {
        Run player(*this, 31);
        player.awaitOffer();
        EXPECT_FALSE(Robot::find(*player.stage, "BtnClose"));
        player.setOnline(NetworkType::NONE);
        player.press("BtnClose");
        player.openMap();
        EXPECT_TRUE(player.part("Point_30")) << "without a network, what is there can be played";
    }
    {
        Run player(*this, 31, [](backstage::Backstage& backstage) {
            backstage.traffic().spoil("/content/AND_HD/", {Fault::FAILING});
        });
        player.awaitOffer();
        player.press("BtnDownload");
        player.until("the server has failed",
                     [&] { return Robot::find(*player.stage, "BtnClose") != nullptr; });
        player.press("BtnClose");
        player.logIn();
        player.openMap();
        EXPECT_TRUE(player.part("Point_30"));
        player.press("Point_29");
        player.win();
        player.press("ButtonTellSocial");
        player.await<LoadOriginContent>("the rest is offered to whoever shares a win");
        player.press("BtnClose");
        player.closeDialogs();
        player.press("Point_29");
        player.win();
        EXPECT_FALSE(player.dialogs().checkShowing<FbConnect>()) << "the player has logged in already";
    }
    {
        Run player(*this, 31);
        player.awaitOffer();
        player.setOnline(NetworkType::MOBILE);
        moments = copyAfterEveryChange(path / "storage", copies.path, [&] {
            player.press("BtnDownload");
            player.until("all lands are there", [] { return !Backload::isBaseContentUsed(); });
            player.stage.wait(5);
        });
        player.until("the offer has gone", [&] { return !player.dialogs().currentDialog(); });
        player.openMap();
        EXPECT_TRUE(player.part("Point_31"));
        EXPECT_EQ(player.errors(), "");
    }
    EXPECT_TRUE(hasAllLands());

    // A phone that was switched off at any moment of it.
    std::erase_if(moments, std::not_fn(isOfOneLand));
    EXPECT_GT(moments.size(), 10u);
    for (const fs::path& moment : moments) {
        SCOPED_TRACE(moment.filename());
        fs::remove_all(path / "storage");
        fs::rename(moment, path / "storage");
        Run player(*this, 31);
        if (Backload::isBaseContentUsed()) {
            player.awaitOffer();
            player.press("BtnDownload");
            player.until("all lands are there", [] { return !Backload::isBaseContentUsed(); });
        }
        player.openMap();
        EXPECT_TRUE(player.part("Point_31"));
        EXPECT_EQ(player.errors(), "");
    }

    Run player(damage(*this, {"Location3", "Location3_2"}), 31);
    player.openMap();
    player.until("the damaged land is fetched anew", [&] { return player.part("Point_31") != nullptr; });
}

TEST_F(SmallPackage, GoesOnLoadingWhenTheNetworkIsBack) {
    Traveller player(*this, {.level = 31, .programme = {.laterContent = true}, .width = 640, .height = 480});
    const auto setNetwork = [&](NetworkType type) {
        player.machine.network.pretend(type);
        InternetChecker::checkInternetConnection();
    };
    player.press("BtnPlay");
    player.await<LoadOriginContent>("the rest is offered");
    Listener firstFile = Backload::getInstance().on(Backload::LOADING_COMPLETE, [&] {
        firstFile.stop();
        setNetwork(NetworkType::NONE);
    });
    player.press("BtnDownload");
    player.until("the network is lost", [&] { return !firstFile.listening(); });
    player.stage.wait(1);
    EXPECT_TRUE(Robot::find(*player.stage, "BtnClose")) << "nobody has to wait for a network";
    player.stage.wait(30);
    EXPECT_FALSE(hasAllLands());
    setNetwork(NetworkType::WIFI);
    player.until("all lands are there", [&] { return hasAllLands() && !player.dialogs().currentDialog(); });

    // Each visit finds another file damaged.
    for (const char* name : {"Location3", "ScreenMap", "Location3_2"}) {
        damage(*this, {name});
        player.openMap();
        player.screens().show(Start{});
        player.arrive<Start>("the player leaves the map");
        player.stage.wait(5);
    }
    player.openMap();
    EXPECT_TRUE(player.part("Point_31"));
}
