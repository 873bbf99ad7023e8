// Runs one command on a board that nobody looks at, and tells its result.
#pragma once

#include "match3/board/TextBoard.h"
#include "match3/mechanics/GameCommandsMap.h"

#include <gtest/gtest.h>

template <class Command> bool play(GameFieldModel& board, IGameFieldView* view = nullptr) {
    Clock clock;
    CombinationsModel combinations(board);
    GameSession session{board, combinations, clock, view};
    GameCommandsMap queue(session);
    std::optional<bool> result;
    queue.addCommandToQueue(std::make_shared<Command>(), [&](bool done) { result = done; });
    EXPECT_TRUE(result.has_value());
    return result.value_or(false);
}
