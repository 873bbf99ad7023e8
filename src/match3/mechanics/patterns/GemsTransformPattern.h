// Turns a few plain gems, chosen by chance, into bombs.
#pragma once

#include "match3/mechanics/patterns/BaseBoosterBehaviorPattern.h"

class GemsTransformPattern : public BaseBoosterBehaviorPattern {
public:
    explicit GemsTransformPattern(GameSession& session, int count = 3,
                                  std::vector<int> subTypes = {GemSubType::CROSS_BOMB,
                                                               GemSubType::X_CROSS_BOMB})
        : BaseBoosterBehaviorPattern(session),
          _count(count),
          _transformTypes(std::move(subTypes)) {}

    bool canApplyToCell(const CellModel* cell) const override;
    // Chosen at the first call; none where the board has too few.
    std::vector<CellModel*> getTargetCells() override;
    bool applyToCell(CellModel* cell) override;

protected:
    bool applyInternal() override;

private:
    int _count;
    std::vector<int> _transformTypes;
    int _oldRandomIndex = -1;
};
