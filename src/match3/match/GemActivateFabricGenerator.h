// Lets a combination take effect: features absorb their hit, goals count, special gems go off.
#pragma once

#include "match3/match/GemCombinationModel.h"

#include <memory>
#include <vector>

class GemActivateFabricGenerator {
public:
    explicit GemActivateFabricGenerator(GameFieldModel& board) : _board(board) {}

    void activate(GemCombinationModel& combination);
    // Counts toward a goal that wants it.
    void addToObjective(FieldEntity& entity, int count = 1);

private:
    using Blast = std::unique_ptr<GemCombinationModel>;

    // What the gem sets off; none for one that does not go off, or did so already.
    Blast tryGenerateSubCombination(const GemPtr& gem);
    void collect(GemCombinationModel& blast, const BaseGemModel& bomb, std::vector<CellModel*>& cells);
    void hitIndestructible(BaseGemModel& gem, bool bySpecial);
    void addToCollection(GemCombinationModel& blast, CellModel& cell);
    void tellNeighbors(CellModel& cell, bool byColorBomb);

    void activateCellFeatures(GemCombinationModel& combination, bool checkInitiator);
    void hitFeature(GemCombinationModel& combination, CellModel& cell, const GemPtr& gem,
                    const FeaturePtr& feature, bool checkInitiator);
    void hitTracery(GemCombinationModel& combination, const BaseGemModel& gem, const FeaturePtr& tracery);

    void addToObjectives(BaseGemModel& gem);

    GameFieldModel& _board;
};
