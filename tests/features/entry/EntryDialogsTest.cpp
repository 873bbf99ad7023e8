/*
 * Opens the entry dialogs of ordinary and boss levels, presses their buttons and checks which
 * level starts, which hero goes along and what was paid. The shop is an empty dialog, so a test
 * sees that it was asked for and closes it without buying. The video tests build on the same
 * fixture and add a scripted provider, to see when a video is offered, when a slow one is given up
 * and when the reward is paid.
 */
#include "features/TestDialogs.h"

#include "features/entry/EnterToPointDialog.h"
#include "features/entry/EnterToPointEpochDialog.h"
#include "framework/dialogs/ConnectionError.h"
#include "game/VideoAdsController.h"
#include "map/MapController.h"

namespace {

// A guest at level 20: the cat and the girl are open.
struct EntryDialogsTest : testing::Test, TestDialogs {
    EntryDialogsTest() {
        systemManager.registerController(std::make_shared<MapController>(systemManager));
        dialogs().bind<EnterToPointDialog>();
        dialogs().bind<EnterToPointEpochDialog>();
        dialogs().bind<EmptyDialog<CashShop, 2>>();
        std::ifstream heroes("content/configs/hero_config.json"), shop("content/configs/mobile_shop.json");
        save(Json::parse(heroes));
        save({{"profile", {{"level", 20}, {"coins", 100}, {"life", 5}, {"max_life", 5}}},
              {"color_skills", {{"5", 135}, {"6", 270}}}});
        // Only the first entry of the file is used as the price list.
        const Json table = Json::parse(shop);
        systemManager.getController<ShopController>()->stuffShopModel().update(table.begin().value());
    }
    int coins() { return players().mePlayerModel().coins(); }
};

}

TEST_F(EntryDialogsTest, OnlyHeroesWhoAreOpenGoAlong) {
    open(EnterLevel{7});
    StageForTests::save(stage->picture(), "entry_cat");
    press("BtnLeft");
    EXPECT_EQ(heroes().getActivatedHero(), "pig") << "the last one comes before the first";
    // The pig is not open, so this press starts no level and levelShown stays at 0.
    press("BtnNext");
    EXPECT_EQ(levelShown(), 0);
    // From the last hero, one step to the right comes round to the first, and the second step
    // reaches the girl.
    press("BtnRight");
    press("BtnRight");
    EXPECT_EQ(heroes().getActivatedHero(), "girl");
    press("BtnClose");
    systemManager.languageManager()->setCurrentLanguageCode("ru");
    // Opened anew in another language: the hero chosen before must still be the chosen one.
    open(EnterLevel{7});
    stage->resizeWindow(768, 1024);
    wait(2);
    StageForTests::save(stage->picture(), "entry_girl_ru");
    EXPECT_EQ(part("ContainerLock1").alpha(), 1) << "a turned phone shows the skills again";
    press("BtnNext");
    EXPECT_EQ(heroes().getActivatedHero(), "girl") << "as at the last time";
    EXPECT_EQ(levelShown(), 7);
}

TEST_F(EntryDialogsTest, TheNewestHeroGoesAlongIntoALevelThatTeachesASkill) {
    Json lesson = level(20);
    // A tutorial step that points to a skill on the hero panel makes this level a lesson. The
    // arrows are hidden then, and the girl replaces the cat who was chosen before.
    lesson["tutorial"] = Json::parse(R"([{"highlightHeroPanelSkill1": 1}])");
    levels().addLevels(Json::array({lesson}));
    heroes().setActivatedHero("cat");
    open(EnterLevel{20});
    StageForTests::save(stage->picture(), "entry_lesson");
    EXPECT_FALSE(part("BtnLeft").visible() || part("BtnRight").visible());
    press("BtnNext");
    EXPECT_EQ(heroes().getActivatedHero(), "girl");
    EXPECT_EQ(levelShown(), 20);
}

TEST_F(EntryDialogsTest, ALevelThatTheServerHasDamagedDoesNotJustClose) {
    dialogs().bind<EmptyDialog<ConnectionError, 2>>();
    // No level 999 has been added, so there is nothing to start. The press must lead to an error
    // dialog instead of leaving the player with no dialog.
    open(EnterLevel{999});
    press("BtnNext");
    ASSERT_TRUE(dialogs().currentDialog());
    EXPECT_EQ(dialogs().currentDialog()->request().type(), TypeKey::of<ConnectionError>());
}

TEST_F(EntryDialogsTest, ALoginClosesTheEntryAndACancelledOneDoesNot) {
    systemManager.getController<MobileController>()->initialize();
    open(EnterLevel{7});
    // The cancelled login comes first, because the dialog has to survive it to be there for the
    // successful one.
    for (const auto outcome : {FacebookAnswer::CANCELLED, FacebookAnswer::DONE}) {
        facebook->outcome = outcome;
        systemManager.getController<MobileController>()->mobile().socialLogIn("fb");
        wait(1.5);
        EXPECT_EQ(dialogs().currentDialog() == nullptr, outcome == FacebookAnswer::DONE);
    }
    EXPECT_EQ(levelShown(), 0);
}

TEST_F(EntryDialogsTest, PowerAgainstABossIsPaidForBeforeTheLevelBegins) {
    open(EnterBossLevel{8});
    StageForTests::save(stage->picture(), "boss_entry");
    press("BtnStartBoss_2");
    // The second power costs 35 of the 100 coins and adds 20 score points.
    EXPECT_EQ(coins(), 65);
    EXPECT_EQ(heroes().getCountAddingScorePoints(), 20);
    EXPECT_EQ(levelShown(), 8);
}

TEST_F(EntryDialogsTest, WhoeverCannotPayForPowerGoesWithout) {
    save({{"profile", {{"level", 20}, {"coins", 5}, {"life", 5}, {"max_life", 5}}}});
    open(EnterBossLevel{8});
    // Five coins do not pay for the third power, so the shop comes and the level waits. Leaving
    // the shop without buying must not start it either.
    press("BtnStartBoss_3");
    ASSERT_EQ(dialogs().currentDialog()->request().type(), TypeKey::of<CashShop>());
    dialogs().hide<CashShop>();
    wait(1);
    EXPECT_EQ(levelShown(), 0);
    press("BtnStartBoss_Empty");
    EXPECT_EQ(levelShown(), 8);
    EXPECT_EQ(coins(), 5);
    EXPECT_EQ(heroes().getCountAddingScorePoints(), 0);
}

TEST_F(EntryDialogsTest, AVIPHasTheFirstPowerFree) {
    players().mePlayerModel().setIsVIP(true);
    open(EnterBossLevel{8});
    StageForTests::save(stage->picture(), "boss_entry_vip");
    // With a free power on offer, a VIP cannot start without one: this press has no effect.
    press("BtnStartBoss_Empty");
    EXPECT_EQ(levelShown(), 0);
    EXPECT_FALSE(part("BtnStartBoss_1.tfCountCoins").visible());
    const Point finger = StageForTests::middle(part("BtnStartBoss_1"));
    stage->touch(0, TouchPhase::BEGAN, finger);
    // The status ends while the finger is still down. The press began on a free button, so it must
    // not take coins when the finger is lifted; it only makes the price appear.
    players().mePlayerModel().setIsVIP(false);
    stage->touch(0, TouchPhase::ENDED, finger);
    EXPECT_EQ(coins(), 100) << "it was pressed when it was free";
    EXPECT_TRUE(part("BtnStartBoss_1.tfCountCoins").visible()) << "from now on it costs coins";
    players().mePlayerModel().setIsVIP(true);
    press("BtnStartBoss_1");
    EXPECT_EQ(levelShown(), 8);
    EXPECT_EQ(heroes().getCountAddingScorePoints(), HeroesController::VIP_BOSS_DAMAGE);
    EXPECT_EQ(coins(), 100);
}

// ---- Videos

namespace {

// A provider whose course the test decides: whether a video is there, whether it opens at once,
// and when and how it ends. The state is static because the factory makes the instances and the
// test holds none of them.
struct Video : RewardedVideos {
    bool supported() const override { return true; }
    bool available() const override { return isThere; }
    void show(std::function<void()> opened, std::function<void(VideoOutcome)> closed) override {
        ++shown;
        if (opens)
            opened();
        // Each call overwrites the callback of the video before. A test that wants to end an
        // earlier video must copy close first.
        close = std::move(closed);
    }
    static inline bool isThere, opens;
    static inline int shown;
    static inline std::function<void(VideoOutcome)> close;
};

struct VideoAdsTest : EntryDialogsTest {
    VideoAdsTest() {
        // The configuration and the factory must be in place before the providers are registered
        // from them.
        AppConfig::initialize({{"enable_video_ad", 1}, {"enable_video_vungle", 1}}, Json::object());
        machine.phone.services.videos = [](const std::string&) { return std::make_unique<Video>(); };
        systemManager.getController<MobileController>()
            ->mobile()
            .videoOfferManager()
            .registerConfiguredProviders();
        // Statics outlive a test, so these are set anew for each one.
        Video::isThere = Video::opens = true;
        Video::shown = 0;
        videos = std::make_unique<VideoAdsController>(systemManager);
    }
    // Registration lies age seconds before a fixed NOW, and the server time is set to the same
    // NOW, so the age does not depend on the real clock.
    void know(int64_t age, int lives = 0, int paid = 0) {
        constexpr int64_t NOW = 1'700'000'000;
        save({{"profile", {{"life", lives}, {"max_life", 5}, {"paid", paid}, {"register", NOW - age}}}});
        players().mePlayerModel().setServerTime(NOW);
    }
    void watch() {
        videos->showVideo([this] { ++rewards; });
        Video::close(VideoOutcome::WATCHED);
    }
    std::unique_ptr<VideoAdsController> videos;
    int rewards = 0;
};

}

TEST_F(VideoAdsTest, OnlyOldFriendsWhoNeverPaidAreOfferedHelp) {
    // The limits differ by one second: at exactly OLD a life is already offered, but help when out
    // of moves needs OLD + 1. A life in hand rules out BuyLife alone, a payment rules out both,
    // and the wheel depends on none of the three.
    constexpr int64_t OLD = VideoAdsController::VIDEO_ADS_TIMEOUT;
    for (auto [age, lives, paid, buyLife, outOfMoves] : {std::tuple(OLD - 1, 0, 0, false, false),
                                                         {OLD, 0, 0, true, false},
                                                         {OLD + 1, 0, 0, true, true},
                                                         {OLD + 1, 1, 0, false, true},
                                                         {OLD + 1, 0, 1, false, false}}) {
        know(age, lives, paid);
        EXPECT_EQ(videos->canShowInDialog<BuyLife>(), buyLife) << age << ' ' << lives << ' ' << paid;
        EXPECT_EQ(videos->canShowInDialog<OutOfMoves>(), outOfMoves) << age << ' ' << lives << ' ' << paid;
        EXPECT_TRUE(videos->canShowInDialog<WheelOfFortune>());
    }
    EXPECT_TRUE(videos->checkAvailableVideo());
    Video::isThere = false;
    EXPECT_FALSE(videos->checkAvailableVideo());
}

TEST_F(VideoAdsTest, OneThatNeverEndsBlocksNothingAndTheRewardComesOnlyAtTheEnd) {
    // This video opens and never ends. The next one must be shown all the same, and only the one
    // that was watched brings a reward.
    videos->showVideo([this] { ++rewards; });
    watch();
    EXPECT_EQ(rewards, 1);
    videos->showVideo([this] { ++rewards; });
    Video::close(VideoOutcome::CLOSED_EARLY);
    // The outcome of a video counts once: after it was closed early, a later WATCHED brings
    // nothing.
    Video::close(VideoOutcome::WATCHED);
    EXPECT_EQ(rewards, 1);
}

TEST_F(VideoAdsTest, OneThatOpensLateIsTheOnlyOneUntilItIsGivenUpAndStillCounts) {
    Video::opens = false;
    videos->showVideo([this] { ++rewards; });
    // Turned away, because the first video has been asked for and has not opened yet: shown stays
    // at 1.
    videos->showVideo([this] { ++rewards; });
    EXPECT_EQ(Video::shown, 1);
    // Copied now, since watch below replaces Video::close with the callback of a new video.
    const auto late = Video::close;
    wait(VideoOfferManager::START_TIMEOUT + 0.5);
    EXPECT_TRUE(logged.has("Error Show Video Offer Timeout"));
    Video::opens = true;
    watch();
    EXPECT_EQ(rewards, 1);
    // The first video was given up after the timeout but watched to its end after all, so its
    // reward is added to the one from watch: two in all.
    late(VideoOutcome::WATCHED);
    EXPECT_EQ(rewards, 2);
}

TEST_F(VideoAdsTest, OneThatOpensLateIsGivenUpWhenThePlayerGoesOn) {
    systemManager.getController<MobileController>()->initialize();
    // The order counts: the shop must be shown over the entry dialog before the third way can hide
    // it.
    const std::function<void()> waysOn[] = {
        [this] { dialogs().show(EnterLevel{7}); },
        [this] { dialogs().show(CashShop{}); }, // over the other
        [this] { dialogs().hide<CashShop>(true); },
        [this] { systemManager.getController<MobileController>()->mobile().socialLogIn("fb"); },
    };
    Video::opens = false;
    int asked = 0, givenUp = 0;
    for (const auto& goOn : waysOn) {
        // The second function is called when the video is given up. That has to happen within goOn
        // itself, as no time passes before the check, and it frees the way for the video of the
        // next round.
        videos->showVideo<OutOfMoves>([this] { ++rewards; }, [&] { ++givenUp; });
        EXPECT_EQ(Video::shown, ++asked);
        goOn();
        EXPECT_EQ(givenUp, asked);
    }
}

TEST_F(VideoAdsTest, EachAttemptAtALevelMayBeSavedOnce) {
    // One second past the limit, so that only the attempt already saved can forbid the second
    // video.
    know(VideoAdsController::VIDEO_ADS_TIMEOUT + 1);
    levels().generateGameSessionModel(7);
    GameController& game = *systemManager.getController<GameController>();
    game.startGame(7);
    wait(1);
    videos->showVideo<OutOfMoves>([] {});
    Video::close(VideoOutcome::WATCHED);
    EXPECT_FALSE(videos->canShowInDialog<OutOfMoves>());
    // A restart counts as a new attempt and may be saved again.
    game.restartGame();
    wait(1);
    EXPECT_TRUE(videos->canShowInDialog<OutOfMoves>());
}

TEST_F(EntryDialogsTest, TheSkillsAreMadeOneInEachFrameAfterTheDialogHasCome) {
    dialogs().show(EnterLevel{7});
    // Goes frame by frame, for at most ten seconds, and stops at the first frame in which the
    // dialog is shown. With open, the frames to be looked at would already be over.
    for (int frame = 0; frame < 600 && !(dialogs().currentDialog() && dialogs().currentDialog()->isShown());
         ++frame) {
        settle();
        stage->step(1.0 / 60);
    }
    const auto pictures = [&](int slot) {
        return dynamic_cast<Container&>(part("ContainerLock" + std::to_string(slot))).count();
    };
    // Slot 3 is filled last, so its count now is the measure of an empty slot.
    const int empty = pictures(3);
    // The stage steps after the checks: frame 0 expects no skill, frame 1 the one in slot 1, frame
    // 2 those in slots 1 and 2, and frame 3 all three.
    for (int frame = 0; frame <= 3; ++frame, stage->step(1.0 / 60))
        for (int slot = 1; slot <= 3; ++slot)
            EXPECT_EQ(pictures(slot) > empty, slot <= frame) << "slot " << slot << " in frame " << frame;
    wait(1);
    EXPECT_EQ(part("ContainerLock3").alpha(), 1);
}
