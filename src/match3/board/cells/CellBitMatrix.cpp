/*
 * Writes the set as text, row by row.
 */
#include "match3/board/cells/CellBitMatrix.h"

std::string CellBitMatrix::toString() const {
    std::string text;
    for (int row = 0; row < _size; ++row) {
        text += " +" + std::to_string(row) + ": ";
        // Column 0 comes first: columns 0 and 2 give 101, an empty row no digits.
        for (uint32_t bits = _rows[row]; bits; bits >>= 1)
            text += bits & 1 ? '1' : '0';
    }
    return text;
}
