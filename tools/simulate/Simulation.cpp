/*
 * Plays games to their end and notes for each how it ended or which rule was broken. One function
 * plays a single game in the calling process. The other forks workers that take game after game
 * from a counter in shared memory and write the results beside it, while the parent collects dead
 * workers, replaces those that failed and reports finished games in order. A crash or an endless
 * turn thus costs one result, and the others go on.
 */
#include "Simulation.h"

#include "BoardCheck.h"
#include "Helper.h"
#include "Referee.h"

#include <algorithm>
#include <atomic>
#include <csignal>
#include <cstring>
#include <sys/mman.h>
#include <sys/wait.h>
#include <system_error>
#include <unistd.h>
#include <utility>

static constexpr int SECONDS_MAX = 20; // for one game
static constexpr int TURNS_MAX = 10000;

static void breakOff(GameResult& result, const std::string& rule) {
    result.end = GameResult::BROKEN;
    // Copies one byte less than there is room for. The array starts out zeroed, so even a rule
    // that was cut off ends with a zero.
    std::strncpy(result.brokenRule, rule.c_str(), sizeof result.brokenRule - 1);
}

static GameResult::End endOf(LevelPlay::State state) {
    switch (state) {
    case LevelPlay::State::WON:
        return GameResult::WON;
    case LevelPlay::State::NO_MOVES:
        return GameResult::NO_MOVES;
    default:
        return GameResult::LOST;
    }
}

// What a booster does to the board costs no move.
static std::string useHelper(LevelPlay& play, uint64_t seed) {
    // Taken before the booster runs, to be compared with the count after it.
    const int count = play.board().count();
    const auto helper = std::make_shared<Helper>(seed);
    if (!play.controller().runBoosterOrSkillCommand(helper))
        return "a booster is refused";
    play.run();
    if (play.state() == LevelPlay::State::STUCK)
        return std::string("the turn stopped half-way after a ") + helper->kind();
    // Compared only while the level waits for a move; once it has ended, the count is not looked
    // at.
    return play.state() != LevelPlay::State::WAITING || play.board().count() == count
               ? ""
               : std::string("a move was counted for a ") + helper->kind();
}

// Each round checks the board, perhaps uses a helper, and otherwise makes one move and checks what
// it did. The first broken rule ends the game, and the goals, moves left and score are then not
// filled in.
GameResult playGame(const Game& game, const std::function<void(LevelPlay&, Move)>& watch) {
    GameResult result;
    LevelPlay play(game.level, game.seed);
    GameFieldModel& board = play.board();
    // The player draws from numbers of its own, seeded differently from the level but still fixed
    // by the game's seed.
    Random random(~game.seed);
    std::optional<Referee> referee;
    if (game.hasHelpers)
        referee.emplace(play);
    bool isHelped = false;
    while (play.state() == LevelPlay::State::WAITING) {
        const int count = board.count();
        const std::vector<Move> moves = findMoves(board);
        std::string rule = findBrokenRule(play);
        if (rule.empty() && moves.empty())
            rule = "a move that there is was not found";
        if (rule.empty() && referee)
            rule = referee->brokenRule();
        // Before every other move, and never before the lesson's.
        if (rule.empty() && game.hasHelpers && result.turns > 0 && !isHelped && random.below(2) == 0) {
            // Keeps two helpers from following each other. The next round starts afresh, because
            // the helper may have changed the moves or ended the level.
            isHelped = true;
            if (watch)
                watch(play, {});
            rule = useHelper(play, random.next());
            if (rule.empty())
                continue;
        }
        isHelped = false;
        if (!rule.empty()) {
            breakOff(result, rule);
            if (watch)
                watch(play, {});
            return result;
        }
        // A board that was just shuffled has no hint.
        result.shuffles += board.availableCombination.empty() ? 1 : 0;
        const std::optional<Move> lesson = result.turns == 0 ? findLessonMove(board) : std::nullopt;
        const Move move = lesson ? *lesson : chooseMove(game.player, board, moves, random);
        if (watch)
            watch(play, move);
        ++result.turns;
        if (!makeMove(play, move))
            breakOff(result, lesson ? "the lesson's move is refused" : "a move that was found is refused");
        else if (play.state() == LevelPlay::State::WAITING && board.count() != count - 1 &&
                 !board.freezeStepOrTimeCounter)
            breakOff(result, "the move was not counted");
        else if (play.state() == LevelPlay::State::STUCK)
            breakOff(result, "the turn stopped half-way");
        else if (result.turns > TURNS_MAX)
            breakOff(result, "the level does not end");
        if (result.end == GameResult::BROKEN)
            return result;
    }
    result.end = endOf(play.state());
    // Only the first GOALS goals fit into the result.
    for (int i = 0; i < std::min<int>(std::ssize(board.objectives()), GameResult::GOALS); ++i)
        result.missing[i] = board.objectives()[i]->objectiveCount() - board.objectives()[i]->currentCount();
    result.movesLeft = std::max(board.countAfterWin(), 0);
    result.score = play.score();
    return result;
}

namespace {

// The results, where all processes see them. Each process takes the next game that nobody has begun.
class Table {
public:
    explicit Table(const std::vector<Game>& games)
        : _games(games),
          _size(sizeof(Shared) + games.size() * sizeof(GameResult)) {
        // Shared and anonymous, so that parent and workers see the same pages after fork(). It has
        // to be mapped before the first worker starts.
        void* memory = mmap(nullptr, _size, PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
        if (memory == MAP_FAILED)
            throw std::system_error(errno, std::generic_category(), "no memory for the results");
        _shared = new (memory) Shared;
        _results = new (_shared + 1) GameResult[games.size()];
    }
    Table(const Table&) = delete;
    ~Table() { munmap(_shared, _size); }

    // Returns only in the parent. The worker stays in the loop until the games run out and then
    // exits.
    void startProcess() {
        const pid_t process = fork();
        if (process < 0)
            throw std::system_error(errno, std::generic_category(), "no process for the games");
        if (process > 0)
            return;
        // The atomic step gives each game to one worker only, including workers that were started
        // later.
        for (size_t i = _shared->next++; i < _games.size(); i = _shared->next++) {
            _results[i].process = getpid();
            _results[i].end = GameResult::RUNNING;
            // Set anew for each game, which replaces the alarm of the one before. Nothing here
            // handles SIGALRM, so it kills the worker, and the parent learns of it through
            // waitpid().
            alarm(SECONDS_MAX);
            GameResult result = playGame(_games[i]);
            // The real end is held back and stored last, so that the parent does not take a result
            // that is only half copied for a finished one.
            const GameResult::End end = std::exchange(result.end, GameResult::RUNNING);
            _results[i] = result;
            std::atomic_ref(_results[i].end).store(end);
        }
        // Leaves without flushing stdio buffers. fork() copies what the parent has not written
        // yet, such as the head of the report, and a normal exit could print it again.
        _exit(0);
    }

    // Marks the game as broken that this process was playing when it crashed or ran out of time.
    void noteCrash(int process, int signal) {
        for (GameResult& result : results())
            if (result.end == GameResult::RUNNING && result.process == process)
                breakOff(result, signal == SIGALRM ? "a turn does not end" : strsignal(signal));
    }

    std::span<GameResult> results() const { return {_results, _games.size()}; }
    // The results from the first game on, up to the first one that has not ended.
    std::span<const GameResult> firstResults() {
        // Relies on the order of End: NOT_PLAYED and RUNNING come before all the ends. _done only
        // grows, so finished games are not looked at twice.
        while (_done < _games.size() && std::atomic_ref(_results[_done].end).load() > GameResult::RUNNING)
            ++_done;
        return {_results, _done};
    }

private:
    // Aligned for any ordinary type, because the results begin right behind it.
    struct alignas(std::max_align_t) Shared {
        std::atomic<size_t> next = 0;
    };

    const std::vector<Game>& _games;
    size_t _size;
    Shared* _shared;
    GameResult* _results;
    size_t _done = 0;
};

}

std::vector<GameResult> playGames(const std::vector<Game>& games, int processes,
                                  const std::function<void(std::span<const GameResult>)>& progress) {
    constexpr useconds_t PAUSE = 20'000;
    Table table(games);
    for (int i = 0; i < processes; ++i)
        table.startProcess();
    while (processes > 0) {
        int status = 0;
        if (const pid_t process = waitpid(-1, &status, WNOHANG); process > 0) {
            if (status != 0) {
                // A worker that exited with an error instead of dying by a signal is noted as
                // SIGABRT. Its replacement leaves the number of workers as it was.
                table.noteCrash(process, WIFSIGNALED(status) ? WTERMSIG(status) : SIGABRT);
                table.startProcess();
            } else {
                // A status of 0 means that the worker found no more games, so it needs no
                // successor.
                --processes;
            }
        } else {
            usleep(PAUSE);
        }
        // Called once more after the last worker is gone, so the final results are reported before
        // the function returns.
        if (progress)
            progress(table.firstResults());
    }
    return {table.results().begin(), table.results().end()};
}
