// A place on a board, or a step between two places. Rows grow downwards.
#pragma once

#include <string>

struct CellPosition {
    int row = 0;
    int column = 0;

    friend constexpr bool operator==(CellPosition, CellPosition) = default;
    friend constexpr CellPosition operator+(CellPosition a, CellPosition b) {
        return {a.row + b.row, a.column + b.column};
    }
    friend constexpr CellPosition operator-(CellPosition a, CellPosition b) {
        return {a.row - b.row, a.column - b.column};
    }

    std::string toString() const {
        return "{row:" + std::to_string(row) + ", column:" + std::to_string(column) + "}";
    }
};
