/*
 * Turns the results of games into a text table with a row for each level. The head and the rows
 * are built from the same column widths, so a changed width moves both. A row cuts its results
 * into one block for each player, makes cells of each block while collecting remarks, and ends
 * with what concerns all the players together.
 */
#include "Report.h"

#include "Aim.h"

#include <algorithm>

// Letters in each column
static constexpr int LEVEL_WIDTH = 14;
static constexpr int BAR_WIDTH = 10;
static constexpr int SHARE_WIDTH = 8;
static constexpr int LEFT_WIDTH = 12;
static constexpr int STARS_WIDTH = 6;
static constexpr int SCORE_WIDTH = 24;

// Goes from the right, so that a comma put in does not shift the places still to come: 1234567
// becomes 1234,567 and then 1,234,567.
std::string withCommas(int number) {
    std::string text = std::to_string(number);
    for (int place = static_cast<int>(text.size()) - 3; place > 0; place -= 3)
        text.insert(place, 1, ',');
    return text;
}

// Filled with spaces; a letter may take several bytes.
static std::string padded(std::string text, int width, bool toTheRight = false) {
    // In UTF-8 the bytes after a letter's first have the form 10xxxxxx and are not counted. "★★★"
    // has nine bytes but three letters, so a width of 6 adds three spaces. A text wider than its
    // column stays whole.
    const auto letters = std::ranges::count_if(text, [](char byte) { return (byte & 0xC0) != 0x80; });
    text.insert(toTheRight ? 0 : text.size(), std::max(width - static_cast<int>(letters), 0), ' ');
    return text;
}

// Cuts off the spaces at the end, and adds the line break.
static std::string endLine(std::string line) {
    // For a line of nothing but spaces find_last_not_of gives npos, and npos + 1 is 0, which
    // empties it.
    line.resize(line.find_last_not_of(' ') + 1);
    return line + "\n";
}

static std::string barOf(double share) {
    static constexpr const char* EIGHTHS[] = {"", "▏", "▎", "▍", "▌", "▋", "▊", "▉"};
    // Counts in eighths of a letter: a share of 0.33 gives 26 eighths, which are three full blocks
    // and a quarter. A share of 1 gives ten full blocks and the empty last piece.
    const int eighths = static_cast<int>(share * BAR_WIDTH * 8 + 0.5);
    std::string bar;
    for (int i = 0; i < eighths / 8; ++i)
        bar += "█";
    return bar + EIGHTHS[eighths % 8];
}

// The median, and in brackets the range in which nine of ten values lie.
static std::string spreadOf(std::vector<int> values) {
    if (values.empty())
        return "";
    std::ranges::sort(values);
    const auto at = [&](double share) {
        // Rounds to the nearest place in the sorted values. Of 100 values it takes those at 50, 5
        // and 94; a single value stands for all three.
        return withCommas(values[static_cast<size_t>(share * static_cast<double>(values.size() - 1) + 0.5)]);
    };
    return at(0.5) + " (" + at(0.05) + "–" + at(0.95) + ")";
}

static std::string toPercent(double share) {
    // Rounded, so 0.996 already shows as 100% and 0.004 as 0%.
    return std::to_string(static_cast<int>(share * 100 + 0.5)) + "%";
}

// Whether players run out of things to do.
static std::string describeDeadEnds(std::span<const GameResult> results) {
    constexpr double OFTEN = 0.1;
    const auto games = static_cast<double>(results.size());
    double shuffles = 0;
    for (const GameResult& result : results)
        shuffles += result.shuffles;
    const auto stuck = std::ranges::count(results, GameResult::NO_MOVES, &GameResult::end);
    std::string text;
    // Shuffles are told only above one in ten games: 150 in 1000 games read as "15 shuffles in 100
    // games", while 100 are passed over.
    if (shuffles > OFTEN * games)
        text += std::to_string(static_cast<int>(shuffles * 100 / games + 0.5)) + " shuffles in 100 games ";
    if (stuck > 0)
        text += toPercent(static_cast<double>(stuck) / games) + " end without a move";
    return text;
}

// A goal that no game has reached is asking for more than there is.
static std::string describeImpossible(std::span<const GameResult> results) {
    std::string text;
    // One win by whichever player shows that the goals can be reached together.
    if (std::ranges::count(results, GameResult::WON, &GameResult::end) > 0)
        return text;
    for (int goal = 0; goal < GameResult::GOALS; ++goal) {
        const auto missing = [goal](const GameResult& result) { return result.missing[goal]; };
        // The least that any game lacked decides. Goals beyond those of the level stay 0 in each
        // result and are not named, and so does everything in a game that broke off, which keeps
        // this remark away.
        if (const int least = missing(*std::ranges::min_element(results, {}, missing)); least > 0)
            text += "nobody reaches goal " + std::to_string(goal + 1) + ", which always lacks " +
                    std::to_string(least) + " or more  ";
    }
    return text;
}

std::string Report::head() const {
    std::string names = padded("", LEVEL_WIDTH);
    std::string columns = padded("level moves", LEVEL_WIDTH);
    for (const Player player : _players) {
        names += padded(PLAYER_NAMES[static_cast<int>(player)],
                        BAR_WIDTH + SHARE_WIDTH + LEFT_WIDTH + STARS_WIDTH + SCORE_WIDTH);
        columns += padded("wins", BAR_WIDTH + SHARE_WIDTH) + padded("moves left", LEFT_WIDTH) +
                   padded("★★★", STARS_WIDTH) + padded("score", SCORE_WIDTH);
    }
    return endLine(names) + endLine(columns);
}

std::string Report::line(const FieldEditorVO& level, std::span<const GameResult> results) const {
    std::string text =
        padded(std::to_string(level.id), 5, true) + padded(std::to_string(level.count), 6, true);
    text = padded(text, LEVEL_WIDTH);
    // The results must hold equally many games for each player. With 2000 results and two players,
    // the first gets 0 to 999 and the second 1000 to 1999.
    const size_t games = results.size() / _players.size();
    std::string remarks;
    for (size_t i = 0; i < _players.size(); ++i)
        text += describe(level, _players[i], results.subspan(i * games, games), remarks);
    // Takes the place of the players' remarks instead of joining them.
    if (const std::string impossible = describeImpossible(results); !impossible.empty())
        remarks = impossible;
    return endLine(text + remarks + describeDeadEnds(results));
}

std::string Report::describe(const FieldEditorVO& level, Player player, std::span<const GameResult> results,
                             std::string& remarks) const {
    std::vector<int> scores;
    int best = 0; // wins with three stars
    std::vector<int> left;
    for (const GameResult& result : results) {
        scores.push_back(result.score);
        if (result.end != GameResult::WON)
            continue;
        left.push_back(result.movesLeft);
        // Stars are counted only for a level with exactly three score targets, and their share is
        // taken of the wins, not of all games.
        best += level.scoreTargets.size() == 3 && result.score >= level.scoreTargets.back() ? 1 : 0;
    }
    const double won = static_cast<double>(left.size()) / static_cast<double>(results.size());
    // Red where hardly anybody wins, green where hardly anybody loses.
    const char* color = won < 0.2 ? "\033[31m" : won > 0.9 ? "\033[32m" : "\033[33m";
    // Padded before the colour is put around it, since padded() would count the letters of the
    // colour codes too.
    const std::string bar = padded(barOf(won), BAR_WIDTH);
    const std::string share = toPercent(won);
    const double starred = left.empty() ? 0 : best / static_cast<double>(left.size());
    const std::string stars = left.empty() ? "" : toPercent(starred);
    remarks += describeAim(level.id, player, 100 * won, 100 * starred);
    return (_isColored ? color + bar + "\033[0m" : bar) + padded(share, 5, true) +
           padded("", SHARE_WIDTH - 5) + padded(spreadOf(left), LEFT_WIDTH) + padded(stars, STARS_WIDTH) +
           padded(spreadOf(scores), SCORE_WIDTH);
}
