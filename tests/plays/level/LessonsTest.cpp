// A robot learns from the lessons and knows no more than they show. With FILMS=1 it learns all of them, in
// landscape and portrait, and leaves a picture of each step.
#include "platform/text/Text.h"
#include "plays/level/Veteran.h"

#include <fstream>

// Counts the gems that are drawn greyed. The view is looked up from the cell's model, and a cell
// without a gem or a gem without a view is not counted. Either an alpha below 1 or the disabled
// flag is enough. The tests expect more than 0 while a step's picture stands, and 0 once the
// lesson has let go of the board.
static long dimGems(Veteran& pupil) {
    return std::ranges::count_if(pupil.board().cells(), [&](const CellModel* cell) {
        const auto gem =
            cell->gem() ? pupil.level()->board()->view()->getEntityViewByModel(*cell->gem()) : nullptr;
        return gem && (gem->alpha() < 1 || gem->disabled);
    });
}

// What the lesson's hand or its words lie on: other words, the hero, or what the step is about.
static std::string hiddenByLesson(Veteran& pupil) {
    // All rectangles below are measured in the coordinates of this layer. Without one common space
    // the intersections would mean nothing.
    const Container* layer = pupil.system().dialogsLayer();
    std::vector<std::pair<std::string, Rect>> covers, seen;
    for (const auto& child : layer->children()) {
        const auto* view = dynamic_cast<const Container*>(child.get());
        if (view && view->find("bubble_bg")) {
            // The bubble covers with its whole frame, but only its text counts as something to be
            // read. So a hand on the frame's edge is no fault, while a hand on the words is.
            covers.emplace_back("the bubble", view->bounds(layer));
            seen.emplace_back("the bubble", view->find("txt")->bounds(layer));
        } else if (dynamic_cast<const Image*>(child.get()) && child->visible()) {
            covers.emplace_back("the hand", child->bounds(layer));
        }
    }
    // Walks down the drawing and collects its texts. It is a std::function because the lambda has
    // to call itself for the children.
    const std::function<void(const DisplayObject&)> addWords = [&](const DisplayObject& part) {
        const auto* words = dynamic_cast<const Text*>(&part);
        const auto* parts = dynamic_cast<const Container*>(&part);
        // Returning here leaves out the whole branch: children of an unseen part are unseen too,
        // and texts inside gem views are not asked for.
        if (!part.visible() || part.alpha() == 0 || dynamic_cast<const GemView*>(&part))
            return;
        if (words && !words->text().empty())
            seen.emplace_back(words->text(), words->matrixTo(layer).map(words->textBounds()));
        for (size_t i = 0; parts && i < parts->children().size(); ++i)
            addWords(*parts->children()[i]);
    };
    seen.emplace_back("the hero",
                      TutorialMask::areaOf(*pupil.partOfLevel("PersPosition.ContainerPers"), layer));
    // With a dialog open only its words count, otherwise those of the whole level screen.
    const Dialog* dialog = pupil.dialogs().currentDialog();
    addWords(dialog ? *dialog->viewObject() : *pupil.level()->viewObject());
    // The mask's objects are what the step is about. The current lesson is dereferenced here, so
    // this helper may be called only while one is running. An open dialog is left out as a thing
    // of its own, since its words have been collected already.
    for (const auto& thing : pupil.lessons().getCurrentTutorial()->mask()->objects())
        if (!dialog || thing != dialog->viewObject())
            seen.emplace_back(thing->name(), TutorialMask::areaOf(*thing, layer));
    std::string found;
    for (const auto& [cover, area] : covers)
        for (const auto& [what, place] : seen) {
            // A thing counts as hidden when more than a tenth of its own area is covered. For
            // words of 100 x 20 the limit is 200: an overlap of 20 x 10 passes, one of 21 x 10 is
            // reported. A cover is not compared with itself, or the bubble would hide its own
            // words.
            const Rect both = area.intersected(place);
            // A finger lies on the gem that it moves.
            if (cover != what && (cover != "the hand" || !what.empty()) &&
                both.width * both.height > 0.1f * place.width * place.height)
                found += cover + " hides " + what + "\n";
        }
    // An empty string means that nothing is hidden. Otherwise each line names one pair, so a
    // failed comparison with "" prints what lies on what.
    return found;
}

// Gives the middle of the first image that lies directly in the dialogs layer. Without one it
// gives an empty Point, which the tests read as "there is no hand".
static Point handOf(Veteran& pupil) {
    for (const auto& child : pupil.system().dialogsLayer()->children())
        if (dynamic_cast<const Image*>(child.get()))
            return StageForTests::middle(*child);
    return {};
}

TEST(Lessons, OnlyTheMoveThatIsShownCanBeMade) {
    Veteran pupil;
    pupil.begin(1);
    const GameFieldModel& board = pupil.board();
    const int moves = board.count();
    pupil.look("lesson_swap");
    // Neither of these swaps is the one shown, so they may cost no move and the lesson must stay
    // at step 1. The same goes for the back key, which may not open a dialog.
    pupil.swap({0, 1}, {1, 1});
    pupil.swap({4, 3}, {5, 3});
    pupil.stage->key({.back = true});
    pupil.stage.wait(1);
    EXPECT_TRUE(pupil.isResting() && !pupil.dialogs().currentDialog()) << "a lesson is not left";
    EXPECT_EQ(board.count(), moves);
    EXPECT_EQ(board.currentTutorialStep, 1);

    // A turned screen gets a new view object, so comparing with this one tells whether the screen
    // has been rebuilt.
    const auto view = pupil.level()->viewObject();
    // Two turns during the lesson leave the window standing at 768 x 1024. The screen has to
    // remember this until the lesson ends.
    pupil.turn(1200, 768);
    pupil.turn(768, 1024);
    EXPECT_TRUE(pupil.learn());
    EXPECT_EQ(board.count(), moves - 1);
    EXPECT_GT(dimGems(pupil), 0) << "a step stays as it looks until the next one comes";
    EXPECT_EQ(pupil.level()->viewObject(), view) << "the screen turns only after the lesson";
    // An x above 0 tells that a hand is there, since handOf() gives an empty Point without one.
    // The tap on that spot ends the lesson.
    pupil.until("the hand shows the goals", [&] { return handOf(pupil).x > 0; });
    pupil.stage.tap(handOf(pupil));
    pupil.stage.wait(0.1);
    EXPECT_FALSE(pupil.isLearning());
    pupil.until("the phone is turned", [&] { return pupil.level()->viewObject() != view; });
    pupil.play(1);
    // Two moves are gone: the one that was taught and the one played on the turned screen.
    EXPECT_EQ(board.count(), moves - 2);
}

TEST(Lessons, ABoosterIsTakenAimedAndUsed) {
    // Each level is paired with the id of the booster that its lesson teaches, which is looked up
    // again at the end.
    for (auto [level, booster] : {std::pair{4, "1"}, {5, "2"}, {6, "3"}}) {
        SCOPED_TRACE(level);
        Veteran pupil;
        pupil.begin(level);
        const int moves = pupil.board().count();
        for (int step = 1; step <= 3; ++step) {
            pupil.stage.wait(1); // until the points of the last move are gone
            EXPECT_EQ(hiddenByLesson(pupil), "") << step;
            // learn() stands on the left of the || and so runs in level 6 as well; only its answer
            // is not demanded there.
            EXPECT_TRUE(pupil.learn() || level == 6)
                << step; // nobody aims the lamp: its last step needs no touch
        }
        pupil.until("the lesson is over", [&] { return !pupil.isLearning(); });
        pupil.rest();
        // The three steps together cost a single move, leave one booster of the kind and leave no
        // gem greyed.
        EXPECT_EQ(dimGems(pupil), 0);
        EXPECT_EQ(pupil.board().count(), moves - 1);
        EXPECT_EQ(pupil.boosters().getBoosterByID(booster).amount(), 1);
    }
}

TEST(Lessons, ABoosterThatIsUsedUpIsNotTaught) {
    Veteran pupil;
    // The innermost braces make one record and those around it a list, so the save holds a list
    // with a single booster of amount 0.
    pupil.save({{"user_boosters", {{{"booster_id", "1"}, {"amount", 0}}}}});
    pupil.begin(4);
    // One touch is answered and then the lesson ends, where the full lesson of this level takes
    // three steps.
    EXPECT_TRUE(pupil.learn());
    pupil.until("the lesson is over", [&] { return !pupil.isLearning(); });
}

TEST(Lessons, ASkillIsChargedWithAPresentAndUsed) {
    Veteran pupil(720, 1280);
    // With every entry at 0 the skill has to be charged within the lesson.
    pupil.save({{"color_skills", {{"5", 0}, {"6", 0}, {"1", 0}, {"2", 0}, {"3", 0}, {"4", 0}}}});
    pupil.begin(3);
    const GameFieldModel& board = pupil.board();
    const int moves = board.count();
    // Steps 1, 4 and 5 are done by learn(). Step 2 is pressed by hand and step 3 passes without a
    // touch.
    for (int step = 1; step <= 5; ++step) {
        EXPECT_EQ(board.currentTutorialStep, step);
        pupil.stage.wait(0.5);
        pupil.look("lesson_charge_" + std::to_string(step));
        // A filter on the button is what makes it grey: it must be there in step 3 and gone in
        // step 4.
        if (step == 3 || step == 4)
            EXPECT_EQ(Robot::find(*pupil.stage, "BtnChargingMoney")->filter() != nullptr, step == 3)
                << "the button is grey until its turn comes";
        EXPECT_EQ(hiddenByLesson(pupil), "") << step;
        if (step == 4) {
            // Turning the window in the middle of a step moves the button, so the hand has to be
            // placed anew. A distance below 200 counts as beside it.
            pupil.turn(720, 1400);
            EXPECT_LT((handOf(pupil) - StageForTests::middle(*Robot::find(*pupil.stage, "BtnChargingMoney")))
                          .length(),
                      200)
                << "the hand stays by its button";
        }
        if (step == 2) {
            // Pressed here and not through learn(), so that the moment can be caught in which the
            // dialog has come and the hand must be gone.
            pupil.press("ItemSpell1");
            pupil.until("the dialog comes", [&] { return pupil.dialogs().currentDialog(); });
            EXPECT_EQ(handOf(pupil), Point()) << "the hand lies on the dialog";
        } else if (step != 3) { // the coins are only looked at
            EXPECT_TRUE(pupil.learn());
        }
        // The last step has no successor, so the end of the lesson counts as well as a higher
        // step.
        pupil.until("the next step", [&] { return !pupil.isLearning() || board.currentTutorialStep > step; });
    }
    EXPECT_FALSE(pupil.isLearning());
    EXPECT_EQ(board.count(), moves - 1);
    // The charge is a present: the charging button was pressed and the coins stand at 500.
    EXPECT_EQ(pupil.me().coins(), 500);
}

TEST(Lessons, ASkillIsUsedThoughAnErrorWasToldWhileItWasCharged) {
    Veteran pupil;
    pupil.save({{"color_skills", {{"5", 0}, {"6", 0}}}});
    pupil.begin(3);
    EXPECT_TRUE(pupil.learn());
    pupil.until("the skill is shown", [&] { return pupil.board().currentTutorialStep == 2; });
    pupil.press("ItemSpell1");
    pupil.until("the dialog comes", [&] { return pupil.dialogs().currentDialog(); });
    // The error comes while the dialog for charging is open. Once it is hidden, the lesson has to
    // find its way back to that dialog.
    pupil.dialogs().showConnectionErrorDialogServer();
    pupil.until("the error is told", [&] { return pupil.dialogs().checkShowing<ConnectionError>(); });
    pupil.stage.wait(1);
    pupil.dialogs().hide<ConnectionError>();
    // Makes a condition for until(). The step is captured by value because the parameter is gone
    // by the time the condition is asked.
    const auto isAt = [&](int step) {
        return [&pupil, step] { return pupil.board().currentTutorialStep == step; };
    };
    // Step 3 is not waited for, since it passes without a touch.
    pupil.until("the charge is bought next", isAt(4));
    // The answer of learn() is not checked here; the wait that follows would fail if the touch had
    // done nothing.
    pupil.learn();
    pupil.until("the skill is aimed next", isAt(5));
    pupil.learn();
    pupil.until("the lesson is over", [&] { return !pupil.isLearning(); });
}

TEST(Lessons, ASkillThatIsTaughtIsFullAndIsAimedOnlyWhereTheLessonShows) {
    Veteran pupil;
    pupil.save({{"color_skills", {{"5", 0}, {"6", 0}}}});
    // The 1s in a field mark the cells that the test touches, counted as row and column from 0:
    // [[], [9, 1]] gives (1, 1), and [[1, 9, 1]] gives (0, 0) and (0, 2). The last step is empty
    // and ends the lesson.
    pupil.addPractice({{"tutorial", Json::parse(R"([
        {"highlightHeroPanelSkill1": 1}, {"field": [[], [9, 1]]},
        {"highlightHeroPanelSkill2": 1}, {"field": [[1, 9, 1]]}, {}])")}});
    pupil.begin(Veteran::PRACTICE);
    const auto waitForStep = [&](int step) {
        pupil.until("the next step", [&] { return pupil.board().currentTutorialStep == step; });
    };
    // The gem is kept before the skill is used, because afterwards its cell may hold another one.
    const GemPtr target = pupil.cellAt({1, 1}).gemPtr();
    pupil.press("ItemSpell1");
    waitForStep(2);
    // A touch outside the shown cell must neither use up the skill nor destroy the target. The
    // skill stays ready for the right cell.
    pupil.touch({4, 4});
    EXPECT_TRUE(pupil.skills().isSkillActivated() && !target->isDestroyed());
    pupil.touch({1, 1});
    waitForStep(3);
    EXPECT_TRUE(target->isDestroyed());

    pupil.press("ItemSpell2");
    waitForStep(4);
    // The second skill is aimed with two touches, one for each 1 in the step's field.
    pupil.touch({0, 0});
    pupil.touch({0, 2});
    pupil.until("an empty step has ended the lesson", [&] { return !pupil.isLearning(); });
    // Both skills were used and no move was spent.
    EXPECT_EQ(pupil.board().count(), Veteran::MOVES);
}

TEST(Lessons, EachHeroShowsASkillThatIsChargedForTheOccasion) {
    struct Case {
        int level;
        const char* hero;
    };
    for (auto [level, hero] : {Case{14, "cat"}, {17, "girl"}, {33, "pig"}}) {
        SCOPED_TRACE(level);
        Veteran pupil;
        pupil.save({{"color_skills", {{"1", 0}, {"2", 0}, {"3", 0}, {"4", 0}, {"5", 0}, {"6", 0}}}});
        int skillsUsed = 0;
        // Subscribed before the level begins, so that no use during the lesson is missed.
        const Listener used = pupil.skills().on(HeroSkillEvent::ACTIVATION_COMPLETE, [&] { ++skillsUsed; });
        pupil.begin(level, hero);
        // The number of touches differs from lesson to lesson, so the loop runs until the lesson
        // is over and only numbers the pictures.
        for (int touches = 1; pupil.isLearning(); ++touches) {
            pupil.look("lesson_skill_" + std::to_string(level) + "_" + std::to_string(touches));
            pupil.learn();
        }
        pupil.rest();
        EXPECT_EQ(skillsUsed, 1);
        EXPECT_EQ(dimGems(pupil), 0);
        EXPECT_EQ(pupil.me().coins(), 500);
    }
}

TEST(Lessons, ASkillThatTheHeroHasNotLearntIsNotTaught) {
    Veteran pupil;
    // This is a copy: the changed levels count only once save() has written the list back.
    Json heroes = pupil.server().getOfflineSave()["heroes"];
    for (Json& hero : heroes)
        hero["level"] = 1;
    pupil.save({{"heroes", heroes}});
    pupil.begin(14);
    // Without a lesson the level must be open for play at once, so an ordinary move has to count.
    EXPECT_FALSE(pupil.isLearning());
    const int moves = pupil.board().count();
    pupil.play(1);
    EXPECT_EQ(pupil.board().count(), moves - 1);
}

struct LessonWindow {
    int width, height;
    const char* language;
};

struct EveryLesson : testing::TestWithParam<LessonWindow> {};

TEST_P(EveryLesson, CanBeLearned) {
    if (!std::getenv("FILMS"))
        GTEST_SKIP() << "only with FILMS=1";
    const auto [width, height, language] = GetParam();
    Veteran pupil(RobotSetup{.hasBackstage = false,
                             .width = width,
                             .height = height,
                             .launchParameters = {{"language", language}}});
    // The path is relative, so the program must be started from the folder that holds content.
    Json eventLevels = Json::parse(std::ifstream("content/events/mother-holle.json"));
    // The event's ids are moved up by PRACTICE, so level 3 becomes PRACTICE + 3 and does not take
    // the place of a level with a low number.
    for (Json& level : eventLevels)
        level["id"] = Veteran::PRACTICE + level["id"].get<int>();
    pupil.levels().addLevels(eventLevels);
    for (int level : pupil.levels().ids()) {
        if (!pupil.levels().getLevelById(level)->tutorial)
            continue;
        SCOPED_TRACE(level);
        // Written anew before each level, since the one before may have cost a life, raised the
        // player's level or charged a skill.
        pupil.save({{"profile", {{"level", 44}, {"life", 5}, {"max_life", 5}}},
                    {"color_skills", {{"1", 0}, {"2", 0}, {"3", 0}, {"4", 0}, {"5", 0}, {"6", 0}}}});
        pupil.begin(level);
        for (int step = 1; pupil.isLearning(); ++step) {
            pupil.stage.wait(0.5);
            pupil.look("lessons_" + std::to_string(width) + "x" + std::to_string(height) + "_" +
                       std::to_string(level) + "_" + std::to_string(step));
            // Steps are counted from 1 and the list from 0, so step 1 reads entry 0. Steps with
            // "match" are not checked for hidden things.
            if (!(*pupil.board().level().tutorial)[step - 1].contains("match"))
                EXPECT_EQ(hiddenByLesson(pupil), "") << "in step " << step;
            // A step that highlights the coins gets no touch at all. In the others an ordinary
            // move is played if learn() finds nothing to do.
            if (!(*pupil.board().level().tutorial)[step - 1].contains("highlightCoins") && !pupil.learn())
                pupil.play(1);
            pupil.until("the next step",
                        [&] { return !pupil.isLearning() || pupil.board().currentTutorialStep > step; });
        }
        // The lesson's last move may have ended the level, so a level that is gone counts as well
        // as a board that is ready.
        pupil.until("the turn is over", [&] { return !pupil.level() || pupil.canMove(); });
        pupil.game().exitGame();
        pupil.until("the lobby is there", [&] { return !pupil.level() && pupil.isResting(); });
        pupil.closeDialogs(); // a booster may have won the level
    }
    // Asked once at the end, for the errors of all the levels played in this window.
    EXPECT_EQ(pupil.errors(), "");
}

// French needs most words.
INSTANTIATE_TEST_SUITE_P(InEveryWindow, EveryLesson,
                         testing::Values(LessonWindow{600, 600, "fr"}, LessonWindow{1024, 768, "fr"},
                                         LessonWindow{1280, 720, "fr"}, LessonWindow{1560, 720, "fr"},
                                         LessonWindow{720, 1560, "fr"}, LessonWindow{768, 1024, "fr"}));
