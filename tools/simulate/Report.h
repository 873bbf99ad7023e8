// Tells level authors how their levels play: one line for each, its players side by side.
#pragma once

#include "Simulation.h"

#include <span>
#include <string>
#include <utility>
#include <vector>

// Writes 12345 as "12,345".
std::string withCommas(int number);

class Report {
public:
    // `isColored`: for a terminal.
    Report(std::vector<Player> players, bool isColored)
        : _players(std::move(players)),
          _isColored(isColored) {}

    std::string head() const;
    // The games of one level, all of the first player before those of the next.
    std::string line(const FieldEditorVO& level, std::span<const GameResult> results) const;

private:
    std::string describe(const FieldEditorVO& level, Player player, std::span<const GameResult> results,
                         std::string& remarks) const;

    std::vector<Player> _players;
    bool _isColored;
};
