// Every witch gun whose time has come puts its bullet on all that lies ahead of it.
#pragma once

#include "match3/board/gems/WitchGunGemModel.h"
#include "match3/mechanics/queue/BaseGameCommand.h"

class WitchGunsActivateCommand : public BaseGameCommand {
public:
    // Seconds for the player to see what happened.
    static constexpr double END_DELAY = 0.3;

protected:
    // Completes with whether any of them shot.
    void executeExt() override;

private:
    bool shootGun(WitchGunGemModel& gun);
    std::vector<CellModel*> findAvailableCells(const WitchGunGemModel& gun, int direction) const;
    void hit(CellModel& cell, WitchGunGemModel& gun);
};
