// The guns and witch guns of a board.
#pragma once

#include "match3/board/gems/WitchGunGemModel.h"

#include <memory>
#include <string>
#include <vector>

class GameFieldModel;

class GunEntitiesController {
public:
    explicit GunEntitiesController(GameFieldModel& board) : _board(board) {}

    // Those on the board now, in board order.
    std::vector<std::shared_ptr<BaseGunGemModel>> guns() const;
    std::vector<std::shared_ptr<WitchGunGemModel>> witchGuns() const;
    bool hasGuns() const;
    bool hasWitchGuns() const;
    // Whether any gun is charged and has not shot yet.
    bool hasActivatedGuns() const;

    // Once a move, brings every witch gun nearer to its shot.
    void recalculateWitchGunPeriod();

    // Turn until something lies ahead: a gun that still gathers charge, one that has shot, a witch gun. A
    // witch gun may be turned straight to a direction.
    void rotateGun(BaseGunGemModel& gun);
    void rotateShootedGuns(BaseGunGemModel& gun);
    void rotateWitchGun(WitchGunGemModel& gun, int direction = -1);

    // What the witch guns shot in their last turn.
    std::vector<std::string> witchGunBulletTypes;

private:
    void turn(BaseGunGemModel& gun);
    bool isAvaliableDirection(const BaseGunGemModel& gun) const;

    GameFieldModel& _board;
};
