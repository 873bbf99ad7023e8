// Lets a combination take effect: features absorb their hit, goals count, special gems go off.
#pragma once

#include "match3/match/GemCombinationModel.h"

#include <memory>
#include <vector>

class GemActivateFabricGenerator {
public:
    explicit GemActivateFabricGenerator(GameFieldModel& board) : _board(board) {}

    void activate(GemCombinationModel& combination);

private:
    std::unique_ptr<GemCombinationModel> tryGenerateSubCombination(const GemPtr& gem);
    void activateCellFeatures(GemCombinationModel& combination, bool checkInitiator);
    void addToCollection(GemCombinationModel& blast, CellModel& cell);
    bool addEntityToObjectives(FieldEntity& entity);

    GameFieldModel& _board;
};
