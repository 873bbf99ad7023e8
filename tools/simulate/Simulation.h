// Plays games, one process on each core, so that a game that crashes or never ends takes no other along.
#pragma once

#include "Player.h"

#include <functional>
#include <memory>
#include <span>
#include <string>
#include <vector>

struct Game {
    std::shared_ptr<const FieldEditorVO> level;
    Player player = Player::CARELESS;
    uint64_t seed = 1;
    bool hasHelpers = false; // boosters and heroes' skills, used by chance
};

struct GameResult {
    enum End { NOT_PLAYED, RUNNING, WON, LOST, NO_MOVES, BROKEN };

    End end = NOT_PLAYED;
    int turns = 0;
    int shuffles = 0;  // because no move was left
    int movesLeft = 0; // when it was won
    int score = 0;
    static constexpr int GOALS = 8;
    int missing[GOALS] = {}; // of each goal, at the end
    int process = 0;         // that plays it
    char brokenRule[200] = {};
};

// Plays one game and checks the board before every move. `watch` hears of each move before it is made,
// and of none before a booster or where the board breaks a rule.
GameResult playGame(const Game& game, const std::function<void(LevelPlay&, Move)>& watch = {});

// In the order of the games. From time to time `progress` gets those of the first games, up to the first one
// that still runs.
std::vector<GameResult> playGames(const std::vector<Game>& games, int processes,
                                  const std::function<void(std::span<const GameResult>)>& progress = {});
