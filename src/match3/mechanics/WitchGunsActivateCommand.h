// Every witch gun whose time has come covers what lies ahead of it with its bullet.
#pragma once

#include "match3/board/WitchGunGemModel.h"
#include "match3/mechanics/BaseGameCommand.h"

class WitchGunsActivateCommand : public BaseGameCommand {
protected:
    void executeExt() override;

private:
    void shootGun(WitchGunGemModel& gun);
    std::vector<CellModel*> findTargets(const WitchGunGemModel& gun, int direction) const;
    static bool isTarget(const CellModel& cell, const std::string& bullet, int layers);
    void hit(CellModel& cell, WitchGunGemModel& gun);
};
