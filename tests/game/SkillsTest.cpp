// Heroes' skills on a board that nobody looks at.
#include "game/TestPlay.h"
#include "game/skills/CatSkills.h"
#include "game/skills/GirlSkills.h"
#include "game/skills/PigSkills.h"
#include "heroes/ResourcesModel.h"
#include "services/MobileController.h"
#include "shop/ShopController.h"

namespace {

// The '#' is a hole at row 3, column 2, and no three equal gems stand in a line, so nothing bursts
// before a skill is used. The tests rely on exact places in this picture.
struct SkillsTest : testing::Test, TestPlay {
    SkillsTest() {
        systemManager.registerController(std::make_shared<MobileController>(systemManager));
        systemManager.registerController(std::make_shared<ShopController>(systemManager));
        systemManager.registerModel(std::make_shared<ResourcesModel>(systemManager));
        systemManager.registerModel(std::make_shared<HeroesModel>(systemManager));
        systemManager.registerController(std::make_shared<HeroesController>(systemManager));
        begin("R G R B\n"
              "B R G G\n"
              "G B R R\n"
              "R G # B");
    }
    // Members still live in the body of a destructor, so whatever a running skill says while the
    // session is cleared can still be written to told.
    ~SkillsTest() override { play().clearGameSession(); }

    // Starts a skill the way the game does and writes down its news. A skill that waits to be
    // aimed says so through needToRun and is left to the touches that follow; the others are run
    // here.
    template <class Skill> std::shared_ptr<Skill> use(std::shared_ptr<Skill> skill) {
        listeners.push_back(skill->on(ISkillCommand::NEWS, [this](ISkillCommand::News news) {
            // The news's own number picks the word, so the order here must follow the enum. The
            // first word is empty and leaves no trace in told.
            static constexpr const char* WORDS[] = {"", "step ", "act ", "done ", "cancelled "};
            told += WORDS[static_cast<int>(news)];
        }));
        EXPECT_TRUE(play().runBoosterOrSkillCommand(skill));
        if (skill->needToRun())
            skill->run();
        return skill;
    }
    template <class Skill> void use() { use(std::make_shared<Skill>(playStage)); }

    CellModel& cell(int row, int column) { return *board->fieldUtils().getCellAt(row, column); }
    void press(int row, int column) { play().touch({.phase = TouchPhase::BEGAN}, &cell(row, column)); }
    void drag(int row, int column) { play().touch({.phase = TouchPhase::MOVED}, &cell(row, column)); }
    void release(int row, int column) { play().touch({.phase = TouchPhase::ENDED}, &cell(row, column)); }
    void tap(int row, int column) {
        press(row, column);
        release(row, column);
    }
    // A touch without a cell is one beside the board. It only begins, so a test that needs the
    // finger lifted must send the end itself.
    void tapBeside() { play().touch({.phase = TouchPhase::BEGAN}, nullptr); }
    // What happened, once the board waits again.
    std::string tale() {
        // Three seconds let gems fall and matches end before the checks. The count is still the 20
        // that begin() set, and told is emptied so that the next skill starts a tale of its own.
        stage.wait(3);
        EXPECT_FALSE(play().lockBoosters());
        EXPECT_EQ(board->count(), 20) << "a skill costs no move";
        return std::exchange(told, "");
    }

    HeroesController& heroes() { return *systemManager.getController<HeroesController>(); }

    std::vector<Listener> listeners;
    std::string told;
};

}

TEST_F(SkillsTest, TheCatClearsARowAndAColumn) {
    // The gems are remembered, not the cells, because new gems fall into the cells afterwards. The
    // one at (1,1) is in both lines and is listed twice.
    std::vector<GemPtr> gems;
    for (int index = 0; index < 4; ++index) {
        gems.push_back(cell(1, index).gemPtr());
        gems.push_back(cell(index, 1).gemPtr());
    }
    use<CatDestroySkillCommand>();
    tap(1, 1);
    EXPECT_EQ(tale(), "act done ");
    for (const GemPtr& gem : gems)
        EXPECT_TRUE(gem->isDestroyed());

    use<CatDestroySkillCommand>();
    tap(3, 2);
    EXPECT_EQ(told, "") << "a hole is no choice, and no way out";
    tapBeside();
    EXPECT_EQ(tale(), "cancelled ");
}

TEST_F(SkillsTest, OneThatIsAimedDoesNothingWhenItIsToldToRun) {
    // use() has already seen that this skill needs no run. A run by hand merely logs a line, and
    // the skill goes on waiting until the touch beside the board cancels it.
    use(std::make_shared<CatDestroySkillCommand>(playStage))->run();
    tapBeside();
    EXPECT_EQ(tale(), "cancelled ");
    EXPECT_TRUE(logged.has("must override executeExt"));
}

TEST_F(SkillsTest, TheCatLetsTwoGemsChangePlaces) {
    const GemPtr first = cell(0, 0).gemPtr(), second = cell(3, 3).gemPtr();
    use<CatUsefulSkillCommand>();
    tap(0, 0);
    tap(3, 3);
    EXPECT_TRUE(cell(3, 3).gemPtr() == first && cell(0, 0).gemPtr() == second);
    EXPECT_EQ(tale(), "act done ");

    // A second tap on the chosen gem gives the skill up. While hasLesson is set that tap is
    // ignored and the choice stays, so the same tap works once the lesson is over.
    use<CatUsefulSkillCommand>();
    tap(0, 0);
    playStage.hasLesson = true;
    tap(0, 0);
    EXPECT_EQ(told, "") << "a lesson doesn't let it be given up";
    playStage.hasLesson = false;
    tap(0, 0);
    EXPECT_EQ(tale(), "cancelled ");
}

TEST_F(SkillsTest, TheGirlBurstsThreeGems) {
    const GemPtr gems[] = {cell(0, 0).gemPtr(), cell(1, 2).gemPtr(), cell(3, 3).gemPtr()};
    const GemPtr spared = cell(2, 0).gemPtr();
    use<GirlDestroySkillCommand>();
    press(0, 0);
    // The gem under the lifted finger, at (2,0), must survive. The last tap below, at (2,2), is
    // one more than the three gems, and the skill still acts once.
    release(2, 0); // the finger slipped
    for (auto [row, column] : {std::pair{0, 0}, {1, 2}, {3, 3}, {2, 2}})
        tap(row, column);
    EXPECT_EQ(tale(), "step step step step act done ");
    EXPECT_FALSE(spared->isDestroyed());
    for (const GemPtr& gem : gems)
        EXPECT_TRUE(gem->isDestroyed());
}

TEST_F(SkillsTest, TheGirlMendsAHole) {
    ASSERT_FALSE(cell(3, 2).ableToContain());
    use<GirlUsefulSkillCommand>();
    tap(3, 2);
    EXPECT_EQ(tale(), "act done ");
    EXPECT_TRUE(cell(3, 2).ableToContain() && cell(3, 2).gem()) << "gems fall into it";
    // The board is whole now, so there is nothing to aim at and a tap on a plain gem ends the
    // skill.
    use<GirlUsefulSkillCommand>();
    tap(1, 1);
    EXPECT_EQ(tale(), "cancelled ") << "there is no hole left";
}

TEST_F(SkillsTest, ThePigsClearAChainOfOneColour) {
    // R at (0,0), (1,1), (2,2) and (2,3) touch one another.
    const GemPtr first = cell(0, 0).gemPtr(), last = cell(2, 2).gemPtr(), left = cell(2, 3).gemPtr();
    use<PigsDestroySkillCommand>();
    tap(0, 0);
    EXPECT_EQ(told, "") << "the first stroke only chooses a gem";
    // The stroke starts on the chosen R, crosses a G at (0,1) that doesn't join, and goes on to
    // the R at (1,1), a diagonal neighbour. Going back from (2,3) to (2,2) takes the last gem off,
    // which leaves a chain of three.
    press(0, 0);
    drag(0, 1);
    drag(1, 1);
    drag(2, 2);
    drag(2, 3);
    drag(2, 2);
    release(2, 2);
    EXPECT_EQ(tale(), "act done ");
    EXPECT_TRUE(first->isDestroyed() && last->isDestroyed());
    EXPECT_FALSE(left->isDestroyed()) << "the player went back";
}

TEST_F(SkillsTest, AChainThatLeadsNowhereIsGivenUp) {
    // A stroke that never leaves its gem, and one that goes out and returns, both end with a
    // single gem. Neither may change the board, which is compared as text.
    for (const bool comesBack : {false, true}) {
        const std::string before = toText(*board);
        use<PigsDestroySkillCommand>();
        tap(1, 1);
        tapBeside();
        EXPECT_EQ(told, "") << "once a gem is marked, a touch beside the board does nothing until it ends";
        press(1, 1);
        if (comesBack)
            drag(2, 2);
        release(1, 1);
        EXPECT_EQ(tale(), "cancelled ");
        EXPECT_EQ(toText(*board), before);
    }
}

TEST_F(SkillsTest, ATapBesideTheBoardPutsTheChainBackUnlessAnotherFingerDrawsIt) {
    use<PigsDestroySkillCommand>();
    tap(1, 1);
    press(1, 1);
    // Finger 1 is not the one that drew the chain, so neither its press nor its lift ends
    // anything.
    for (const TouchPhase phase : {TouchPhase::BEGAN, TouchPhase::ENDED})
        play().touch({.id = 1, .phase = phase}, nullptr);
    EXPECT_EQ(told, "");
    play().touch({.phase = TouchPhase::ENDED, .cancelled = true}, nullptr);
    EXPECT_EQ(told, "") << "a call takes nothing but the stroke";
    tapBeside();
    play().touch({.phase = TouchPhase::ENDED}, nullptr);
    EXPECT_EQ(tale(), "cancelled ");
}

TEST_F(SkillsTest, ThePigsFreezeTheCounterWhileThePlayerPlays) {
    // The freeze lasts two seconds: at 1.5 it still holds while boosters stay free, and at 2.5 it
    // is over. The skill says it is done when the time has run out, not when it starts.
    auto skill = use(std::make_shared<PigsUsefulSkillCommand>(playStage, 2));
    stage.wait(1.5);
    EXPECT_FALSE(play().lockBoosters());
    EXPECT_GT(board->freezeStepOrTimeCounter, 0);
    stage.wait(1);
    EXPECT_EQ(told, "act done ");
    EXPECT_EQ(board->freezeStepOrTimeCounter, 0);

    // The test still holds the skill here, so clearing the session has to lift the freeze itself
    // and can't leave that to the skill's end. The same board is then played again.
    skill = use(std::make_shared<PigsUsefulSkillCommand>(playStage, 20));
    play().clearGameSession();
    EXPECT_EQ(board->freezeStepOrTimeCounter, 0) << "whoever still holds it";
    play().runGameSession(board);
    play().startGame();
    stage.wait(1);

    skill = use(std::make_shared<PigsUsefulSkillCommand>(playStage, 20));
    // Letting go of the skill is enough as well, long before its twenty seconds are over.
    skill.reset(); // the level is left
    stage.wait(0.1);
    EXPECT_EQ(board->freezeStepOrTimeCounter, 0);
}
