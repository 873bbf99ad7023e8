// The guns and witch guns of a board.
#pragma once

#include "match3/board/WitchGunGemModel.h"

#include <memory>
#include <vector>

class GameFieldModel;

class GunEntitiesController {
public:
    explicit GunEntitiesController(GameFieldModel& board) : _board(board) {}

    // In board order. A gun that stays on the board stays in the list.
    const std::vector<std::shared_ptr<BaseGunGemModel>>& guns();
    const std::vector<std::shared_ptr<WitchGunGemModel>>& witchGuns();
    bool hasGuns() { return !guns().empty(); }
    bool hasWitchGuns() { return !witchGuns().empty(); }
    bool hasActivatedGuns();

    // Once a move.
    void recalculateWitchGunPeriod();

    // Turn until something lies ahead: a gun that still gathers charge, one that has shot, a witch gun.
    void rotateGun(BaseGunGemModel& gun);
    void rotateShootedGuns(BaseGunGemModel& gun);
    void rotateWitchGun(WitchGunGemModel& gun, int direction = -1);

private:
    GameFieldModel& _board;
    std::vector<std::shared_ptr<BaseGunGemModel>> _guns;
    std::vector<std::shared_ptr<WitchGunGemModel>> _witchGuns;
    bool _gathered = false;
};
