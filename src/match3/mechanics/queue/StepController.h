// The steps of a turn: run by name, or one after the other by priority.
#pragma once

#include <functional>
#include <string>
#include <vector>

struct BoardContext;

struct TurnStep {
    int id;
    const char* name = ""; // in the log
    constexpr bool operator==(const TurnStep& other) const { return id == other.id; }
};

namespace StepType {

inline constexpr TurnStep CANCEL_BOOSTER_STEP{-1, "CANCEL_BOOSTER_STEP"};
inline constexpr TurnStep START_GAME_STEP{0, "START_GAME_STEP"};
inline constexpr TurnStep START_FALLING_STEP{1, "START_FALLING_STEP"};
inline constexpr TurnStep START_CASCADE_STEP{2, "START_CASCADE_STEP"};
inline constexpr TurnStep END_CASCADE_STEP{3, "END_CASCADE_STEP"};
inline constexpr TurnStep COMPLETE_CASCADE_STEP{4, "COMPLETE_CASCADE_STEP"};
inline constexpr TurnStep START_TURN_STEP{5, "START_TURN_STEP"};
inline constexpr TurnStep SEARCH_COMBINATIONS_STEP{10, "SEARCH_COMBINATIONS_STEP"};
inline constexpr TurnStep CHECK_WIN_GAME_STEP{20, "CHECK_WIN_GAME_STEP"};
inline constexpr TurnStep CHECK_LOOSE_STEP{21, "CHECK_LOOSE_STEP"};
inline constexpr TurnStep CHECK_TIMER_BOMBS_STEP{22, "CHECK_TIMER_BOMBS_STEP"};
inline constexpr TurnStep CHECK_BOSS_SKILLS_STEP{23, "CHECK_BOSS_SKILLS_STEP"};
inline constexpr TurnStep CHECK_GUN_ACTIVATE_STEP{24, "CHECK_GUN_ACTIVATE_STEP"};
inline constexpr TurnStep CHECK_GUN_ROTATE_STEP{25, "CHECK_GUN_ROTATE_STEP"};
inline constexpr TurnStep CHECK_GUN_RESET_STEP{26, "CHECK_GUN_RESET_STEP"};
inline constexpr TurnStep CHECK_REED_ELEMENT_STEP{27, "CHECK_REED_ELEMENT_STEP"};
inline constexpr TurnStep CHECK_MOVE_FIELD_STEP{28, "CHECK_MOVE_FIELD_STEP"};
inline constexpr TurnStep CHECK_MOVE_PLATFORM_STEP{29, "CHECK_MOVE_PLATFORM_STEP"};
inline constexpr TurnStep CHECK_MOVE_BUG_STEP{30, "CHECK_MOVE_BUG_STEP"};
inline constexpr TurnStep CHECK_SPAWN_BUG_STEP{31, "CHECK_SPAWN_BUG_STEP"};
inline constexpr TurnStep CHECK_WITCH_GUN_ACTIVATE_STEP{32, "CHECK_WITCH_GUN_ACTIVATE_STEP"};
inline constexpr TurnStep ROTATE_PIZZA_STEP{33, "ROTATE_PIZZA_STEP"};
inline constexpr TurnStep SHOW_PRAISE_WORDS_STEP{34, "SHOW_PRAISE_WORDS_STEP"};

}

// One place in a sequence.
struct Step {
    TurnStep type;
    int priority = 0;
    bool skip = false;   // the sequence passes over it
    int repeatCount = 0; // how many more times it runs again
};

class StepController {
public:
    // Does what a step means; its answer goes to whoever ran the step.
    using Process = std::function<bool(TurnStep)>;

    static constexpr const char* LOG = "[StepController] : ";

    StepController(const BoardContext& context, Process process)
        : _context(context),
          _process(std::move(process)) {}

    // With `debug`, each step that runs and is not excluded is named in the log, after the prefix.
    bool debug = false;
    std::string debugPrefix;
    std::vector<TurnStep> exludeDebugTypes;

    void addNewStep(TurnStep type, int priority, bool skip = false);
    // Any step, whether it is part of the sequence or not.
    bool runStep(TurnStep type);
    // The next one of the sequence; before it whatever is to run again. False when the sequence has ended.
    bool runNextStaticStep();
    // The first of this type; none where no such step was added. Valid until another is added.
    Step* getStep(TurnStep type);
    // Starts the sequence again, without repeats.
    void reset();

private:
    const BoardContext& _context;
    Process _process;
    std::vector<Step> _steps; // by priority, equal ones as they were added
    size_t _index = 0;
};
