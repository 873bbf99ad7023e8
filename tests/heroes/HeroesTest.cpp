/*
 * Follows heroes and their skills from the server's records to what the player may do with them.
 * Most tests write sections into a guest's offline save with tell(), choose a hero, act through
 * the controllers, and then read the models, the save, the dialogs or the events. Charges have two
 * homes: the save, and the level being played, whose own charges hold until it ends. The tests
 * without a fixture check the names, the shipped levels and the charges by themselves.
 */
#include "heroes/SkillsController.h"

#include "core/LoggedLines.h"
#include "framework/TestFramework.h"
#include "heroes/ResourcesModel.h"
#include "match3/board/level/TextBoard.h"
#include "match3/match/GemCombinationModel.h"
#include "match3/turn/Game.h"
#include "player/DialogRequests.h"
#include "player/PlayerController.h"
#include "server/offline/MobileServerManager.h"
#include "services/MobileController.h"
#include "shop/ShopController.h"
#include "statistics/Statistics.h"

#include <filesystem>
#include <fstream>

using namespace HeroTypes;

namespace {

// Needs no more than the "Plain" view that the fixture adds, so a test can see that the dialog is
// up and read its arguments.
struct LevelUpDialog : DialogFor<HeroLevelUp> {
    LevelUpDialog() { setViewClassName("Plain"); }
};
// Does nothing to the board.
struct QuietSkill : ISkillCommand {
    // A test calls this to end the skill when it likes. The news goes out before the command
    // completes, just as it does on a cancel.
    void finish() {
        say(News::DONE);
        commandComplete();
    }
    void cancelInternal() override {
        say(News::CANCELLED);
        commandComplete();
    }
    bool isTouchOnBooster(Point) const override { return false; }
};

struct Games : GamesNetwork {
    bool signedIn() const override { return true; }
    // A set, so an achievement reported twice appears once.
    void unlockAchievement(const std::string& id, double) override { unlocked.insert(id); }
    std::set<std::string> unlocked;
};

struct Told : StatisticsService {
    void track(const std::string& event, const Json& fields) override {
        text += event + " " + fields.value("featureID", "") + " ";
    }
    std::string text;
};

// A guest at level 20: the cat and the girl are open.
struct HeroesTest : testing::Test, TestFramework {
    HeroesTest() {
        addPack("Plain", R"({"w": 100, "h": 100, "c": []})");
        dialogs().bind<LevelUpDialog>();
        dialogs().bind<EmptyDialog<CashShop>>();
        // The phone's services own the object; games is a plain pointer for looking into it and is
        // valid as long as they keep it.
        machine.phone.services.games.reset(games = new Games);
        MobileConfigVO config;
        // Each achievement's id is its own key, so the tests can compare readable names. The
        // configuration must be filled before the server is made from it.
        for (const char* key : {"CAT_LEVEL_2", "GIRL_LEVEL_2", "GIRL_LEVEL_3"})
            config.achievements[key] = key;
        server = std::make_shared<MobileServerManager>(config);
        systemManager.registerController(server);
        systemManager.registerController(std::make_shared<ServerConnection>(server));
        systemManager.registerController(std::make_shared<PlayerController>(systemManager));
        systemManager.registerController(std::make_shared<MobileController>(systemManager));
        systemManager.registerController(std::make_shared<ShopController>(systemManager));
        systemManager.registerController(std::make_shared<TQSwapGamePlayController>(systemManager.clock()));
        systemManager.registerModel(std::make_shared<ResourcesModel>(systemManager));
        systemManager.registerModel(std::make_shared<HeroesModel>(systemManager));
        systemManager.registerController(std::make_shared<HeroesController>(systemManager));
        systemManager.registerController(std::make_shared<SkillsController>(systemManager));
        // The order matters, since tests reach into the list by place: the pigs are at 0, the girl
        // at 1 and the cat at 2. The last two numbers are the price of level 2, in the hero's own
        // resource and in resource 6.
        for (auto [id, level, minLevel, own, viral] :
             {std::array{1, 1, 31, 25, 15}, {2, 3, 16, 12, 7}, {3, 1, 2, 5, 1}})
            known["heroes"].push_back(hero(id, level, minLevel, own, viral));
        known["profile"] = {{"level", 20}, {"coins", 100}};
        // The cat can pay exactly once: 5 of resource 3 and 1 of resource 6. The pigs have 30 of
        // the 25 they need, but 1 instead of 15 of resource 6.
        known["resources"] = {{"1", 30}, {"2", 0}, {"3", "5"}, {"6", 1}};
        known["color_skills"] = {{"5", 268}, {"6", "270"}};
        tell(known);
    }

    // As servers write them: the skills in any order, numbers as texts.
    static Json hero(int id, int level, int minLevel, int own, int viral) {
        auto text = [](int number) { return std::to_string(number); };
        Json active, cost = {{text(id), own}, {"6", viral}};
        // Hero n has the skills 2n - 1 and 2n, the first being DESTROY_SKILL. The cat, hero 3, has
        // 5 and 6, and the charges in "color_skills" go by the same numbers.
        for (int skill : {2 * id, 2 * id - 1})
            active[text(skill)] = {{"price", 29}, {"cooldown", text(skill)}, {"count", "270"}};
        return {{"id", text(id)},
                {"level", text(level)},
                {"min_level", text(minLevel)},
                {"skills", {{"passive", id}, {"active", active}}},
                {"resources", {{"2", cost}, {"3", {{text(id), 130}, {"6", 60}}}}}};
    }
    // Goes through the save, so the models learn of it as from a real answer. A section that is
    // left out stays as it was; one that is given takes the place of the old one.
    void tell(const Json& sections) { server->saveOfflineSave(sections); }
    const Json& save() { return server->getOfflineSave(); }

    HeroesController& heroes() { return *systemManager.getController<HeroesController>(); }
    SkillsController& skills() { return *systemManager.getController<SkillsController>(); }
    HeroesModel& model() { return heroes().modelHeroes(); }
    int resource(int id) { return systemManager.getModel<ResourcesModel>()->getResourcesById(id)->count; }

    Json known;
    std::shared_ptr<MobileServerManager> server;
    Games* games;
};

}

TEST_F(HeroesTest, OpenWithThePlayersLevelAndLendTheirPassiveSkillAtTheLast) {
    // A hero opens one level after the limit: the fixture's cat has min_level 2 and comes at 3,
    // and the girl has 16 and comes at 17. The cases at 2 and 16 stand just before such a step.
    struct {
        int playerLevel;
        const char* latest;
        bool cat, girl, pigs;
    } const cases[] = {{2, "", false, false, false},
                       {3, "cat", true, false, false},
                       {16, "cat", true, false, false},
                       {17, "girl", true, true, false},
                       {32, "pig", true, true, true}};
    std::ifstream shipped("content/configs/hero_config.json");
    tell(Json::parse(shipped));
    for (const auto& expected : cases) {
        tell({{"profile", {{"level", expected.playerLevel}}}});
        EXPECT_STREQ(getName(model().latestHeroID()), expected.latest);
        EXPECT_EQ(heroes().getAvailabilityHero(CAT_NAME), expected.cat);
        EXPECT_EQ(heroes().getAvailabilityHero(GIRL_NAME), expected.girl);
        EXPECT_EQ(heroes().getAvailabilityHero(PIG_NAME), expected.pigs);
        EXPECT_FALSE(heroes().getAvailabilityHero(BURATINO_NAME));
    }
    tell(known);
    heroes().setExtraBossDamage(5);
    heroes().setActivatedHero(GIRL_NAME);
    // The 2 is the girl's passive value, which hero() sets to her id, and she may lend it because
    // she is at level 3. The 5 is the extra boss damage, which holds for the cat as well.
    EXPECT_EQ(heroes().getCountAddingLinearElements(), 2);
    EXPECT_EQ(heroes().getCountAddingScorePoints(), 5);
    GameScoreController score;
    const auto board = boardFromText("R R G\nG Y Y");
    heroes().helpLevel(*board, score);
    const std::string gems = toText(*board);
    EXPECT_EQ(std::ranges::count_if(gems, [](char sign) { return sign == '-' || sign == '|'; }), 1) << gems;
    heroes().setActivatedHero(CAT_NAME); // has not come so far
    EXPECT_EQ(heroes().getCountAddingScorePoints(), 5);
    EXPECT_EQ(heroes().getCountAddingLinearElements(), 0);
}

TEST(HeroTypes, KnowHeroesByNameOrNumberAndSkillsByTheirKind) {
    EXPECT_TRUE(hasNameOrID(3) && hasNameOrID("3") && hasNameOrID("girl"));
    // Names are compared letter by letter, so "Cat" is nobody. Buratino has a name constant but
    // isn't a hero one can choose.
    EXPECT_FALSE(hasNameOrID(4) || hasNameOrID("Cat") || hasNameOrID("buratino") || hasNameOrID(""));
    for (const SkillKind kind : SKILL_KINDS)
        EXPECT_EQ(getSkillIdByName(getSkillNameById(kind)), kind);
    EXPECT_EQ(getSkillIdByName(""), DESTROY_SKILL);
}

// Nobody could charge it otherwise, and a hero who has just joined has no other.
TEST(HeroTypes, EachLevelHasTheColourForTheFirstSkillOfTheHeroWhoJoinedLast) {
    std::map<int, const Hero*> joining; // by the level
    const Json config = Json::parse(std::ifstream("content/configs/hero_config.json"));
    for (const Json& hero : config["heroes"])
        joining[ObjectUtil::integer(hero, "min_level")] = find(ObjectUtil::integer(hero, "id"));
    for (const auto& file : std::filesystem::directory_iterator("content/levels")) {
        const Json level = Json::parse(std::ifstream(file.path()));
        // The first hero who joins after this level; the one before is the last who has joined.
        // With limits 2, 16 and 31, level 20 finds 31 and steps back to 16, the girl. Level 1
        // finds the first entry, has nobody before it and is skipped.
        const auto next = joining.upper_bound(level["id"]);
        if (next == joining.begin() ||
            level["id"] >= 10000) // a secret path is open to whoever comes later, too
            continue;
        const Hero& hero = *std::prev(next)->second;
        EXPECT_GT(level["chances"][hero.destroySkill.color], 0) << file.path() << " " << hero.name;
    }
}

TEST_F(HeroesTest, CountsMayComeAsTextsAndReplaceAllEarlierOnes) {
    // Resource 3 and the charge of skill 6 are missing here and so are gone. Once a list has come,
    // a charge that isn't in it counts as 0, not as unknown.
    tell({{"resources", {{"1", "25"}, {"6", 2}}}, {"color_skills", {{"5", "7"}}}});
    EXPECT_EQ(systemManager.getModel<ResourcesModel>()->getAllResourcesToString(),
              "[id:1 count:25][id:6 count:2]");
    EXPECT_EQ(model().colorSkills().of(5), 7);
    EXPECT_EQ(model().colorSkills().of(6), 0);
}

// What the server repeats while a level is played is older than the level. Its answer to the start may be
// late.
TEST(SkillCharges, OfTheHeroWhoPlaysChangeWithTheLevelAlone) {
    constexpr int PLAYED[] = {5, 6}, FULL = 270;
    SkillCharges charges;
    // Before the server has told anything a charge is unknown, which is not the same as 0.
    EXPECT_EQ(charges.of(5), std::nullopt);
    charges.tell({{1, 8}, {5, 20}});
    // From here on 5 and 6 belong to the level. The next tell() changes skill 1 but not these two,
    // and 6, which was never told, starts at 0.
    charges.beginLevel(PLAYED);
    charges.set(5, 50);
    charges.tell({{1, 9}, {5, 100}, {6, 100}});
    EXPECT_EQ(charges.of(1), 9);
    EXPECT_EQ(charges.of(5), 50);
    EXPECT_EQ(charges.of(6), 0);
    // The level began with 20, but the right start was 100. The difference of 80 is added to the
    // 50 of now, which gives 130, so what was earned meanwhile isn't lost.
    charges.correctStart(5, 100, FULL);
    EXPECT_EQ(charges.of(5), 130);
    // The start moves from 100 to 260, and 130 + 160 would be 290. The charge stops at the full
    // 270.
    charges.correctStart(5, 260, FULL);
    EXPECT_EQ(charges.of(5), FULL);
    // Ending the level keeps its charge as the known one, and the server may change it again.
    charges.endLevel();
    EXPECT_EQ(charges.of(5), FULL);
    charges.tell({{5, 3}});
    EXPECT_EQ(charges.of(5), 3);
    charges.beginLevel(PLAYED);
    charges.set(5, 4);
    // Unlike endLevel, this throws the level's charge of 4 away and goes back to the 3 that the
    // server told last.
    charges.forgetLevel(); // another player has come
    EXPECT_EQ(charges.of(5), 3);
}

TEST_F(HeroesTest, AGapInTheListCostsNoOtherHero) {
    tell({{"heroes", Json::array({nullptr, hero(CAT_ID, 2, 2, 5, 1)})}});
    EXPECT_EQ(heroes().getHeroByName(CAT_NAME)->level, 2);
}

// What is missing can be had by nobody; what is wrong changes nothing.
TEST_F(HeroesTest, IncompleteRecordsGiveNothingAway) {
    // A missing limit or price becomes 9999, which puts the hero and her skills out of reach,
    // while a missing level becomes 1. The empty record in the middle stops nothing.
    tell({{"heroes",
           {{{"id", 3}}, Json::object(), {{"id", 2}, {"skills", {{"active", {{"3", Json::object()}}}}}}}}});
    const HeroDataVO& bare = *model().getHeroByID(CAT_ID);
    EXPECT_EQ(bare.toString(), "[ id:3 level: 1 min_level_user: 9999 up2: 0:9999 up3: 0:9999 passive: 0 "
                               "active_1: 9999:9999 active_2: 9999:9999]");
    EXPECT_EQ(model().getHeroByID(GIRL_ID)->usefulSkill.count, 0);
    heroes().setActivatedHero(GIRL_NAME);
    // The girl's second skill has no record and so a count of 0. Any charge would reach that, so a
    // count of 0 has to mean that the skill can't be used.
    EXPECT_TRUE(skills().cantUseSkill(USEFUL_SKILL));
    LoggedLines log;
    // A wrong id refuses the whole list and is logged with its place; the heroes known before
    // stay.
    tell({{"heroes", {{{"id", "cat"}}}}});
    EXPECT_TRUE(log.has("heroes: [0].id: expected a whole number, found a text"));
    EXPECT_EQ(model().heroesDataVO()->size(), 3u);
    EXPECT_EQ(model().getHeroByID(4), nullptr);
}

TEST_F(HeroesTest, ANewLevelCostsResourcesAndIsCelebrated) {
    int answers = 0;
    // The result says whether the request was sent at all; the answer is counted apart. The
    // refusals for the girl and Buratino therefore add nothing to answers.
    auto levelUp = [&](const char* name) { return heroes().levelUpHero(name, [&](bool) { ++answers; }); };
    EXPECT_FALSE(levelUp(GIRL_NAME)) << "at the last level";
    EXPECT_FALSE(levelUp(BURATINO_NAME));
    EXPECT_TRUE(levelUp(CAT_NAME));
    EXPECT_EQ(model().getHeroByID(CAT_ID)->level, 2);
    EXPECT_EQ(resource(3), 0);
    EXPECT_EQ(resource(6), 0);
    EXPECT_FALSE(levelUp(CAT_NAME)) << "nothing is left";
    EXPECT_EQ(answers, 1);
    // The girl's two are here although she gained no level in this test: levels that a hero
    // already has are reported as well.
    EXPECT_EQ(games->unlocked, (std::set<std::string>{"CAT_LEVEL_2", "GIRL_LEVEL_2", "GIRL_LEVEL_3"}));
    const auto& shown = dialogs().currentDialog()->request().arguments<HeroLevelUp>();
    EXPECT_EQ(shown.heroID, CAT_ID);
    EXPECT_EQ(shown.heroLevel, 2);
    EXPECT_TRUE(shown.showSkillsDialog);

    // The pigs have what is their own, but nothing from friends.
    dialogs().hide<HeroLevelUp>(true);
    // The hero's own resource is enough, so the request goes out and is answered, but the server
    // finds too little of resource 6. Nothing is paid, the level stays and no dialog comes.
    EXPECT_TRUE(levelUp(PIG_NAME));
    EXPECT_EQ(answers, 2);
    EXPECT_EQ(resource(1), 30);
    EXPECT_EQ(save()["heroes"][0]["level"], "1");
    EXPECT_FALSE(dialogs().checkShowing<HeroLevelUp>());
}

TEST_F(HeroesTest, AHeroIsPresentedWhenTheNewLevelOpensIt) {
    const auto statistics = std::make_shared<Told>();
    Statistics::addService(statistics);
    // The girl opens at 17. At 16 she isn't there yet, and at 18 she has been there for a while,
    // so neither is a moment to present her. 17 comes last so that the dialog is still up for the
    // checks below.
    for (int level : {16, 18, 17}) {
        tell({{"profile", {{"level", level}}}});
        heroes().checkForOpenedHero();
        EXPECT_EQ(dialogs().checkShowing<HeroLevelUp>(), level == 17);
    }
    EXPECT_EQ(dialogs().currentDialog()->request().arguments<HeroLevelUp>().heroID, GIRL_ID);
    EXPECT_EQ(statistics->text, "EVENT_FEATURE_UNLOCKED HERO_2 EVENT_FEATURE_UNLOCKED SKILL_GIRL_3 ");
}

TEST_F(HeroesTest, MatchedGemsChargeTheSkillsOfTheirColours) {
    const auto board = boardFromText("Y Y Y V V V R R");
    const GemCombinationModel match(GemCombinationType::MATCH_3LINE, board->fieldUtils().getCurrentGemsList(),
                                    false);
    std::string told;
    Listener listener =
        skills().on(HeroSkillEvent::INCREMENT_ACTIVE_SKILL, [&](const HeroSkillIncrement& more) {
            // Written as skill:type+count, so "1:2+3 " means that the first skill got 3 from gems
            // of type 2.
            for (auto& [skill, gems] : more.incrementData)
                for (auto [type, count] : gems)
                    told += std::to_string(skill) + ":" + std::to_string(type) + "+" + std::to_string(count) +
                            " ";
        });
    auto charge = [&] {
        skills().chargeCurrentHeroSkill(match);
        return std::exchange(told, "");
    };
    EXPECT_EQ(charge(), "") << "nobody is there to be charged";
    heroes().setActivatedHero(CAT_NAME);
    // The charges must be told before beginLevel, which takes them over as the level's start: 0
    // for skill 5 and 268 for skill 6.
    tell({{"color_skills", {{"5", "0"}, {"6", 268}}}});
    skills().beginLevel();
    EXPECT_EQ(charge(), "1:2+3 ") << "a cat of the first level has one skill";
    // This also repeats the old charges of 268 and 270 in the middle of the level, and they must
    // not get through. Skill 5 ends at 9, three matches of 3, and skill 6 goes from 268 by 2 to
    // 270, where it is full.
    known["heroes"][2]["level"] = 2;
    tell(known);
    EXPECT_EQ(charge(), "1:2+3 2:5+2 ");
    EXPECT_EQ(charge(), "1:2+3 ") << "the other is full";
    EXPECT_EQ(skills().getCurrentHeroActiveSkillsValues(), (std::map<int, int>{{5, 9}, {6, 270}}));
    // Another hero has charges of her own.
    heroes().setActivatedHero(GIRL_NAME);
    // The server's list had no entry for her skills, so both are known to be 0.
    EXPECT_EQ(skills().getCurrentHeroActiveSkillsValues(), (std::map<int, int>{{3, 0}, {4, 0}}));
}

// The server keeps whatever it is told at a level's end.
TEST_F(HeroesTest, AChargeThatIsUnknownIsNotToldAsNone) {
    model().colorSkills() = {};
    heroes().setActivatedHero(CAT_NAME);
    skills().beginLevel();
    // Left out of the map instead of being listed as 0, since a 0 sent at the end would wipe out a
    // charge that the server still has.
    EXPECT_TRUE(skills().getCurrentHeroActiveSkillsValues().empty());
    skills().setCurrentHeroActiveSkillsCount(DESTROY_SKILL, 270); // it was bought
    EXPECT_EQ(skills().getCurrentHeroActiveSkillsValues().at(5), 270);
}

TEST_F(HeroesTest, AChargedSkillIsFiredOnceAndACancelledOneKeepsItsCharge) {
    TQSwapGamePlayController& play = *systemManager.getController<TQSwapGamePlayController>();
    auto field =
        std::make_shared<GameFieldModel>(std::make_shared<FieldEditorVO>(plainLevel()), BoardContext(1));
    field->addCellEntityModelGenerator();
    play.runGameSession(field);
    play.startGame();
    std::shared_ptr<QuietSkill> skill;
    // The name is the hero's name and the number of the skill. The maker runs at each start, so
    // skill points to the newest one, which the test can then finish.
    play.addBoosterType("cat_1", [&] { return skill = std::make_shared<QuietSkill>(); });
    std::string told;
    std::vector<Listener> listeners;
    for (auto& event : {HeroSkillEvent::ACTIVATION_START, HeroSkillEvent::ACTIVATION_COMPLETE,
                        HeroSkillEvent::ACTIVATION_CANCEL})
        listeners.push_back(skills().on(event, [&told, event](const HeroSkillUse& use) {
            // Cuts the 15 characters that the three event names begin with and leaves Start,
            // Complete or Cancel.
            told += std::string(event.name + 15) + ":" + use.name + std::to_string(use.skill) + " ";
        }));
    // Until the board waits for a move.
    auto fire = [&] {
        stage.wait(2);
        // Works like the button: a press cancels the skill that is active, and otherwise starts
        // one. That is why the same call gives Start and Cancel by turns.
        if (!skills().cancelCurrentActiveSkill())
            skills().activateSkill(DESTROY_SKILL);
        return std::exchange(told, "");
    };
    heroes().setActivatedHero(CAT_NAME);
    skills().setCurrentHeroActiveSkillsCount(DESTROY_SKILL, 269);
    EXPECT_EQ(fire(), "");
    // More than the full 270 is kept. A cancelled use costs nothing, so the skill starts again
    // without a new charge, and the finished one leaves 300 - 270 = 30.
    skills().setCurrentHeroActiveSkillsCount(DESTROY_SKILL, 300);
    EXPECT_EQ(fire(), "Start:cat1 ");
    EXPECT_EQ(fire(), "Cancel:cat1 ");
    EXPECT_EQ(fire(), "Start:cat1 ");
    // Clearing the play drops the waiting skill without a Cancel being told. The next press must
    // start it anew, so it may no longer count as active, and its charge must still be there.
    play.clear(); // the phone is turned
    play.startGame();
    EXPECT_EQ(fire(), "Start:cat1 ");
    skill->finish();
    EXPECT_EQ(told, "Complete:cat1 ");
    EXPECT_FALSE(skills().isSkillActivated());
    EXPECT_EQ(skills().currentHeroActiveSkillsCount(DESTROY_SKILL), 30);
    EXPECT_EQ(save()["color_skills"]["5"], 268) << "the server hears of it at the level's end";
    // Exactly full, so this use leaves 0, and that is saved without waiting for the end of the
    // level. The 30 left before was not.
    skills().setCurrentHeroActiveSkillsCount(DESTROY_SKILL, 270);
    told.clear();
    EXPECT_EQ(fire(), "Start:cat1 ");
    skill->finish();
    EXPECT_EQ(save()["color_skills"]["5"], 0) << "an empty skill is empty at once";
    play.clearGameSession();
}

TEST_F(HeroesTest, AChargeIsBoughtWithCoinsAndGivenInTheLesson) {
    // The charge is an ordinary item of the shop, found by the skill's name. It costs 29, so 71 of
    // the 100 coins remain.
    tell({{"shop_items", {{{"id", 5}, {"type", "skills"}, {"name", "cat_1"}, {"price", 29}}}}});
    heroes().setActivatedHero(CAT_NAME);
    skills().beginLevel();
    int updates = 0;
    Listener listener = skills().on(HeroSkillEvent::UPDATE_COUNT_ACTIVE_SKILL, [&] { ++updates; });
    skills().activateSkillInCredit(DESTROY_SKILL);
    EXPECT_FALSE(skills().cantUseSkill(DESTROY_SKILL));
    EXPECT_EQ(save()["profile"]["coins"], 71);
    EXPECT_EQ(updates, 1);

    skills().setCurrentHeroActiveSkillsCount(DESTROY_SKILL, 1);
    tell({{"profile", {{"level", 20}, {"coins", 0}}}});
    // Without coins the cash shop opens and the charge stays at 1. Closing the shop doesn't give
    // the skill either.
    skills().activateSkillInCredit(DESTROY_SKILL);
    EXPECT_TRUE(dialogs().checkShowing<CashShop>());
    dialogs().hide<CashShop>(true);
    EXPECT_TRUE(skills().cantUseSkill(DESTROY_SKILL));
    // With true the charge is given without payment, though the player still has no coins.
    skills().activateSkillInCredit(DESTROY_SKILL, true);
    EXPECT_FALSE(skills().cantUseSkill(DESTROY_SKILL));
}
