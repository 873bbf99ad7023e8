// Moves the window after the ingredients of a level, from screen to screen: on while one of them is well
// ahead, back when all of them are on their way back, and to the first screen once the last one has none
// left.
#pragma once

#include "match3/board/GameFieldModel.h"

class IngredientFollower {
public:
    explicit IngredientFollower(GameFieldModel& board) : _board(board), _field(board.longField()) {}

    // Moves the window as far as it may go; true when it moved.
    bool moveFieldByIngredients();

private:
    bool moveOnPath(bool forward);
    bool checkEndScreen();
    bool isMovingValid(CellPosition position) const;
    std::vector<CellModel*> ingredientCells() const;
    bool isAllIngredientsAtBackLines() const;
    CellPosition backDirection() const;
    CellPosition directionOf(const CellModel& ingredient) const;
    bool isOnStraightLine(const CellModel& ingredient) const;

    GameFieldModel& _board;
    LongField& _field;
};
