// Which lessons there are, when they begin and end, and what the statistics hear of them.
#include "game/tutorial/TutorialController.h"

#include "game/TestGame.h"
#include "game/tutorial/LessonStep.h"
#include "statistics/Statistics.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

namespace {

struct TellingStatistics : StatisticsService {
    explicit TellingStatistics(std::vector<std::string>& told) : told(told) {}

    void track(const std::string& event, const Json& fields) override {
        // Other events pass unheard. The cut of 15 characters is the length of "EVENT_TUTORIAL_",
        // which leaves words such as STARTED or STEP. An event that names TUTORIAL but is shorter
        // than that would throw.
        if (event.find("TUTORIAL") != std::string::npos)
            told.push_back(event.substr(15) + " " + fields.value("tutorialType", "") +
                           std::to_string(fields.value("tutorialNumber", 0)));
    }

    std::vector<std::string>& told;
};

// A lesson that goes on by one step each time it is drawn. The first two calls are told to the
// statistics, and from the third on it reports that it is complete.
struct TwoSteps : CustomTutorial {
    explicit TwoSteps(TutorialController& lessons) : lessons(lessons) {}

    void drawTutorial() override {
        if (step == 2)
            return lessons.completeTutorial();
        // Told before the step is raised, so currentStep still answers with the step being drawn.
        lessons.trackTutorialStep();
        ++step;
    }
    int currentStep() const override { return step; }
    const char* tutorialName() const override { return "twoSteps"; }
    const char* logName() const override { return "[TwoSteps]"; }
    Location tutorialLocation() const override { return LOCATION_LEVEL; }

    TutorialController& lessons;
    int step = 0;
};

struct TutorialTest : testing::Test, TestGame {
    TutorialTest() {
        systemManager.registerController(std::make_shared<TutorialController>(systemManager));
        server->authorize("no", "", [](const Json&) {});
        Statistics::addService(std::make_shared<TellingStatistics>(told));
    }

    static Json lesson(int id, Json steps) {
        Json record = level(id);
        record["tutorial"] = std::move(steps);
        return record;
    }
    TutorialController& lessons() { return *systemManager.getController<TutorialController>(); }
    // Makes a new session for the level on each call, so it must not be used where a test needs
    // the current session to last.
    bool teaches(int level) { return lessons().hasFieldTutorial(*levels().generateGameSessionModel(level)); }

    std::vector<std::string> told;
};

}

TEST_F(TutorialTest, AWonLevelTeachesAgainOnlyWhenTheServerSaysSo) {
    readLevels(Json::array({lesson(1, {{{"match", 1}}}), lesson(2, Json::array()), level(3)}));
    EXPECT_TRUE(teaches(1));
    EXPECT_FALSE(teaches(2)) << "no steps";
    EXPECT_FALSE(teaches(3)) << "no lesson";
    levels().setPassedLevelVOVec({{{"level", 1}, {"score", 100}}});
    EXPECT_FALSE(teaches(1));
    // The values are sent one after another to the same player, whose level 1 is won. The null
    // comes after a 1 and lessons are still replayed; texts count like numbers, so "0" stops them
    // and "1" brings them back.
    for (auto [value, isReplayed] :
         {std::pair{Json(1), true}, {Json(), true}, {Json("0"), false}, {Json("1"), true}}) {
        connection().dispatchSections({{"tutor", value}});
        EXPECT_EQ(teaches(1), isReplayed) << value;
    }
}

TEST_F(TutorialTest, TheFirstSkillOfALessonIsTheOneItTeaches) {
    // Level 1's first step highlights nothing and is passed over. In level 2 the last step
    // highlights both skills, and the first skill wins. Level 3 highlights none, which gives no
    // value.
    readLevels(Json::array({lesson(1, {{{"text", "a"}}, {{"highlightHeroPanelSkill2", 1}}}),
                            lesson(2, {{{"highlightHeroPanelSkill1", 0}},
                                       {{"highlightHeroPanelSkill1", 1}, {"highlightHeroPanelSkill2", 1}}}),
                            lesson(3, {{{"match", 1}}})}));
    // This session stands for a level in play. Asking about the lessons of other levels must not
    // put another session in its place.
    const auto playing = levels().generateGameSessionModel(3);
    EXPECT_EQ(lessons().hasTutorialForSkillByLevel(1), HeroTypes::USEFUL_SKILL);
    EXPECT_EQ(lessons().hasTutorialForSkillByLevel(2), HeroTypes::DESTROY_SKILL);
    EXPECT_EQ(lessons().hasTutorialForSkillByLevel(3), std::nullopt);
    EXPECT_EQ(levels().gameSessionFieldModel(), playing) << "the level goes on";
}

TEST_F(TutorialTest, OneLessonGoesOnAtATime) {
    // Asking for a lesson before there is one is remembered, so createTutorial draws the first
    // step at once and the step is already 1.
    connection().dispatchSections({{"profile", {{"level", 7}}}});
    EXPECT_TRUE(lessons().activateTutorial()) << "it begins as soon as there is one";
    const auto lesson = std::make_shared<TwoSteps>(lessons());
    lessons().createTutorial(lesson);
    EXPECT_EQ(lesson->step, 1);
    EXPECT_FALSE(lessons().activateTutorial());
    // The lesson that comes second is dropped, and the one under way keeps its step.
    lessons().createTutorial(std::make_shared<TwoSteps>(lessons()));
    EXPECT_EQ(lessons().getCurrentTutorial(), lesson.get());

    int ends = 0;
    // The lesson is destroyed while its own drawTutorial is still on the stack. The test's pointer
    // keeps the object alive until that call returns.
    const Listener end = lessons().on(TutorialController::COMPLETE_TUTORIAL, [&] {
        ++ends;
        lessons().destroyTutorial(true);
    });
    // The first call draws the second step and the next one completes the lesson. That makes two
    // STEP lines between STARTED and COMPLETED.
    lesson->drawTutorial();
    lesson->drawTutorial();
    EXPECT_EQ(ends, 1);
    EXPECT_FALSE(lessons().hasAnyTutorial());
    EXPECT_THAT(told, ElementsAre("STARTED LEVEL71", "STEP LEVEL71", "STEP LEVEL71", "COMPLETED LEVEL71"));

    told.clear();
    // The other order works too: a lesson that is already there waits until activateTutorial
    // starts it. Destroying it halfway sends no COMPLETED.
    lessons().createTutorial(std::make_shared<TwoSteps>(lessons()));
    EXPECT_TRUE(lessons().activateTutorial());
    lessons().destroyTutorial(); // the player left the level
    EXPECT_THAT(told, ElementsAre("STARTED LEVEL71", "STEP LEVEL71"));
}

TEST_F(TutorialTest, AWrongLessonIsNone) {
    Json file = Json::array({lesson(1, Json::parse(R"([{"field": [[9, 3]]}])"))});
    // Level ids follow the size of the file, so these five get 2 to 6. They are wrong in turn by a
    // column outside the board, a place with one number, a field that is no list, a step that is
    // no object, and steps that are no list.
    for (const char* wrong :
         {R"([{"arrow": [[0, 9]]}])", R"([{"arrow": [[0]]}])", R"([{"field": 7}])", R"([3])", "7"})
        file.push_back(lesson(static_cast<int>(file.size()) + 1, Json::parse(wrong)));
    readLevels(file);
    for (int level = 2; level <= 6; ++level)
        EXPECT_TRUE(LessonStep::readAll(*levels().generateGameSessionModel(level)).empty()) << level;
    const auto steps = LessonStep::readAll(*levels().generateGameSessionModel(1));
    ASSERT_EQ(steps.size(), 1);
    // The field has one row, [9, 3]. The 9 is no known mark and reads as none, the 3 is a
    // clickable cell with a hint, and row 2 isn't given, so it has no mark either.
    EXPECT_EQ(steps[0].markAt({0, 0}), LessonStep::NO_MARK);
    EXPECT_EQ(steps[0].markAt({0, 1}), LessonStep::CLICKABLE_WITH_HINT);
    EXPECT_EQ(steps[0].markAt({2, 1}), LessonStep::NO_MARK);
}

TEST_F(TutorialTest, TheMaskLetsTouchesThroughItsHoles) {
    // Later children lie above earlier ones, so the mask has to be added last. The point (350,
    // 225) is the middle of the thing, and the other points lie outside it.
    Container& layer = *systemManager.screensLayer();
    const auto below = std::make_shared<Quad>(1024.0f, 768.0f, 0xffffff),
               thing = std::make_shared<Quad>(100.0f, 50.0f, 0xff0000);
    thing->setPosition({300, 200});
    layer.add(below);
    layer.add(thing);
    const auto mask =
        std::make_shared<TutorialMask>(layer, TutorialMask::Objects{thing}, TutorialMask::DARKNESS);
    layer.add(mask);
    EXPECT_EQ(stage->hitTest({350, 225}), thing);
    EXPECT_EQ(stage->hitTest({100, 225}), mask);
    stage.expectPicture("a mask with a hole",
                        {{{350, 225}, 0xff0000}, {{100, 225}, 0x7f7188}, {{1000, 700}, 0x7f7188}});
    // A closed mask has no hole any more: it takes even the touch that went through to the thing
    // before.
    mask->close();
    EXPECT_EQ(stage->hitTest({350, 225}), mask);
}
