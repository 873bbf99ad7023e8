/*
 * Feeds level records to FieldEditorVO::parse and checks what is taken, what is rewritten and what
 * is refused with a message that names the culprit. Most cases start from one plain level: with()
 * changes a single value in a fresh copy, and refusalOf() turns the parser's answer into a text to
 * compare. Some tests go on to build a GameFieldModel, because features and gem marks have to
 * arrive on the board's cells too. The catalogue tests start from the text of a whole file and ask
 * for levels by id, while a reporter collects the refusals.
 */
#include "match3/board/GameFieldModel.h"
#include "match3/board/level/LevelCatalogue.h"
#include "platform/basics/Json.h"
#include "platform/basics/Report.h"
#include "tools/TestMachine.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <nlohmann/json.hpp>

using testing::HasSubstr;

namespace {

// Two rows of three random gems, one goal.
Json plainLevel() {
    // "cells" and "entities" have to keep the same shape of two rows by three: the refusal test
    // changes one of them alone and expects an error.
    return Json::parse(R"({
        "id": 7, "levelType": 0, "count": 20, "scoreTargets": [100, 200, 300],
        "chances": [1, 1, 1, 1, 0, 0], "entityTypes": [0, 1, 2, 3, 16],
        "cells": [[1, 1, 1], [1, 1, 1]],
        "entities": [[{"type": 99}, {"type": 99}, {"type": 99}], [{"type": 99}, {"type": 99}, {"type": 99}]],
        "objectives": [{"type": 1, "requirementCount": 5}]
    })");
}

// The pointer walks objects by key and lists by index, so "/entities/0/1/type" is the type of the
// second gem in the first row. A key that is not there yet, such as "/author", is added. Each call
// starts from a new plain level, so changes do not pile up.
Json with(std::string_view pointer, Json value) {
    Json level = plainLevel();
    level[Json::json_pointer(std::string(pointer))] = std::move(value);
    return level;
}

// Gives "read" for a level that was accepted and the parser's own message otherwise, so both
// outcomes can be compared as text.
std::string refusalOf(const Json& level) {
    std::string problem;
    return FieldEditorVO::parse(level, &problem) ? "read" : problem;
}

}

// A goal for feature 9 is reported but not refused: the level is still "read". The collector lives
// for one round, so the lines of one feature cannot be taken for those of another.
TEST(LevelReader, TellsOfGoalsThatNoCellCanMeet) {
    for (const int feature : {1, 2, 9}) {
        const ReportedLines reported;
        EXPECT_EQ(refusalOf(with("/objectives/0", {{"type", feature}, {"requirementType", 2}})), "read");
        EXPECT_EQ(reported.contains("the feature 9"), feature == 9);
    }
}

TEST(LevelReader, ReadsWhatOldLevelsSay) {
    Json json = plainLevel();
    // The plain level still has its one goal under "objectives". Three goals are expected below,
    // so the old key wins and the lists are not joined.
    json["requirements"] = {
        {{"type", 33}, {"requirementCount", 2}}, {{"type", 21}}, {{"type", 2}, {"subType", 3}}};
    // The thorn sits inside a gem here and comes out as a feature of the cell: list indices [1][2]
    // become row 1, column 2, with the count of 2 kept.
    json["entities"][1][2] = {{"type", 2}, {"thorn", {{"count", 2}}}};
    json["entities"][0][0] = {{"type", 31}, {"timer", 6}};
    // A number written as text is read as that number.
    json["entities"][0][1] = {{"type", 0}, {"subType", "5"}};
    json["oilBombMax"] = 4;
    // Only the number after the underscore becomes the cell's type. The words before it leave the
    // cell a follower in its group, not the main one.
    json["cells"][0][2] = "abc_91";
    // These are expected to come out as 1 for every colour, the 0 included, while 0.5, 0.25, 0.25
    // in a later test are kept as they are.
    json["chances"] = {0, 5, 5};
    const auto level = FieldEditorVO::parse(json);

    const auto& goals = level->screens[0].objectives;
    ASSERT_EQ(goals.size(), 3u);
    EXPECT_EQ(goals[0].type, 3);
    EXPECT_EQ(goals[0].subType, GemSubType::TIMER_BOMB);
    EXPECT_EQ(goals[1].objectiveType, LevelObjectiveTypes::CELL_FEATURE_TYPE);
    EXPECT_EQ(goals[2].subType, GemSubType::V_BOMB);

    const auto& gems = level->screens[0].gems;
    EXPECT_EQ(gems[0]->type, 1);
    EXPECT_EQ(gems[0]->subType, GemSubType::TIMER_BOMB);
    EXPECT_EQ(gems[0]->timer, 6);
    EXPECT_EQ(gems[1]->subType, GemSubType::CROSS_BOMB);

    ASSERT_EQ(level->cellFeatures.size(), 1u);
    EXPECT_EQ(level->cellFeatures[0].position, (CellPosition{1, 2}));
    EXPECT_EQ(level->cellFeatures[0].count, 2);
    EXPECT_EQ(level->screens[0].cells[2].type, 91);
    EXPECT_FALSE(level->screens[0].cells[2].isMovableMainInGroup);
    EXPECT_EQ(level->screens[0].generator.timerBombs.maxCount, 4);
    EXPECT_THAT(level->screens[0].generator.chances, testing::Each(1.0));
    EXPECT_EQ(level->remarks.size(), 1u);
}

TEST(LevelReader, KeepsTheWholeRecordWithItsOldKeysRewritten) {
    // The unknown key "author" shows that the record is carried along whole and not rebuilt from
    // the fields the parser knows.
    Json json = with("/author", "the cat");
    json["requirements"] = Json::parse(R"([{"type": 21}])");
    json["entities"][1][2]["thorn"] = {{"count", 2}};
    json["labelsSettings"] = {{"period", 3}};
    json["oilBombMax"] = 4;

    // update() replaces whole top-level keys, so "entities" here is still that of the plain level:
    // the thorn must be gone from its gem and appear only under "cellFeatures", where [1][2] has
    // turned into y 1, x 2.
    Json expected = with("/author", "the cat");
    expected.update(Json::parse(R"({
        "objectives": [{"type": 2, "requirementType": 2}], "labelsSettings": [{"period": 3}],
        "cellFeatures": [{"type": 2, "x": 2, "y": 1, "count": 2, "fieldId": -1}],
        "bombChances": {"chances": [], "maxCount": 4, "timer": 0}, "fixEntities": true
    })"));
    EXPECT_EQ(*FieldEditorVO::parse(json)->parsedObject, expected);
    // A record that is already rewritten must pass through unchanged, or a level would change each
    // time it is saved and read again.
    EXPECT_EQ(*FieldEditorVO::parse(expected)->parsedObject, expected);
}

TEST(LevelReader, ALevelMayMarkAGemInAdvance) {
    // The flags may be written as 1 or as false; both are read as truth values.
    const Json gem = {{"type", 1}, {"isSelected", 1}, {"isShouldAnimateForCollect", false}, {"points", 30}};
    GameFieldModel board(FieldEditorVO::parse(with("/entities/0/0", gem)));
    board.addCellEntityModelGenerator();
    EXPECT_TRUE(board.cells()[0]->gem()->isSelected);
    EXPECT_FALSE(board.cells()[0]->gem()->isShouldAnimateForCollect);
    EXPECT_EQ(board.cells()[0]->gem()->points, 30);
    EXPECT_FALSE(board.cells()[1]->gem()->isSelected);
}

TEST(LevelReader, TakesLooseValuesForWhatTheyMean) {
    Json json = with("/count", 20.9);
    json["entities"][0][0] = {{"type", 1}, {"subType", "none"}, {"isHasLabel", 2}};
    json["chances"] = {0.5, 0.25, 0.25};
    // A feature type that has no name here is kept and reaches the board, whereas type 4 is
    // refused in the test of wrong levels.
    json["cellFeatures"] = {{{"type", 77}, {"x", 0}, {"y", 0}}};
    const auto level = FieldEditorVO::parse(json);
    ASSERT_TRUE(level);
    EXPECT_EQ(level->count, 20);
    EXPECT_EQ(level->screens[0].gems[0]->subType, GemSubType::SIMPLE);
    EXPECT_TRUE(level->screens[0].gems[0]->isHasLabel);
    EXPECT_EQ(level->screens[0].generator.chances[0], 0.5);
    EXPECT_TRUE(GameFieldModel(level, BoardContext()).cells()[0]->getFeatureByType(77));
    // The same feature now lies on a cell of type 0, a hole, and has to be left out when the board
    // is built.
    json["cells"][0][0] = 0;
    EXPECT_FALSE(GameFieldModel(FieldEditorVO::parse(json), BoardContext()).cells()[0]->hasFeatures())
        << "what lies on a hole would catch the gems that fall through it";
}

TEST(LevelReader, KeepsOddValuesThatDoNoHarm) {
    Json json = with("/levelType", LevelType::ERA_OF_TRANSITION);
    // Of the three door poses only [1, 0] is usable on this board: [1] lacks a number and [9, 9]
    // lies outside three columns by two rows. The null before the door group is skipped, so one
    // door is expected.
    json.update(Json::parse(R"({
        "boss": {"skillID": 6, "health": 5, "hits": [1], "skillInfo": {"cells": [[2, 1], [7, -1]]}},
        "bombChances": {"chances": [0.5], "maxCount": 2.5, "timer": 4},
        "doorsConfig": [null, {"fieldId": 0, "colors": [{"colorId": 1, "borders": [
            {"borderId": 0, "poses": [[1], [9, 9], [1, 0]]}]}]}],
        "flying_cells": {"0": {"type": 91, "currentStep": 2, "path_order": [[0, 1]]}}
    })"));
    json["entities"][0] = Json::parse(R"([
        {"type": 42, "angle": 450},
        {"type": 26, "doorButtonConfig": [{"count": 3}, {"color": 2, "count": 1}]},
        {"type": 1, "timeBonus": 3, "canTransform": false, "interactive": true}
    ])");
    const auto level = FieldEditorVO::parse(json);
    ASSERT_TRUE(level);
    // The pairs are written column first and positions hold the row first, so [2, 1] becomes row
    // 1, column 2. The second one lies off the board and is kept all the same.
    EXPECT_THAT(level->boss->cells, testing::ElementsAre(CellPosition{1, 2}, CellPosition{-1, 7}));
    EXPECT_EQ(level->screens[0].generator.timerBombs.maxCount, 2);
    EXPECT_EQ(level->screens[0].generator.timerBombs.chances[0], 0.5);
    EXPECT_EQ(level->doors.size(), 1u);
    EXPECT_EQ(level->platforms[0].type, 91);
    // The path has a single point, yet a current step of 2 is kept as written.
    EXPECT_EQ(level->platforms[0].currentStep, 2);
    // Two entries go in and one comes out; the first of them names no colour.
    EXPECT_EQ(level->screens[0].gems[1]->details->doorButtonConfig.size(), 1u);

    GameFieldModel board(level);
    board.addCellEntityModelGenerator();
    const BaseGemModel& gem = *board.cells()[2]->gem();
    EXPECT_EQ(gem.timeBonus, 3);
    EXPECT_TRUE(gem.interactive() && !gem.canTransform);
}

TEST(LevelReader, RefusesAWrongLevelAndNamesTheCulprit) {
    Json withoutGoals = plainLevel();
    withoutGoals.erase("objectives");
    // Type 3 asks for a boss. With neither boss nor goals there is nothing to play for, and the
    // message differs from that for a level of another type without goals.
    Json bossless = withoutGoals;
    bossless["levelType"] = 3;
    // Each message has to hold the path to the wrong value. Indices count from 0, so x 3 is
    // outside three columns and row 2 outside two rows. 2,000,000,000 still fits a 32-bit int,
    // whose limit is 2,147,483,647, but leaves little room for additions. Cells nested one level
    // deeper mean several screens, and then it is the absent "fieldPath" that is named.
    const std::pair<Json, const char*> cases[] = {
        {with("/cells", 5), "cells"},
        {with("/cells/1", {1, 1}), "cells: expected 2 rows of 3"},
        {with("/cells", Json(2, Json(33, 1))), "cells"},
        {with("/cells/0/0", -4), "cells[0][0]"},
        {with("/entities/1", Json::array()), "entities"},
        {with("/entities/0/1", 3), "entities[0][1]: expected a gem"},
        {with("/entities/0/1/type", "red"), "entities[0][1].type: expected a whole number, found a text"},
        {with("/entities/0/1", {{"type", 50}}), "entities[0][1].goals: expected eight goals"},
        {with("/spawns", {{0, 0, 0}}), "spawns"},
        {with("/gravity", {{0}, {0}}), "gravity"},
        {with("/entityTypes", nullptr), "entityTypes: expected one of the colours"},
        {with("/entityTypes", {16}), "entityTypes"},
        {with("/count", 1e20), "count"},
        {with("/count", 2'000'000'000), "count"}, // more would be added to it
        {with("/objectives/0/requirementCount", 2'000'000'000), "objectives[0].requirementCount"},
        {with("/scoreTargets", {1, 2}), "scoreTargets: expected three numbers"},
        {with("/levelType", 9), "levelType"},
        {with("/objectives/0/iteration", 1000000000), "objectives[0].iteration"},
        {with("/cellFeatures", {{{"type", 2}, {"x", 3}, {"y", 0}}}), "cellFeatures[0].x"},
        {with("/cellFeatures", {{{"type", 4}, {"x", 0}, {"y", 0}}}), "cellFeatures[0].type"},
        {with("/ballConfig", {{"nowhere", {{"path", Json::array()}}}}), "ballConfig.nowhere"},
        {with("/ballConfig", {{"0_0", {{"path", {{{"row", 2}, {"col", 0}}}}}}}),
         "ballConfig.0_0.path[0].row"},
        {with("/flying_cells", {{"12", Json::object()}}), "flying_cells.12"},
        {with("/cells", {{{1, 1, 1}, {1, 1, 1}}, {{1, 1, 1}, {1, 1, 1}}}), "fieldPath"},
        {withoutGoals, "objectives: expected goals"},
        {Json(3), "expected an object or a list"},
    };
    for (const auto& [level, culprit] : cases)
        EXPECT_THAT(refusalOf(level), testing::AllOf(HasSubstr("level "), HasSubstr(culprit)));
    EXPECT_THAT(refusalOf(bossless), HasSubstr("wrong boss config or missed requirements(objectives)!"));
    EXPECT_EQ(refusalOf(plainLevel()), "read");
    EXPECT_EQ(FieldEditorVO::parse(with("/levelType", 3))->levelType, LevelType::MOVES)
        << "goals without a boss are goals";
}

TEST(LevelReader, GivesEveryScreenItsOwnSettingsOrThoseBeforeIt) {
    Json json = plainLevel();
    const Json cells = json["cells"], entities = json["entities"], goals = json["objectives"];
    json["cells"] = {cells, cells, cells};
    json["entities"] = {entities, entities, entities};
    json["objectives"] = {goals, goals, goals};
    // Each entry is a step from the screen before it: two rows down, then three columns to the
    // right, which puts the third screen at row 2, column 3.
    json["fieldPath"] = {{{"x", 0}, {"y", 0}}, {{"x", 0}, {"y", 2}}, {{"x", 3}, {"y", 0}}};
    // Two lists for three screens: the third screen takes the second list, whose first chance is
    // 0. The single bow setting below reaches the third screen in the same way.
    json["chances"] = {{1, 1, 1, 0}, {0, 1, 1, 1}};
    json["bowSettings"] = {{3, 1}};
    json["labelsSettings"] = {{{{"period", 1}}}, {{{"period", 2}}}};
    const auto level = FieldEditorVO::parse(json);
    EXPECT_EQ(level->screens[2].position, (CellPosition{2, 3}));
    EXPECT_EQ(level->screens[0].generator.chances[0], 1);
    EXPECT_EQ(level->screens[2].generator.chances[0], 0);
    EXPECT_EQ(level->screens[2].generator.bowSettings[0].period, 3);
    EXPECT_EQ(level->screens[0].generator.labels->period, 1);
    EXPECT_EQ(level->screens[2].generator.labels->period, 2);
}

TEST(LevelCatalogue, ReadsLevelsAndBranchesWhenAsked) {
    // The brackets and the escaped quote inside the version text must not be taken for the
    // structure of the file. The third level repeats id 7 with broken cells, yet 7 is listed once
    // and reading the file reports nothing.
    const Json file = {{"editor_version", "1 ] } \\\" 2"},
                       {"levels", {plainLevel(), with("/id", 8), with("/cells", 1)}},
                       {"additionalLevels", {nullptr, Json::array(), {plainLevel(), plainLevel()}}}};
    std::vector<std::string> refused;
    setReporter([&](const std::string& line) { refused.push_back(line); });
    LevelCatalogue catalogue;
    catalogue.read(file.dump(2));
    // Branch levels are numbered by their branch and their place in it, counted from 1: branch 2
    // gives 2 * 10000 + 1 and + 2. That number replaces the id 7 in their records.
    EXPECT_THAT(catalogue.ids(), testing::ElementsAre(7, 8, 20001, 20002));
    ASSERT_TRUE(catalogue.getLevelById(20002));
    EXPECT_EQ(catalogue.getLevelById(20002)->id, 20002);
    EXPECT_FALSE(catalogue.getLevelById(9));

    // A bare list of levels is a level file too.
    catalogue.read(Json{with("/id", 9), with("/id", 10)}.dump());
    EXPECT_TRUE(catalogue.getLevelById(9));
    catalogue.read(Json::array({Json{{"id", 11}}}).dump());
    // Asked for twice and refused twice, but reported only once. The message comes with the first
    // request, not with read().
    EXPECT_FALSE(catalogue.getLevelById(11));
    EXPECT_FALSE(catalogue.getLevelById(11));
    ASSERT_EQ(refused.size(), 1u);
    EXPECT_THAT(refused[0], HasSubstr("level 11: "));
    // The reporter writes to the local list, so it has to be taken away before that list is gone.
    setReporter({});
}

TEST(LevelCatalogue, RefusesWhatIsNoLevelFile) {
    // "7" is sound JSON but neither an object nor a list; the others break off early, lack a comma
    // or colon, or close the wrong bracket. Each text gets a new catalogue, so nothing read before
    // can help it.
    for (const char* text :
         {"", "7", "[", "[{", "[{\"id\":1}", "[{\"id\" 1}]", "{\"levels\":[{]}", "[\"", "[1 2]", "{]"})
        EXPECT_FALSE(LevelCatalogue().read(text)) << text;
}
