// A step of a level's lesson, as the level's file tells it. docs/levels.md explains the keys.
#pragma once

#include "match3/board/cells/CellPosition.h"

#include <set>
#include <string>
#include <vector>

class GameFieldModel;

struct LessonStep {
    // What the player may do with a gem. Whatever has no mark is dim and stays where it is.
    enum Mark { NO_MARK = -1, NOT_CLICKABLE, CLICKABLE, NOT_CLICKABLE_WITH_HINT, CLICKABLE_WITH_HINT };

    // None where the level has no lesson, or a wrong one.
    static std::vector<LessonStep> readAll(const GameFieldModel& board);

    bool has(std::string_view key) const { return keys.contains(key); }
    bool isAboutBoosterOrSkill() const; // the next step then shows where to aim it
    Mark markAt(CellPosition cell) const;

    std::set<std::string, std::less<>> keys; // most only have to be there
    std::vector<std::vector<int>> field;
    std::string text;
    std::vector<CellPosition> arrow;
};
