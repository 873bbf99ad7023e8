#include "match3/board/cells/CellBitMatrix.h"

#include "match3/board/cells/CellPosition.h"

#include <algorithm>

void CellBitMatrix::clear() {
    std::fill_n(_rows.begin(), _size, 0u);
    _filled = false;
}

void CellBitMatrix::addMatrix(const CellBitMatrix& other) {
    const int rows = std::min(_size, other._size);
    for (int row = 0; row < rows; ++row)
        _rows[row] |= other._rows[row];
    _filled = true;
}

std::string CellBitMatrix::toString() const {
    std::string text;
    for (int row = 0; row < _size; ++row) {
        text += " +" + std::to_string(row) + ": ";
        for (uint32_t bits = _rows[row]; bits; bits >>= 1)
            text += bits & 1 ? '1' : '0';
    }
    return text;
}
