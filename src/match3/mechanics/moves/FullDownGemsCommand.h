// Lets everything fall until nothing can: balls roll along their ways, gems drop and slide, and new ones
// enter from above. The board has come to rest before anything is shown.
#pragma once

#include "match3/mechanics/queue/BaseGameCommand.h"

class FullDownGemsCommand : public BaseGameCommand {
protected:
    // Completes with whether anything moved or entered.
    void executeExt() override;

private:
    bool hasRoom() const;
    void settle();
    // Both tell whether anything moved. Balls go first.
    bool rollBalls();
    bool dropGems();
    bool dropOnce();
    bool refill();

    void startStep();
    // The gem has just left `from`.
    void addMove(const BaseGemModel& gem, CellPosition from, bool isCreated = false);

    GemFallSteps _steps; // only for those who watch
    std::vector<GemPtr> _added;
    size_t _stepsLeft = 0;
    bool _moved = false;
};
