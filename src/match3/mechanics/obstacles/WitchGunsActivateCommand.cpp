#include "match3/mechanics/obstacles/WitchGunsActivateCommand.h"

#include "match3/board/machinery/GunEntitiesController.h"
#include "match3/mechanics/BoardChanges.h"
#include "match3/mechanics/obstacles/ReedGeneratorCommand.h"

using Gun = WitchGunGemModel;

void WitchGunsActivateCommand::executeExt() {
    bool shot = false;
    for (const auto& gun : board().gunsController().witchGuns())
        if (gun->isPeriodToShoot())
            shot |= shootGun(gun);
    if (shot && view())
        landed();
    else
        commandComplete(shot);
}

void WitchGunsActivateCommand::landed() {
    if (--_flying == 0)
        session().clock.call(END_DELAY, _alive.guard([this] { commandComplete(true); }));
}

// One that can turn looks all the way round, and last to where it aims already.
bool WitchGunsActivateCommand::shootGun(const std::shared_ptr<Gun>& shooting) {
    Gun& gun = *shooting;
    GunEntitiesController& guns = board().gunsController();
    guns.witchGunBulletTypes.clear();
    const int directions = gun.isCanRotate() ? DirectionType::COUNT : 1;
    for (int step = 1; step <= directions; ++step) {
        const int direction = gun.getNextAimDirection(step);
        const std::vector<CellModel*> targets = findAvailableCells(gun, direction);
        if (targets.empty())
            continue;
        guns.rotateWitchGun(gun, direction);
        guns.witchGunBulletTypes.push_back(gun.getBulletType());
        for (CellModel* cell : targets)
            hit(*cell, gun);
        gun.shoot();
        if (view()) {
            ++_flying;
            view()->showBullet(shooting, targets, _alive.guard([this] { landed(); }));
        }
        return true;
    }
    return false;
}

static bool isAvailable(const CellModel& cell, const std::string& bullet, int layers) {
    const BaseGemModel& gem = *cell.gem();
    const bool plain = GemTypes::isTrueColorType(gem.type()) && !cell.hasBlockGemFeature();
    const bool cocoon = gem.type() == GemTypes::COCOON;
    if (bullet == Gun::GRID_BULLET_TYPE) {
        if (const CellFeatureModel* grid = cell.getFeatureByType(CellFeatureTypes::GRID_FEATURE_ELEMENT);
            grid && grid->count() < layers)
            return true;
        return !cocoon && GemTypes::isColorType(gem.type()) &&
               !cell.getFeatureByType(CellFeatureTypes::REED_FEATURE_ELEMENT);
    }
    if (bullet == Gun::REED_BULLET_TYPE)
        return !cocoon && ReedGeneratorCommand::isSpecialElement(&cell);
    if (bullet == Gun::PATCH_BULLET_TYPE)
        return (plain && !gem.isCountColorGem()) || (gem.type() == GemTypes::PATCH && gem.count() < layers);
    if (bullet == Gun::SEWN_BULLET_TYPE || bullet == Gun::SEWN_LABEL_BULLET_TYPE)
        return plain && !gem.isCountColorGem();
    if (bullet == Gun::STONE_BULLET_TYPE)
        return (plain && gem.count() == -1) || (gem.type() == GemTypes::STONE && gem.count() < layers);
    return false;
}

std::vector<CellModel*> WitchGunsActivateCommand::findAvailableCells(const Gun& gun, int direction) const {
    std::vector<CellModel*> cells =
        fieldUtils().getCellsFromStartToDirection(direction, *fieldUtils().getCellByEntity(gun));
    std::erase_if(cells, [&](const CellModel* cell) {
        return !cell->ableToContain() || !cell->gem() || GemTypes::isDoorButtonType(cell->gem()->type()) ||
               !isAvailable(*cell, gun.getBulletType(), gun.getBulletGradations());
    });
    return cells;
}

void WitchGunsActivateCommand::hit(CellModel& cell, Gun& gun) {
    // The player sees it when the bullet gets there.
    GameSession unseen{board(), combinations(), session().clock, nullptr, {}, {}};
    const std::string bullet = gun.getBulletType();
    const int layers = gun.getBulletGradations();
    if (bullet == Gun::GRID_BULLET_TYPE)
        return BoardChanges::putGrid(unseen, cell, layers);
    if (bullet == Gun::REED_BULLET_TYPE)
        return BoardChanges::putReed(unseen, cell);
    if (bullet == Gun::STONE_BULLET_TYPE)
        return BoardChanges::putStone(unseen, cell, layers);

    GemRecord record{.count = layers, .movable = false};
    if (bullet == Gun::PATCH_BULLET_TYPE) {
        if (cell.gem()->type() == GemTypes::PATCH)
            return cell.gem()->setCount(layers);
        record.type = GemTypes::PATCH;
    } else {
        record.type = gun.getBulletColor();
        record.canJump = false;
        record.isHasLabel = bullet == Gun::SEWN_LABEL_BULLET_TYPE;
    }
    BoardChanges::replaceGem(unseen, cell, record);
}
