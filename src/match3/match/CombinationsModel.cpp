#include "match3/match/CombinationsModel.h"

CombinationsModel::CombinationsModel(GameFieldModel& board) : _board(board), _activation(board) {}

void CombinationsModel::clearCurrentCombinations() {
    // From the last to the first, as they may share gems.
    while (!_current.empty())
        _current.pop_back();
}
