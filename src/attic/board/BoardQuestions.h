// What could be asked of a board, or done to it, although nothing in the game does.
#pragma once

#include "match3/board/machinery/LongField.h"
#include "match3/match/GemCombinationModel.h"
#include "match3/mechanics/moves/DimmerCommand.h"

#include <string>

namespace BoardQuestions {

// Calls `process` with the row and the column of every cell, row by row from the top.
void iterateMapProcessor(const FieldUtils& fieldUtils, auto process) {
    for (const CellModel* cell : fieldUtils.cells())
        process(cell->row(), cell->column());
}
int cellViewSize(const FieldUtils& fieldUtils, bool isHD);
// The smallest rectangle that holds every cell that is no hole.
struct RealFieldSize {
    int realRowCount = 1;
    int realColumnCount = 1;
    void setRealFieldSize(const FieldUtils& fieldUtils);
};
// How many cells carry a feature of that type, or any with -1.
int calcCellFeatures(const FieldUtils& fieldUtils, int type = -1);

// Gems by their places, which may lie outside the board.
BaseGemModel* getCellEntityAt(const FieldUtils& fieldUtils, int row, int column);
void addEntityToCellAt(FieldUtils& fieldUtils, int row, int column, GemPtr gem);
void removeEntityFromCellAt(FieldUtils& fieldUtils, int row, int column);
// From a type and a code with a line between them: "2_4" is a yellow gem that bursts both ways aslant.
GemPtr generateByComplexType(GameFieldModel& board, const std::string& text);

bool isCellEnabledToActivate(const CellModel& cell);
bool hasFeatureTypes(const CellModel& cell, std::initializer_list<int> types); // one of them is enough
// Whether it holds a feature or a gem of any of these types.
bool isHasEntity(const CellModel& cell, std::initializer_list<int> featureTypes,
                 std::initializer_list<int> gemTypes = {});
// The neighbours at its corners, unless a closed door cuts them off.
inline CellModel* topLeftCell(const CellModel& cell) {
    return cell.getNeighborAt(DirectionType::UP_LEFT);
}
inline CellModel* topRightCell(const CellModel& cell) {
    return cell.getNeighborAt(DirectionType::UP_RIGHT);
}
inline CellModel* bottomLeftCell(const CellModel& cell) {
    return cell.getNeighborAt(DirectionType::DOWN_LEFT);
}
inline CellModel* bottomRightCell(const CellModel& cell) {
    return cell.getNeighborAt(DirectionType::DOWN_RIGHT);
}
std::vector<int> gravityIn(const CellModel& cell); // the directions in which gems arrive
// Whether the neighbour, also one beyond the window, is no hole and not shut in.
bool hasCellOpenedNeighborByDirection(LongField& field, const CellModel& cell, int direction);
// Whether the last shot of the witch guns makes elements of the type.
bool isWitchGunShootedBy(GameFieldModel& board, int type);

// The gems and features that took a hit, also those that survived it.
std::vector<std::shared_ptr<FieldEntity>> entitiesToMatch(const GemCombinationModel& combination);
// Gives time to every timer bomb, also to those in a combination.
void modifyTimerBombsCount(GameFieldModel& board, int delta);
// Clears the neighbours that could be matched.
void enableTargetNeighborsEntity(DimmerCommand& dimmer, const CellModel& cell);

}
