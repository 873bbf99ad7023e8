// Collects what a board writes to its log, each line as "channel|text".
#pragma once

#include "match3/board/GameFieldModel.h"

struct Logged {
    explicit Logged(GameFieldModel& board) {
        board.context().log = [this](LogLevel, std::string_view channel, std::string_view line) {
            lines.push_back(std::string(channel) + "|" + std::string(line));
        };
    }

    std::vector<std::string> lines;
};
