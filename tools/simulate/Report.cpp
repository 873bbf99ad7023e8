#include "Report.h"

#include <algorithm>
#include <cstdio>

static constexpr int BAR_WIDTH = 10;

// 12,345
static std::string withCommas(int number) {
    std::string text = std::to_string(number);
    for (int place = static_cast<int>(text.size()) - 3; place > 0; place -= 3)
        text.insert(place, ",");
    return text;
}

// The value that this share of all lies below.
static int valueAt(std::vector<int>& sorted, double share) {
    return sorted.empty() ? 0
                          : sorted[static_cast<size_t>(share * static_cast<double>(sorted.size() - 1) + 0.5)];
}

static std::string barOf(double share) {
    static constexpr const char* EIGHTHS[] = {"", "▏", "▎", "▍", "▌", "▋", "▊", "▉"};
    const int eighths = static_cast<int>(share * BAR_WIDTH * 8 + 0.5);
    std::string bar;
    for (int i = 0; i < eighths / 8; ++i)
        bar += "█";
    bar += EIGHTHS[eighths % 8];
    bar.append(BAR_WIDTH - (eighths + 7) / 8, ' ');
    return bar;
}

std::string Report::head() const {
    std::string names = "             ";
    std::string columns = "level  moves ";
    for (const Player player : _players) {
        char text[80];
        std::snprintf(text, sizeof text, "   %-51s", PLAYER_NAMES[static_cast<int>(player)]);
        names += text;
        std::snprintf(text, sizeof text, "   %-15s  %10s  %22s", "won", "moves left", "score");
        columns += text;
    }
    return names + "\n" + columns + "\n";
}

std::string Report::line(const FieldEditorVO& level, std::span<const GameResult> results) const {
    char start[40];
    std::snprintf(start, sizeof start, "%5d  %5d ", level.id, level.count);
    std::string text = start;
    const size_t games = results.size() / _players.size();
    for (size_t i = 0; i < _players.size(); ++i)
        text += describe(results.subspan(i * games, games));
    return text + "\n";
}

std::string Report::describe(std::span<const GameResult> results) const {
    std::vector<int> scores;
    std::vector<int> left;
    for (const GameResult& result : results) {
        scores.push_back(result.score);
        if (result.end == GameResult::WON)
            left.push_back(result.movesLeft);
    }
    std::ranges::sort(scores);
    std::ranges::sort(left);
    const double won = static_cast<double>(left.size()) / static_cast<double>(results.size());

    // Red where hardly anybody wins, green where hardly anybody loses.
    const char* color = !_isColored ? "" : won < 0.2 ? "\033[31m" : won > 0.9 ? "\033[32m" : "\033[33m";
    const std::string moves =
        left.empty() ? "" : std::to_string(valueAt(left, 0.1)) + "–" + std::to_string(valueAt(left, 0.9));
    char text[200];
    std::snprintf(text, sizeof text, "   %s%s%s%4.0f%%  %*s  %6s %7s %7s", color, barOf(won).c_str(),
                  _isColored ? "\033[0m" : "", won * 100, left.empty() ? 10 : 12, moves.c_str(),
                  withCommas(valueAt(scores, 0.1)).c_str(), withCommas(valueAt(scores, 0.5)).c_str(),
                  withCommas(valueAt(scores, 0.9)).c_str());
    return text;
}
