// The two steps of the bonus round of a won level.
#pragma once

#include "match3/mechanics/queue/BaseGameCommand.h"

#include <vector>

// Turns plain gems into bombs, one for each move left, unless special gems are still waiting to go off.
class CreateBombsAndLinearCommand : public BaseGameCommand {
protected:
    void executeExt() override;

private:
    // It follows from the moves that were left at the win, so every round is as large as the first.
    int bonusGemsAmount() const;
    void createBomb();
    int getRandomBombType();
    void log(const std::string& line) const;

    std::vector<GemPtr> _gems; // the next one last
    int _left = 0;
};

// Sets off every special gem on the board.
class ActivateAllSubTypesCommand : public BaseGameCommand {
protected:
    // Completes with whether there was any.
    void executeExt() override;
};
