// Boards drawn as text, for tests and logs.
//
//     "R  G| #\n"     one row a line, one word a cell
//     ".  S2 B~"
//
// A word starts with what the cell holds:
//     .  nothing        #  a hole         ?  left to chance (only where a generator fills the board)
//     R O Y G B V       the colours red, orange, yellow, green, blue, violet
//     S P C L           stone, patch (which does not fall), cocoon, ingredient; other gems by their number
// What follows says more, in any order:
//     - | + x o @       bombs: row, column, cross, diagonals, around, big around
//     ! * % &           timer bomb, colour bomb, painter bomb, bug
//     1 to 9            its layers, after a letter
//     ~ =               a reed or a layer of grid on it
//     ^ _ $             its cell is a spawn of gems, a cushion, an exit for ingredients
#pragma once

#include "match3/board/GameFieldModel.h"

#include <memory>
#include <string>
#include <string_view>

// The level of such a drawing, six colours, no goal, 20 moves. A test may add to it before it builds a board.
FieldEditorVO levelFromText(std::string_view rows);

// Its board with exactly these gems, and without a generator.
std::unique_ptr<GameFieldModel> boardFromText(std::string_view rows, uint64_t seed = 1);
std::unique_ptr<GameFieldModel> boardFromLevel(const FieldEditorVO& level, uint64_t seed = 1);

// The drawing of what a board holds now, columns aligned, without a line break at the end. Spawns, cushions
// and exits are left out.
std::string toText(const GameFieldModel& board);
