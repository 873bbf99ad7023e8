/*
 * Walks the guns that are due, looks for something each can shoot at, and completes the command
 * with whether one of them shot. For each gun, shootGun tries directions until findAvailableCells
 * returns targets, turns the gun that way and hits every cell in the list. The isAvailable
 * function decides what a bullet may land on, and hit carries it out. Both branch on the bullet
 * type, so a new type needs a place in both.
 */
#include "match3/mechanics/obstacles/WitchGunsActivateCommand.h"

#include "match3/board/machinery/GunEntitiesController.h"
#include "match3/mechanics/BoardChanges.h"
#include "match3/mechanics/obstacles/ReedGeneratorCommand.h"

using Gun = WitchGunGemModel;

void WitchGunsActivateCommand::executeExt() {
    bool isAnyDue = false, hasShot = false;
    for (const auto& gun : board().gunsController().witchGuns())
        if (gun->isPeriodToShoot()) {
            isAnyDue = true;
            // The |= evaluates shootGun each time, so a later gun still shoots after an earlier
            // one has; a short-circuiting || would skip it.
            hasShot |= shootGun(*gun);
        }
    if (isAnyDue)
        after(END_DELAY, [this, hasShot] { commandComplete(hasShot); });
    else
        commandComplete(false);
}

// A gun that can turn tries every direction clockwise, and its present one last.
bool WitchGunsActivateCommand::shootGun(Gun& gun) {
    GunEntitiesController& guns = board().gunsController();
    // The list is shared through the controller and emptied for each due gun, so after the loop it
    // tells only of the last one.
    guns.witchGunBulletTypes.clear();
    const int directions = gun.isCanRotate() ? DirectionType::COUNT : 1;
    for (int step = 1; step <= directions; ++step) {
        const int direction = gun.getNextAimDirection(step);
        // The targets are all judged before the first is hit, so no hit changes the choice of the
        // others.
        const std::vector<CellModel*> targets = findAvailableCells(gun, direction);
        if (targets.empty())
            continue;
        guns.rotateWitchGun(gun, direction);
        guns.witchGunBulletTypes.push_back(gun.getBulletType());
        for (CellModel* cell : targets)
            hit(*cell, gun);
        gun.shoot();
        if (view())
            view()->gunShot(gun);
        return true;
    }
    return false;
}

static bool isAvailable(const CellModel& cell, const std::string& bullet, int layers) {
    const BaseGemModel& gem = *cell.gem();
    const bool plain = GemTypes::isTrueColorType(gem.type()) && !cell.hasBlockGemFeature();
    const bool cocoon = gem.type() == GemTypes::COCOON;
    if (bullet == Gun::GRID_BULLET_TYPE) {
        // A thinner grid is strengthened whatever gem lies under it, a cocoon included. With
        // layers at 3, a grid of 2 passes here, while one of 3 goes on to the tests below.
        if (const CellFeatureModel* grid = cell.getFeatureByType(CellFeatureTypes::GRID_FEATURE_ELEMENT);
            grid && grid->count() < layers)
            return true;
        return !cocoon && GemTypes::isColorType(gem.type()) && !cell.hasBlockMatchFeature();
    }
    if (bullet == Gun::REED_BULLET_TYPE)
        return !cocoon && ReedGeneratorCommand::isSpecialElement(&cell);
    if (bullet == Gun::PATCH_BULLET_TYPE)
        return (plain && !gem.isCountColorGem()) ||
               (gem.type() == gem.options().firstPatchType() && gem.count() < layers);
    if (bullet == Gun::SEWN_BULLET_TYPE || bullet == Gun::SEWN_LABEL_BULLET_TYPE)
        return plain && !gem.isCountColorGem();
    // Stone covers a plain gem that has no count (-1) or thickens a thinner stone: with layers at
    // 2, a stone of 1 qualifies and one of 2 does not.
    if (bullet == Gun::STONE_BULLET_TYPE)
        return (plain && gem.count() == -1) || (gem.type() == GemTypes::STONE && gem.count() < layers);
    return false;
}

std::vector<CellModel*> WitchGunsActivateCommand::findAvailableCells(const Gun& gun, int direction) const {
    std::vector<CellModel*> cells =
        fieldUtils().getCellsFromStartToDirection(direction, *fieldUtils().getCellByEntity(gun));
    // The tests for a gem must come before isAvailable, which dereferences it unchecked.
    std::erase_if(cells, [&](const CellModel* cell) {
        return !cell->ableToContain() || !cell->gem() || GemTypes::isDoorButtonType(cell->gem()->type()) ||
               !isAvailable(*cell, gun.getBulletType(), gun.getBulletGradations());
    });
    return cells;
}

void WitchGunsActivateCommand::hit(CellModel& cell, Gun& gun) {
    const std::string bullet = gun.getBulletType();
    const int layers = gun.getBulletGradations();
    if (bullet == Gun::GRID_BULLET_TYPE)
        return BoardChanges::putGrid(session(), cell, layers);
    if (bullet == Gun::REED_BULLET_TYPE)
        return BoardChanges::putReed(session(), cell, cell);
    if (bullet == Gun::STONE_BULLET_TYPE)
        return BoardChanges::putStone(session(), cell, layers);

    GemRecord record{.count = layers, .movable = false};
    if (bullet == Gun::PATCH_BULLET_TYPE) {
        record.type = board().gemOptions().firstPatchType();
        // A patch that is already there keeps its gem and only gets the new count; a plain gem is
        // replaced below.
        if (cell.gem()->type() == record.type) {
            cell.gem()->setCount(layers);
            return cell.gem()->updateChangeCount();
        }
    } else {
        // Only the two sewn bullets come here, because isAvailable refuses types it does not know.
        record.type = gun.getBulletColor();
        record.canJump = false;
        record.isHasLabel = bullet == Gun::SEWN_LABEL_BULLET_TYPE;
    }
    BoardChanges::replaceGem(session(), cell, record);
}
