// The cells that a board shows now, and questions about all of them.
#pragma once

#include "match3/board/CombinationsConfig.h"
#include "match3/board/cells/CellModel.h"

#include <span>
#include <vector>

struct BoardContext;
struct FieldEditorVO;

class FieldUtils {
public:
    using Walk = CombinationsConfig::Walk;

    // The board has the level's size, and gets a cell for every place before anybody asks for one.
    FieldUtils(const FieldEditorVO& level, BoardContext& context);
    void place(CellModel& cell, CellPosition position);

    int rowCount() const { return _rowCount; }
    int columnCount() const { return _columnCount; }
    int cellViewWidth() const { return _cellViewWidth; }
    int cellViewHeight() const { return _cellViewHeight; }

    // Every cell, row by row from the top, each row from the left; never none.
    std::span<CellModel* const> cells() const { return _cells; }
    std::span<CellModel* const> getCellsRow(int row) const;
    std::vector<CellModel*> getCellsColumn(int column) const;
    // None outside the board.
    CellModel* getCellAt(int row, int column) const {
        return static_cast<unsigned>(row) < static_cast<unsigned>(_rowCount) &&
                       static_cast<unsigned>(column) < static_cast<unsigned>(_columnCount)
                   ? _cells[row * _columnCount + column]
                   : nullptr;
    }
    CellModel* getCellAt(CellPosition position) const { return getCellAt(position.row, position.column); }
    CellModel* getCellByEntity(const FieldEntity& entity) const {
        return getCellAt(entity.row(), entity.column());
    }

    // A subtype of -1 means any.
    std::vector<CellModel*> getCellsByTypeSubtype(int type, int subType = -1) const;
    std::vector<GemPtr> getGemsByTypeSubtype(int type, int subType = -1) const;
    bool hasGemsByType(int type) const;
    std::vector<GemPtr> getCurrentGemsList(bool randomSort = false) const;
    std::vector<FeaturePtr> getCellFeatures(int type) const;
    // The way from a cell to the edge or to a closed door, the cell itself left out.
    std::vector<CellModel*> getCellsFromStartToDirection(int direction, const CellModel& start) const;

    // Every way in which a cell can be part of a match: at the end or in the middle of a line, and at the
    // corner of a square where the rules know squares.
    std::span<const Walk> directionsPatterns() const;
    // Whether a gem of this colour in the cell would be part of a match, and the gems that it would match
    // with. Without a colour, the cell's own gem is asked about.
    bool hasComboAroundCell(const CellModel& cell, int color = -1, bool ignoreDoors = false) const;
    std::vector<GemPtr> getOtherComboGemsSameColor(const CellModel& cell, int color = -1,
                                                   bool ignoreDoors = false) const;

    // Matches as they stand: a line of three anywhere, or one that this cell's gem is part of. Where
    // the rules know squares, they count as lines.
    bool hasLine() const;
    bool isInMatch(const CellModel& cell) const;
    // Whether exchanging two neighbours' gems makes a line; and whether any exchange does. On a board without
    // lines that is what a whole search would say.
    bool isSwapMatching(const CellModel& a, const CellModel& b) const;
    bool hasSwap() const;

private:
    const Walk* findWalk(const CellModel& cell, int color, bool ignoreDoors) const;
    bool wouldMatch(const CellModel& cell, const CellModel& from) const;

    BoardContext& _context;
    std::vector<CellModel*> _cells;
    int _rowCount;
    int _columnCount;
    int _cellViewWidth;
    int _cellViewHeight;
};
