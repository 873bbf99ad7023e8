// A set of board positions, one bit each.
#pragma once

#include <array>
#include <cstdint>
#include <string>

// Levels with more rows or columns are refused when they are read.
inline constexpr int BOARD_SIZE_MAX = 32;

class CellBitMatrix {
public:
    explicit CellBitMatrix(int rowCount = 0) : _size(rowCount) {}

    int size() const { return _size; }
    // Whether anything was added since the last `clear`.
    bool isFilled() const { return _filled; }

    void clear() {
        _rows = {};
        _filled = false;
    }
    void addPosition(int row, int column) {
        if (static_cast<unsigned>(row) < static_cast<unsigned>(_size))
            _rows[row] |= 1u << column;
        _filled = true;
    }
    bool hasPosition(int row, int column) const {
        return static_cast<unsigned>(row) < static_cast<unsigned>(_size) && (_rows[row] >> column & 1u);
    }
    void addMatrix(const CellBitMatrix& other) {
        for (int row = 0, rows = _size; row < rows; ++row)
            _rows[row] |= other._rows[row];
        _filled = true;
    }
    uint32_t row(int row) const { return _rows[row]; }

    std::string toString() const;

private:
    int _size;
    bool _filled = false;
    std::array<uint32_t, BOARD_SIZE_MAX> _rows{};
};
