#include "match3/mechanics/queue/StepController.h"

#include "match3/board/BoardContext.h"

#include <algorithm>

const char* StepType::getTypeName(int id) {
    static constexpr std::pair<int, const char*> NAMES[] = {
        {CANCEL_BOOSTER_STEP, "CANCEL_BOOSTER_STEP"},
        {START_GAME_STEP, "START_GAME_STEP"},
        {START_FALLING_STEP, "START_FALLING_STEP"},
        {START_CASCADE_STEP, "START_CASCADE_STEP"},
        {END_CASCADE_STEP, "END_CASCADE_STEP"},
        {COMPLETE_CASCADE_STEP, "COMPLETE_CASCADE_STEP"},
        {START_TURN_STEP, "START_TURN_STEP"},
        {SEARCH_COMBINATIONS_STEP, "SEARCH_COMBINATIONS_STEP"},
        {CHECK_WIN_GAME_STEP, "CHECK_WIN_GAME_STEP"},
        {CHECK_LOOSE_STEP, "CHECK_LOOSE_STEP"},
        {CHECK_TIMER_BOMBS_STEP, "CHECK_TIMER_BOMBS_STEP"},
        {CHECK_BOSS_SKILLS_STEP, "CHECK_BOSS_SKILLS_STEP"},
        {CHECK_GUN_ACTIVATE_STEP, "CHECK_GUN_ACTIVATE_STEP"},
        {CHECK_GUN_ROTATE_STEP, "CHECK_GUN_ROTATE_STEP"},
        {CHECK_GUN_RESET_STEP, "CHECK_GUN_RESET_STEP"},
        {CHECK_REED_ELEMENT_STEP, "CHECK_REED_ELEMENT_STEP"},
        {CHECK_MOVE_FIELD_STEP, "CHECK_MOVE_FIELD_STEP"},
        {CHECK_MOVE_PLATFORM_STEP, "CHECK_MOVE_PLATFORM_STEP"},
        {CHECK_MOVE_BUG_STEP, "CHECK_MOVE_BUG_STEP"},
        {CHECK_SPAWN_BUG_STEP, "CHECK_SPAWN_BUG_STEP"},
        {CHECK_WITCH_GUN_ACTIVATE_STEP, "CHECK_WITCH_GUN_ACTIVATE_STEP"},
        {ROTATE_PIZZA_STEP, "ROTATE_PIZZA_STEP"},
        {SHOW_PRAISE_WORDS_STEP, "SHOW_PRAISE_WORDS_STEP"},
    };
    for (const auto& [step, name] : NAMES)
        if (step == id)
            return name;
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
        // The step is counted before it runs, because it may run the next one from inside.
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
