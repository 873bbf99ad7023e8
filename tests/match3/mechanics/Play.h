// Runs commands on a board, and tells their results.
#pragma once

#include "match3/board/level/TextBoard.h"
#include "match3/match/TakeAway.h"
#include "match3/mechanics/queue/GameCommandsMap.h"

#include <gtest/gtest.h>

// What was found leaves the board at once.
class TakeAwayCommand : public BaseGameCommand {
    void executeExt() override {
        for (const auto& combination : combinations().currentCombinations())
            takeAway(board(), *combination);
        // Without this the next command would find the same combinations and take them away again.
        combinations().clearCurrentCombinations();
        commandComplete();
    }
};

struct Play {
    explicit Play(GameFieldModel& board, IGameFieldView* view = nullptr)
        : combinations(board),
          session{board, combinations, clock, view, [] { return std::make_shared<TakeAwayCommand>(); }, {}},
          queue(session) {}

    // Lets time pass until the command has ended.
    bool run(std::shared_ptr<BaseGameCommand> command) {
        std::optional<bool> result;
        queue.addCommandToQueue(std::move(command), [&](bool done) { result = done; });
        // Jumps straight to each scheduled call, so no real time passes. If nothing is scheduled
        // and there is still no result, the loop ends and the check below fails.
        while (!result && clock.untilNextCall())
            clock.advance(*clock.untilNextCall());
        EXPECT_TRUE(result.has_value());
        return result.value_or(false);
    }

    // The order matters: session refers to clock and combinations, and queue to session.
    Clock clock;
    CombinationsModel combinations;
    GameSession session;
    GameCommandsMap queue;
};

// The session is gone when this returns; only the board keeps what the command did.
template <class Command> bool play(GameFieldModel& board) {
    return Play(board).run(std::make_shared<Command>());
}
