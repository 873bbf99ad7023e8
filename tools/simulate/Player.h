// Players who need no picture of the board.
#pragma once

#include "match3/mechanics/moves/MoveSearch.h"
#include "match3/turn/LevelPlay.h"

#include <optional>
#include <vector>

// The careless one makes any move. The clever one sees what a move clears, and what the level asks for, but
// no further than that.
enum class Player { CARELESS, CLEVER };
inline constexpr const char* PLAYER_NAMES[] = {"careless", "clever"};

// What the player could do now.
std::vector<Move> findMoves(GameFieldModel& board);
// The first move of a level with a lesson. It lacks a cell where the lesson points beside the board.
std::optional<Move> findLessonMove(const GameFieldModel& board);
Move chooseMove(Player player, GameFieldModel& board, const std::vector<Move>& moves, Random& random);
// Swaps, or draws the longest chain that it finds from a chain gem. False when the board refuses.
bool makeMove(LevelPlay& play, Move move);
