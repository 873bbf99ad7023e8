// What one board has of its own: chance, time, rules and a place for its log lines. No two boards share it.
#pragma once

#include "match3/board/AnimatorCallbackManager.h"
#include "match3/board/gems/GemCombinationType.h"
#include "match3/board/gems/GemOptions.h"
#include "platform/basics/Event.h"
#include "platform/basics/Random.h"

#include <functional>
#include <string_view>

class Clock;

enum class LogLevel { Info, Log, Warning, Error };

struct BoardContext {
    static constexpr const char* LOG = "GameFieldModel";

    // A board that is only looked at needs no clock.
    explicit BoardContext(uint64_t seed = 1, Clock* clock = nullptr) : random(seed), clock(clock) {}

    Random random;
    Clock* clock;
    const GemOptions* gemOptions = &GAME_RULES;
    // What each shape leaves behind.
    GemCombinationType::Dictionary combinationTypes;
    // A board without it is silent, as those of the simulation are.
    std::function<void(LogLevel, std::string_view channel, std::string_view line)> log;
    AnimatorCallbackManager callbacks;

    // Where the parts of one pizza and of one tracery hear each other.
    EventDispatcher pizzas;
    EventDispatcher traceries;
    // The order in which guns were charged.
    int gunPriority = 0;

    void write(LogLevel level, std::string_view channel, std::string_view line) const {
        if (log)
            log(level, channel, line);
    }
    void info(std::string_view line) const { write(LogLevel::Info, LOG, line); }
    void warn(std::string_view line) const { write(LogLevel::Warning, LOG, line); }
};
