// ./simulate: how hard levels are, and whether the board keeps its rules.
#include "Report.h"

#include "match3/board/level/BossLevelModel.h"
#include "match3/board/level/LevelCatalogue.h"
#include "match3/board/level/TextBoard.h"

#include <algorithm>
#include <charconv>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <string_view>
#include <thread>
#include <unistd.h>
#include <utility>

namespace {

// What the command line asks for. Without levels all that were read are played, and without files
// those in content/levels are read.
struct Options {
    std::vector<std::pair<int, int>> levels; // first and last
    std::vector<std::string> files;
    std::vector<Player> players = {Player::CARELESS, Player::CLEVER};
    int games = 1000;
    int seed = 1;
    bool watch = false;
    bool hasHelpers = false;
};

int toNumber(std::string_view text) {
    int number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // The whole text must be a number. "12x" stops before its end, an empty text is an error for
    // from_chars, and a number too large for int is refused too.
    if (error != std::errc() || end != text.data() + text.size() || number < 0)
        throw std::runtime_error("'" + std::string(text) + "' is no number; see ./simulate --help");
    return number;
}

// Goes through the words once. Known options come first, then names of existing files, and what
// remains must be a level or a range of levels.
Options readOptions(std::span<char* const> arguments) {
    Options options;
    for (size_t i = 0; i < arguments.size(); ++i) {
        const std::string_view word = arguments[i];
        const auto value = [&]() -> std::string_view {
            // Moves the loop's own index on, so the value is not read again as a word of its own.
            // Call it once for each option that takes a value.
            if (++i == arguments.size())
                throw std::runtime_error(std::string(word) + " needs a value; see ./simulate --help");
            return arguments[i];
        };
        if (word == "--games") {
            // At least one game, since the report divides by the number of games.
            options.games = std::max(toNumber(value()), 1);
        } else if (word == "--seed") {
            options.seed = toNumber(value());
        } else if (word == "--watch") {
            options.watch = true;
        } else if (word == "--boosters") {
            options.hasHelpers = true;
        } else if (word == "--player") {
            const std::string_view name = value();
            const auto found = std::ranges::find(PLAYER_NAMES, name);
            if (found == std::end(PLAYER_NAMES))
                throw std::runtime_error("there is no player '" + std::string(name) +
                                         "'; see ./simulate --help");
            // The place of the name becomes the enum's value, so PLAYER_NAMES must keep the order
            // of Player.
            options.players = {static_cast<Player>(found - std::begin(PLAYER_NAMES))};
        } else if (std::filesystem::exists(word)) {
            // Tested before numbers, so a file called "12" is read as a file and not as level 12.
            options.files.emplace_back(word);
        } else {
            // Without a dash npos is cut down to the length of the word: "12" gives 12 to 12, and
            // "12-20" gives 12 to 20. In "-5" the first number is empty, which is refused.
            const size_t dash = std::min(word.find('-'), word.size());
            const int first = toNumber(word.substr(0, dash));
            options.levels.emplace_back(first, dash < word.size() ? toNumber(word.substr(dash + 1)) : first);
        }
    }
    return options;
}

// Reads all files into one catalogue and returns the wanted levels in the order of its ids. An
// unreadable file, a level that can't be played or an empty choice throws, so no game begins with
// part of the levels.
std::vector<std::shared_ptr<const FieldEditorVO>> readLevels(const Options& options) {
    std::vector<std::string> files = options.files;
    if (files.empty() && std::filesystem::exists("content/levels"))
        for (const auto& entry : std::filesystem::directory_iterator("content/levels"))
            if (entry.path().extension() == ".json")
                files.push_back(entry.path());
    // A directory lists its files in no fixed order; sorting makes each run read them alike.
    std::ranges::sort(files);

    LevelCatalogue catalogue;
    for (const std::string& file : files) {
        std::ifstream stream(file);
        std::string text(std::istreambuf_iterator<char>(stream), {});
        // A file may hold a single level.
        if (const size_t first = text.find_first_not_of(" \t\r\n"); first != text.npos && text[first] == '{')
            text = "[" + text + "]";
        if (!catalogue.read(std::move(text)))
            throw std::runtime_error(file + " is no JSON");
    }
    std::vector<std::shared_ptr<const FieldEditorVO>> levels;
    for (const int id : catalogue.ids()) {
        // Both ends of a range belong to it. A level in several ranges is still taken once,
        // because the loop goes over the ids and not over the ranges.
        const bool isWanted = std::ranges::any_of(
            options.levels, [id](const auto& range) { return id >= range.first && id <= range.second; });
        if (!options.levels.empty() && !isWanted)
            continue;
        auto level = catalogue.getLevelById(id);
        if (!level) // the catalogue has printed what is wrong with it
            throw std::runtime_error("level " + std::to_string(id) + " can't be played");
        levels.push_back(std::move(level));
    }
    if (levels.empty())
        throw std::runtime_error("there are no such levels; see ./simulate --help");
    return levels;
}

// Handed to playGame() as its `watch`. Before a booster or a broken rule the move is empty, and
// then only the board and its numbers are printed.
void showMove(LevelPlay& play, Move move) {
    const GameFieldModel& board = play.board();
    std::printf("%s\n%d moves left, score %d, goals", toText(board).c_str(), board.count(), play.score());
    for (const ObjectivePtr& goal : board.objectives())
        std::printf(" %d/%d", goal->currentCount(), goal->objectiveCount());
    if (const BossLevelModel* boss = play.board().bossLevelModel())
        std::printf(", the boss has %d of %d lives", boss->life(), boss->lifeMax());
    if (move.from)
        std::printf("\nmove: row %d, column %d", move.from->row(), move.from->column());
    if (move.to)
        std::printf(" with row %d, column %d", move.to->row(), move.to->column());
    std::printf("\n\n");
}

void watch(const Game& game) {
    const GameResult result = playGame(game, showMove);
    // Indexed by GameResult::End, so both must keep the same order. The first two are blank
    // because playGame() does not return a game that is unplayed or still running. The rule
    // printed behind it is empty unless the game broke.
    static constexpr const char* ENDS[] = {"",        "", "Won", "Lost", "Lost: no move is left to make",
                                           "Broken: "};
    std::printf("%s%s\n", ENDS[result.end], result.brokenRule);
}

// Names the games that broke a rule, each with the command that shows it again.
void showBroken(const std::vector<Game>& games, const std::vector<GameResult>& results) {
    constexpr int SHOWN = 20;
    int broken = 0;
    for (size_t i = 0; i < games.size(); ++i) {
        // The count goes up for each broken game, even those no longer printed, so the last line
        // can tell how many were left out: 25 broken games give 20 entries and "in 5 more games".
        if (results[i].end != GameResult::BROKEN || ++broken > SHOWN)
            continue;
        // The seed, the player and the boosters must all be those of the game, or the command
        // would play another one. The heading goes with the first entry only.
        std::printf("%s  level %d, move %d: %s\n    ./simulate %d --player %s --seed %llu%s --watch\n",
                    broken == 1 ? "\nThe board broke its rules.\n" : "", games[i].level->id, results[i].turns,
                    results[i].brokenRule, games[i].level->id,
                    PLAYER_NAMES[static_cast<int>(games[i].player)],
                    static_cast<unsigned long long>(games[i].seed), games[i].hasHelpers ? " --boosters" : "");
    }
    if (broken > SHOWN)
        std::printf("  and in %d more games\n", broken - SHOWN);
}

// Gives the exit code of the program: 0 when no game broke a rule, 1 when one did. Errors that are
// thrown become 2 in main().
int run(const Options& options) {
    const auto levels = readLevels(options);
    if (options.watch) {
        // Watching plays a single game: the first level with the first player and the seed as
        // given.
        watch({levels.front(), options.players.front(), static_cast<uint64_t>(options.seed),
               options.hasHelpers});
        return 0;
    }
    // The order is by level, then player, then seed; showLevels() and Report::line() cut the
    // results by it. Each player gets the same seeds for a level, with the default options 1 to
    // 1000, so players are compared on equal terms.
    std::vector<Game> games;
    for (const auto& level : levels)
        for (const Player player : options.players)
            for (int i = 0; i < options.games; ++i)
                games.push_back({level, player, static_cast<uint64_t>(options.seed) + i, options.hasHelpers});

    const Report report(options.players, isatty(STDOUT_FILENO));
    std::fputs(report.head().c_str(), stdout);
    // With 1000 games and two players a level takes 2000 results, so the third level is printed
    // once 6000 games from the start have ended.
    const size_t perLevel = options.games * options.players.size();
    // Lives outside the lambda, because each call gets all finished results again and must go on
    // after the last level printed.
    size_t shown = 0;
    const auto showLevels = [&](std::span<const GameResult> results) {
        for (; (shown + 1) * perLevel <= results.size(); ++shown)
            std::fputs(report.line(*levels[shown], results.subspan(shown * perLevel, perLevel)).c_str(),
                       stdout);
        std::fflush(stdout);
    };
    // hardware_concurrency() may return 0 when the number is unknown, and without a worker no game
    // would be played.
    const int cores = std::max(static_cast<int>(std::thread::hardware_concurrency()), 1);
    const std::vector<GameResult> results = playGames(games, cores, showLevels);
    showBroken(games, results);
    const bool isSound = std::ranges::find(results, GameResult::BROKEN, &GameResult::end) == results.end();
    if (isSound)
        std::printf("\nThe board kept its rules in all %s games.\n",
                    withCommas(static_cast<int>(games.size())).c_str());
    return isSound ? 0 : 1;
}

}

int main(int count, char** words) {
    // Leaves out the first word, which is the program's name.
    const std::span arguments(words + 1, count - 1);
    try {
        return run(readOptions(arguments));
    } catch (const std::exception& problem) {
        std::fprintf(stderr, "%s\n", problem.what());
        return 2;
    }
}
