// The steps of a turn: run by name, or one after the other by priority.
#pragma once

#include <functional>
#include <string>
#include <vector>

struct BoardContext;

namespace StepType {

inline constexpr int CANCEL_BOOSTER_STEP = -1;
inline constexpr int START_GAME_STEP = 0;
inline constexpr int START_FALLING_STEP = 1;
inline constexpr int START_CASCADE_STEP = 2;
inline constexpr int END_CASCADE_STEP = 3;
inline constexpr int COMPLETE_CASCADE_STEP = 4;
inline constexpr int START_TURN_STEP = 5;
inline constexpr int SEARCH_COMBINATIONS_STEP = 10;
inline constexpr int CHECK_WIN_GAME_STEP = 20;
inline constexpr int CHECK_LOOSE_STEP = 21;
inline constexpr int CHECK_TIMER_BOMBS_STEP = 22;
inline constexpr int CHECK_BOSS_SKILLS_STEP = 23;
inline constexpr int CHECK_GUN_ACTIVATE_STEP = 24;
inline constexpr int CHECK_GUN_ROTATE_STEP = 25;
inline constexpr int CHECK_GUN_RESET_STEP = 26;
inline constexpr int CHECK_REED_ELEMENT_STEP = 27;
inline constexpr int CHECK_MOVE_FIELD_STEP = 28;
inline constexpr int CHECK_MOVE_PLATFORM_STEP = 29;
inline constexpr int CHECK_MOVE_BUG_STEP = 30;
inline constexpr int CHECK_SPAWN_BUG_STEP = 31;
inline constexpr int CHECK_WITCH_GUN_ACTIVATE_STEP = 32;
inline constexpr int ROTATE_PIZZA_STEP = 33;
inline constexpr int SHOW_PRAISE_WORDS_STEP = 34;

// Its constant's name, for logs; empty for other numbers.
const char* getTypeName(int id);

}

struct Step {
    int id;
    int priority = 0;
    bool skip = false;   // the sequence passes over it
    int repeatCount = 0; // how many more times it runs again
};

class StepController {
public:
    // Does what a step means; its answer goes to whoever ran the step.
    using Process = std::function<bool(int id)>;

    static constexpr const char* LOG = "[StepController] : ";

    StepController(const BoardContext& context, Process process)
        : _context(context),
          _process(std::move(process)) {}

    // With `debug`, each step that runs and is not excluded is named in the log, after the prefix.
    bool debug = false;
    std::string debugPrefix;
    std::vector<int> exludeDebugTypes;

    void addNewStep(int id, int priority, bool skip = false);
    // Any step, whether it is part of the sequence or not.
    bool runStep(int id);
    // The next one of the sequence; before it whatever is to run again. False when the sequence has ended.
    bool runNextStaticStep();
    // The first with this id; none where no such step was added. Valid until another is added.
    Step* getStep(int id);
    // Starts the sequence again, without repeats.
    void reset();

private:
    const BoardContext& _context;
    Process _process;
    std::vector<Step> _steps; // by priority, equal ones as they were added
    size_t _index = 0;
};
