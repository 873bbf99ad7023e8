/*
 * Keeps the steps of a turn sorted, lowest priority first, and hands them to the `_process`
 * callback. `_index` is the place of the next step, and each call looks from the front, so earlier
 * steps with repeats left come first.
 */
#include "match3/mechanics/queue/StepController.h"

#include "match3/board/BoardContext.h"

#include <algorithm>

void StepController::addNewStep(TurnStep type, int priority, bool skip) {
    const auto place = std::ranges::upper_bound(_steps, priority, {}, &Step::priority);
    _steps.insert(place, {.type = type, .priority = priority, .skip = skip});
}

bool StepController::runStep(TurnStep type) {
    if (debug && _context.log && std::ranges::find(exludeDebugTypes, type) == exludeDebugTypes.end())
        _context.log(LogLevel::Info, LOG, debugPrefix + "CURRENT PROCESS STEP: " + type.name);
    return _process(type);
}

bool StepController::runNextStaticStep() {
    if (_index >= _steps.size())
        return false;
    for (size_t place = 0; place < _steps.size(); ++place) {
        Step& step = _steps[place];
        const bool isNext = place == _index;
        if (step.skip) {
            // Only a skipped step at `_index` moves it on; the loop then meets the following place
            // as the next one.
            _index += isNext;
            continue;
        }
        // A `repeatCount` of 2 on the next step gives three runs: two count down, the third moves
        // `_index`.
        if (!isNext && step.repeatCount == 0)
            continue;
        // The step is counted before it runs, because it may run the next one from inside.
        if (step.repeatCount > 0)
            --step.repeatCount;
        else
            ++_index;
        return runStep(step.type);
    }
    return false;
}

Step* StepController::getStep(TurnStep type) {
    const auto found = std::ranges::find(_steps, type, &Step::type);
    return found == _steps.end() ? nullptr : &*found;
}

void StepController::reset() {
    _index = 0;
    for (Step& step : _steps)
        step.repeatCount = 0;
}
