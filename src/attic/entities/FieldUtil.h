// Sizes, shapes and indexes of the field of entities.
//
// This folder describes a board in a second way, as cells and elements that each point to a record of their
// type. The game plays on match3/board.
#pragma once

#include "platform/basics/Geometry.h"

#include <string>
#include <vector>

namespace entities {

struct SizeFactor {
    SizeFactor(int rows, int columns); // throws where there is no such size

    std::string toString() const;

    int rows, columns, cells;
};

// The places within a size that one entity covers; `cells` counts only those.
struct ShapeFactor : SizeFactor {
    // Row by row. The places that the matrix doesn't reach are covered.
    ShapeFactor(int rows, int columns, std::vector<bool> matrix = {});

    std::vector<bool> shapeMatrix;
};

// Hands out the indexes that were given back before it takes new ones.
class IndexGenerator {
public:
    int getNext();
    void release(int index); // one that is not out is ignored

private:
    int _fresh = 0;
    std::vector<int> _released;
};

namespace FieldUtil {

// A strict test throws std::out_of_range instead of answering false.
bool isIndexValid(int index, const SizeFactor& size, bool isStrict = false);
bool isColumnValid(int column, const SizeFactor& size, bool isStrict = false);
bool isRowValid(int row, const SizeFactor& size, bool isStrict = false);

// These are always strict.
int getIndex(int row, int column, const SizeFactor& size);
int getRow(int index, const SizeFactor& size);
int getColumn(int index, const SizeFactor& size);

// Clockwise from up. Not a number where the offset leads to no neighbour.
double getDegToCellByRelativeRowColumn(Point offset, bool isReversed = false);

}

}
