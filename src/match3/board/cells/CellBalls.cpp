// How balls keep the way ahead of them free, and roll along it.
#include "match3/board/cells/CellModel.h"
#include "match3/board/machinery/BallsSettings.h"

void CellModel::reserveBallPathes(BallsSettings& balls) {
    for (CellModel* cell : balls.findBallsInField()) {
        const std::vector<CellModel*>* path = balls.getPath(*cell->_gem);
        const int next = balls.getNextCellIndex(*cell->_gem);
        // A ball that has not moved yet claims nothing.
        if (!path || next <= 0)
            continue;
        for (size_t i = next; i < path->size(); ++i) {
            CellModel* free = (*path)[i];
            if (free->_closedArea || !(*path)[i - 1]->isNeighborCell(*free, true) || free->_gem ||
                free->isClaimed())
                break;
            free->_claim = cell->_gem;
        }
    }
}

bool CellModel::moveBallByPath(BallsSettings& balls) {
    CellModel* next = _gem ? balls.getNextPathStep(*this) : nullptr;
    if (!next)
        return false;
    moveGemTo(*next);
    return true;
}
