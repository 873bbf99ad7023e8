// Veils the gems that a chain cannot go on to, and leaves the others clear. It is never queued: the chain's
// command calls it while the player draws.
#pragma once

#include "match3/mechanics/IGameFieldView.h"

class DimmerCommand {
public:
    DimmerCommand(const GameFieldModel& board, IGameFieldView& view) : _board(board), _view(view) {}

    // Gems that doors shut in are never veiled.
    void setAllEntityDisabled();
    void setAllEntityEnabled();

    void updateGemState(const BaseGemModel& gem, bool isClear = true);
    void updateStateByType(int type, bool onlyWithoutCounter = false, bool isClear = true);
    void updateStateBySubtype(int subType, bool isClear = true);

private:
    const GameFieldModel& _board;
    IGameFieldView& _view;
};
