#include "match3/mechanics/queue/StepController.h"

#include "match3/board/BoardContext.h"

#include <algorithm>

const char* StepType::getTypeName(int id) {
    switch (id) {
    case CANCEL_BOOSTER_STEP:
        return "CANCEL_BOOSTER_STEP";
    case START_GAME_STEP:
        return "START_GAME_STEP";
    case START_FALLING_STEP:
        return "START_FALLING_STEP";
    case START_CASCADE_STEP:
        return "START_CASCADE_STEP";
    case END_CASCADE_STEP:
        return "END_CASCADE_STEP";
    case COMPLETE_CASCADE_STEP:
        return "COMPLETE_CASCADE_STEP";
    case START_TURN_STEP:
        return "START_TURN_STEP";
    case SEARCH_COMBINATIONS_STEP:
        return "SEARCH_COMBINATIONS_STEP";
    case CHECK_WIN_GAME_STEP:
        return "CHECK_WIN_GAME_STEP";
    case CHECK_LOOSE_STEP:
        return "CHECK_LOOSE_STEP";
    case CHECK_TIMER_BOMBS_STEP:
        return "CHECK_TIMER_BOMBS_STEP";
    case CHECK_BOSS_SKILLS_STEP:
        return "CHECK_BOSS_SKILLS_STEP";
    case CHECK_GUN_ACTIVATE_STEP:
        return "CHECK_GUN_ACTIVATE_STEP";
    case CHECK_GUN_ROTATE_STEP:
        return "CHECK_GUN_ROTATE_STEP";
    case CHECK_GUN_RESET_STEP:
        return "CHECK_GUN_RESET_STEP";
    case CHECK_REED_ELEMENT_STEP:
        return "CHECK_REED_ELEMENT_STEP";
    case CHECK_MOVE_FIELD_STEP:
        return "CHECK_MOVE_FIELD_STEP";
    case CHECK_MOVE_PLATFORM_STEP:
        return "CHECK_MOVE_PLATFORM_STEP";
    case CHECK_MOVE_BUG_STEP:
        return "CHECK_MOVE_BUG_STEP";
    case CHECK_SPAWN_BUG_STEP:
        return "CHECK_SPAWN_BUG_STEP";
    case CHECK_WITCH_GUN_ACTIVATE_STEP:
        return "CHECK_WITCH_GUN_ACTIVATE_STEP";
    case ROTATE_PIZZA_STEP:
        return "ROTATE_PIZZA_STEP";
    case SHOW_PRAISE_WORDS_STEP:
        return "SHOW_PRAISE_WORDS_STEP";
    }
    return "";
}

void StepController::addNewStep(int id, int priority, bool skip) {
    const auto place = std::ranges::upper_bound(_steps, priority, {}, &Step::priority);
    _steps.insert(place, {.id = id, .priority = priority, .skip = skip});
}

bool StepController::runStep(int id) {
    if (debug && _context.log && std::ranges::find(exludeDebugTypes, id) == exludeDebugTypes.end())
        _context.log(LogLevel::Info, LOG, debugPrefix + "CURRENT PROCESS STEP: " + StepType::getTypeName(id));
    return _process(id);
}

bool StepController::runNextStaticStep() {
    if (_index >= _steps.size())
        return false;
    for (size_t place = 0; place < _steps.size(); ++place) {
        Step& step = _steps[place];
        const bool isNext = place == _index;
        if (step.skip) {
            _index += isNext;
            continue;
        }
        if (!isNext && step.repeatCount == 0)
            continue;
        // Counted first: the step may run the next one from inside.
        if (step.repeatCount > 0)
            --step.repeatCount;
        else
            ++_index;
        return runStep(step.id);
    }
    return false;
}

Step* StepController::getStep(int id) {
    const auto found = std::ranges::find(_steps, id, &Step::id);
    return found == _steps.end() ? nullptr : &*found;
}

void StepController::reset() {
    _index = 0;
    for (Step& step : _steps)
        step.repeatCount = 0;
}
