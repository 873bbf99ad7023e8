/*
 * Turns the JSON of a level's lesson into steps and answers questions about them. readAll() passes
 * each element to readStep(), which checks the arrow against the board, and returns either the
 * whole lesson or an empty list. markAt() and isAboutBoosterOrSkill() work on what was stored
 * then, without going back to the JSON.
 */
#include "game/tutorial/LessonStep.h"

#include "core/Log.h"
#include "match3/board/GameFieldModel.h"
#include "platform/basics/Json.h"

#include <nlohmann/json.hpp>

static LessonStep readStep(const JsonReader& json, const GameFieldModel& board) {
    LessonStep step;
    // Only the presence of a key is kept, so a key with the value false still counts for has().
    for (const auto& [key, value] : json.members())
        step.keys.insert(key);
    step.text = json.text("text", "");
    for (const JsonReader& row : json.list("field")) {
        step.field.emplace_back();
        for (const JsonReader& mark : row.list())
            step.field.back().push_back(mark.integer());
    }
    for (const JsonReader& point : json.list("arrow")) {
        const std::vector<JsonReader> place = point.list();
        // The file gives the column first: [3, 5] becomes row 5, column 3. A point without exactly
        // two entries becomes (-1, -1) and goes through the same check.
        const CellPosition cell{place.size() == 2 ? place[1].integer() : -1,
                                place.size() == 2 ? place[0].integer() : -1};
        if (!board.fieldUtils().getCellAt(cell.row, cell.column))
            json.refuse("arrow", "columns and rows of cells");
        step.arrow.push_back(cell);
    }
    return step;
}

std::vector<LessonStep> LessonStep::readAll(const GameFieldModel& board) {
    std::vector<LessonStep> steps;
    if (!board.level().tutorial)
        return steps;
    const JsonReader json(*board.level().tutorial, "lesson of level " + std::to_string(board.id()));
    for (const JsonReader& step : json.list())
        steps.push_back(readStep(step, board));
    // Asked once, after all steps have been read: a single refused value discards the whole
    // lesson.
    if (json.ok())
        return steps;
    Log::error("GameFieldTutorial", TypeKey::of<LessonStep>(), "refused:", json.problem());
    return {};
}

bool LessonStep::isAboutBoosterOrSkill() const {
    return std::ranges::any_of(std::initializer_list<const char*>{"highlightBooster1", "highlightBooster2",
                                                                  "highlightBooster3", "highlightBuyButton",
                                                                  "highlightHeroPanelSkill1",
                                                                  "highlightHeroPanelSkill2"},
                               [this](const char* key) { return has(key); });
}

LessonStep::Mark LessonStep::markAt(CellPosition cell) const {
    // A negative index becomes huge as size_t, so one comparison covers both ends. Rows may also
    // be shorter than the board.
    const auto row = static_cast<size_t>(cell.row), column = static_cast<size_t>(cell.column);
    if (row >= field.size() || column >= field[row].size())
        return NO_MARK;
    const int mark = field[row][column];
    // Marks run from 0 to 3, so a 4 in the field reads as NO_MARK.
    return mark >= NOT_CLICKABLE && mark <= CLICKABLE_WITH_HINT ? static_cast<Mark>(mark) : NO_MARK;
}
