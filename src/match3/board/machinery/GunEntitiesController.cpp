#include "match3/board/machinery/GunEntitiesController.h"

#include "match3/board/GameFieldModel.h"

#include <algorithm>

template <class Gun> static std::vector<std::shared_ptr<Gun>> gather(const GameFieldModel& board, int type) {
    std::vector<std::shared_ptr<Gun>> guns;
    for (const CellModel* cell : board.cells())
        if (cell->gem() && cell->gem()->type() == type)
            guns.push_back(std::static_pointer_cast<Gun>(cell->gemPtr()));
    return guns;
}

std::vector<std::shared_ptr<BaseGunGemModel>> GunEntitiesController::guns() const {
    return gather<BaseGunGemModel>(_board, GemTypes::GUN);
}

std::vector<std::shared_ptr<WitchGunGemModel>> GunEntitiesController::witchGuns() const {
    return gather<WitchGunGemModel>(_board, GemTypes::WITCH_GUN);
}

bool GunEntitiesController::hasGuns() const {
    return _board.fieldUtils().hasGemsByType(GemTypes::GUN);
}

bool GunEntitiesController::hasWitchGuns() const {
    return _board.fieldUtils().hasGemsByType(GemTypes::WITCH_GUN);
}

bool GunEntitiesController::hasActivatedGuns() const {
    return std::ranges::any_of(_board.cells(), [](const CellModel* cell) {
        return cell->gem() && cell->gem()->type() == GemTypes::GUN && cell->gem()->isMatched();
    });
}

void GunEntitiesController::recalculateWitchGunPeriod() {
    for (const auto& gun : witchGuns())
        gun->setChargeCount(gun->chargeCount() + 1);
}

void GunEntitiesController::rotateGun(BaseGunGemModel& gun) {
    if (!gun.isCharged() && gun.isCanRotate())
        turn(gun);
}

void GunEntitiesController::rotateShootedGuns(BaseGunGemModel& gun) {
    if (gun.isShooted() && gun.isCanRotate())
        turn(gun);
}

void GunEntitiesController::rotateWitchGun(WitchGunGemModel& gun, int direction) {
    if (!gun.isCanRotate())
        return;
    if (direction == -1)
        turn(gun);
    else
        gun.rotateTo(direction);
}

// Turns the gun until a gem lies ahead: at least one step, and at most all the way round.
void GunEntitiesController::turn(BaseGunGemModel& gun) {
    for (int i = 0; i < DirectionType::COUNT; ++i) {
        gun.rotate();
        if (isAvaliableDirection(gun))
            return;
    }
}

bool GunEntitiesController::isAvaliableDirection(const BaseGunGemModel& gun) const {
    const CellModel* cell = _board.fieldUtils().getCellByEntity(gun);
    if (!cell || cell->isInClosedByDoorsArea())
        return false;
    while ((cell = cell->getNeighborAt(gun.aimDirection())))
        if (cell->ableToContain() && cell->gem() && !cell->isInClosedByDoorsArea())
            return true;
    return false;
}
