/*
 * Converts between the row, column and index of a place in a grid that is numbered row by row, and
 * does the checks that this needs. A size is validated once, in its constructor, and the
 * conversions then test their arguments against it before any arithmetic. The index generator
 * stands apart: it deals in entity numbers, not places.
 */
#include "attic/entities/FieldUtil.h"

#include <limits>
#include <stdexcept>

namespace entities {

// The product is taken in 64 bits, so a size too large for int is detected before the plain
// multiplication below. 50000 by 50000 gives 2500000000, which is above 2147483647, and throws.
// Zero rows or columns are accepted and give no cells.
static int countCells(int rows, int columns) {
    if (rows < 0 || columns < 0 || int64_t{rows} * columns > std::numeric_limits<int>::max())
        throw std::out_of_range("No field has " + std::to_string(rows) + " rows of " +
                                std::to_string(columns));
    return rows * columns;
}

SizeFactor::SizeFactor(int rows, int columns)
    : rows(rows),
      columns(columns),
      cells(countCells(rows, columns)) {}

std::string SizeFactor::toString() const {
    return "{rows:" + std::to_string(rows) + ", columns:" + std::to_string(columns) +
           ", cells:" + std::to_string(cells) + "}";
}

ShapeFactor::ShapeFactor(int rows, int columns, std::vector<bool> matrix)
    : SizeFactor(rows, columns),
      shapeMatrix(std::move(matrix)) {
    // This has to come before resize(), which would silently cut a matrix that is too long.
    if (std::ssize(shapeMatrix) > cells)
        throw std::length_error("The size of the matrix exceeds the number of available cells");
    // A 2 by 2 shape with the matrix {false} becomes {false, true, true, true}, so `cells` drops
    // from 4 to 3. From then on `cells` is a count of covered places and no longer the limit of an
    // index into the matrix.
    shapeMatrix.resize(cells, true);
    cells = static_cast<int>(std::count(shapeMatrix.begin(), shapeMatrix.end(), true));
}

int IndexGenerator::getNext() {
    if (_released.empty())
        return _fresh++;
    const int index = _released.back();
    _released.pop_back();
    return index;
}

// Indexes not yet handed out and those already waiting are ignored, so the same index can't be
// given to two holders by a double release.
void IndexGenerator::release(int index) {
    if (index >= 0 && index < _fresh && std::ranges::count(_released, index) == 0)
        _released.push_back(index);
}

static bool isBelow(int value, int limit, bool isStrict, const std::string& what) {
    const bool isValid = value >= 0 && value < limit;
    if (!isValid && isStrict)
        throw std::out_of_range(what + " value is out of range");
    return isValid;
}

bool FieldUtil::isIndexValid(int index, const SizeFactor& size, bool isStrict) {
    return isBelow(index, size.cells, isStrict, "Index");
}

bool FieldUtil::isColumnValid(int column, const SizeFactor& size, bool isStrict) {
    return isBelow(column, size.columns, isStrict, "Column");
}

bool FieldUtil::isRowValid(int row, const SizeFactor& size, bool isStrict) {
    return isBelow(row, size.rows, isStrict, "Row");
}

int FieldUtil::getIndex(int row, int column, const SizeFactor& size) {
    isRowValid(row, size, true);
    isColumnValid(column, size, true);
    return row * size.columns + column;
}

int FieldUtil::getRow(int index, const SizeFactor& size) {
    // With zero columns there are no cells, so this throws before the division by zero.
    isIndexValid(index, size, true);
    return index / size.columns;
}

int FieldUtil::getColumn(int index, const SizeFactor& size) {
    isIndexValid(index, size, true);
    return index % size.columns;
}

double FieldUtil::getDegToCellByRelativeRowColumn(Point offset, bool isReversed) {
    static constexpr Point CLOCKWISE[] = {{0, -1}, {1, -1}, {1, 0},  {1, 1},
                                          {0, 1},  {-1, 1}, {-1, 0}, {-1, -1}};
    // The offset {1, 0} is found at step 2 and gives 90, or -90 when reversed. The offset {0, 0}
    // isn't in the list.
    for (int step = 0; step < std::ssize(CLOCKWISE); ++step)
        if (CLOCKWISE[step].x == offset.x && CLOCKWISE[step].y == offset.y)
            return step * 45 - (isReversed ? 180 : 0);
    return std::numeric_limits<double>::quiet_NaN();
}

}
