/*
 * Fires the charged guns one at a time. `shootNext` takes a gun, `shoot` hits the boss and gathers
 * the gems in the ray, and `play` turns them into combinations and waits for their playback.
 * `endShot` then goes back to `shootNext` after a delay, until `_loaded` is empty. `destroyExt`
 * settles the state of all guns, also when the run is cut short.
 */
#include "match3/mechanics/obstacles/GunsActivateCommand.h"

#include "match3/board/gems/DoorButton.h"
#include "match3/board/gems/MatchDataVO.h"
#include "match3/board/level/BossLevelModel.h"
#include "match3/board/machinery/GunEntitiesController.h"
#include "match3/match/HeardBeside.h"

#include <algorithm>

static constexpr int BOSS_DAMAGE_PERCENT = 5;

void GunsActivateCommand::executeExt() {
    _playback = std::make_unique<GameCommandsMap>(session());
    for (const GunPtr& gun : board().gunsController().guns())
        load(gun);
    shootNext();
}

// A charged gun shoots in this run, and its shot counts toward a goal.
void GunsActivateCommand::load(const GunPtr& gun) {
    // Uncharged guns are listed too, as `destroyExt` resets them all. A gun struck later is listed
    // again, which only sets the same values twice.
    _guns.push_back(gun);
    if (!gun->isCharged() || std::ranges::count(_loaded, gun) > 0)
        return;
    _loaded.push_back(gun);
    // The highest priority ends up last, where `shootNext` takes it. With 1 and 3 waiting, a gun
    // of priority 4 that gets charged shoots next.
    std::ranges::stable_sort(_loaded, {}, [](const GunPtr& one) { return one->priority; });
    GemActivateFabricGenerator(board()).addToObjective(*gun);
}

void GunsActivateCommand::shootNext() {
    // Whoever heard of a shot, a charge or a goal may have left the level.
    if (!isRunning())
        return;
    if (_loaded.empty()) {
        board().context().write(LogLevel::Warning, LOG, "ALL GUNS ACTIVATED!");
        board().context().gunPriority = 0;
        return commandComplete(_anyShot);
    }
    // Held in `_gun` until the shot ends, so that `destroyExt` can still change its marker.
    _gun = std::move(_loaded.back());
    _loaded.pop_back();
    _anyShot = true;
    shoot();
}

void GunsActivateCommand::shoot() {
    _gun->shoot();
    board().context().write(LogLevel::Warning, LOG,
                            "SHOOT GUN WITH priority " + std::to_string(_gun->priority));
    if (view())
        view()->gunShot(*_gun);
    if (_gun->requirement)
        _gun->requirement->updateVisualCount();
    hitBoss();
    play(hitRay());
}

// A shot takes a share of the boss's remaining life, and at least 1, so that guns alone can end the fight.
void GunsActivateCommand::hitBoss() {
    BossLevelModel* boss = board().bossLevelModel();
    if (!boss || std::ranges::find(boss->fullHits(), GemTypes::GUN_BULLET) == boss->fullHits().end())
        return;
    // Integer division rounds down: a life of 200 loses 10, while 15 would give 0 and so loses 1.
    boss->hitBoss(std::max(boss->life() * BOSS_DAMAGE_PERCENT / 100, 1));
    board().context().callbacks.call(AnimatorCallbackManager::REQUIREMENT_FLY_END);
}

// A butterfly is hit only while a cell feature affects it.
static bool canBeShot(const BaseGemModel& gem) {
    const int type = gem.type();
    return !GemTypes::isCollectableType(type) &&
           (!GemTypes::isButterflyType(type) || gem.affectedByCellFeature()) &&
           !gem.has(GemTypes::SHIELDED) && !gem.options().isLinkEntity(gem.subType());
}

// Everything from the gun to the edge or to a closed door.
std::vector<GemPtr> GunsActivateCommand::hitRay() {
    std::vector<GemPtr> hit;
    MatchDataVO bullet;
    bullet.parameters = MatchDataVO::Parameters{.type = GemTypes::GUN_BULLET};
    const CellModel& start = *fieldUtils().getCellByEntity(*_gun);
    for (const CellModel* cell : fieldUtils().getCellsFromStartToDirection(_gun->aimDirection(), start)) {
        const GemPtr gem = cell->gemPtr();
        if (!gem || cell->isInClosedByDoorsArea())
            continue;
        // Such a gun takes the bullet as charge and is not added to the hit gems. The bullet must
        // come before `load`, which turns away a gun that is not charged.
        if (gem->type() == GemTypes::GUN && !gem->activated) {
            gem->matchMeBy(bullet);
            load(std::static_pointer_cast<BaseGunGemModel>(gem));
            continue;
        }
        // No `continue` here: this gun receives the bullet and may still be among the hit gems.
        if (gem->type() == GemTypes::WITCH_GUN)
            gem->matchMeBy(bullet);
        if (canBeShot(*gem))
            hit.push_back(gem);
    }
    return hit;
}

void GunsActivateCommand::play(std::vector<GemPtr> hit) {
    // From the farthest one back, as pressed buttons leave the list.
    for (size_t i = hit.size(); i-- > 0;) {
        // A copy keeps the gem alive when its entry is erased.
        const GemPtr gem = hit[i];
        // A gem with more than one count left stays in the list, but presses no button and tells
        // no neighbours yet.
        if (gem->count() > 1)
            continue;
        if (GemTypes::isDoorButtonType(gem->type()) && !gem->affectedByCellFeature()) {
            static_cast<DoorButton&>(*gem).activate();
            hit.erase(hit.begin() + i);
        } else {
            HeardBeside::tell(*fieldUtils().getCellByEntity(*gem), HeardBeside::BLAST);
        }
    }
    combinations().generateMatchCombination(GemCombinationType::MATCH_SINGLE, hit);
    if (std::ranges::any_of(hit, [](const GemPtr& gem) { return gem->isPatch() && gem->count() > 0; }))
        combinations().searchCombinations();

    // The calls above may have ended the command, and then no new playback may start.
    if (!isRunning())
        return;
    if (combinations().currentCombinations().empty() || !session().makePlayback)
        return endShot();
    // Armed before the playback is queued, so that `endShot` finds it to cancel even if the
    // playback ends at once. The limit is 8 times 0.5, or 4 seconds.
    _watchdog = session().clock.call(DEADLOCK_DELAY, _alive.guard([this] { stopDeadlock(); }));
    _playback->addCommandToQueue(session().makePlayback(), [this](bool) { endShot(); });
}

void GunsActivateCommand::stopDeadlock() {
    std::string text = "Gun shoot deadlock detected, combinations";
    // The first exchange yields the empty separator and later ones a comma, so none leads the
    // list.
    const char* separator = "";
    for (const auto& combination : combinations().currentCombinations())
        text += std::exchange(separator, ",") + combination->toString(board().context());
    board().context().write(LogLevel::Error, LOG, text);
    _playback->clearCurrentQueue();
    combinations().clearCurrentCombinations();
    endShot();
}

void GunsActivateCommand::endShot() {
    session().clock.cancel(_watchdog);
    // Zero means that no watchdog is pending, which `destroyExt` checks.
    _watchdog = 0;
    after(NEXT_GUN_DELAY, [this] {
        // Empties `_gun` before the next shot, so that `destroyExt` does not change the marker of
        // a finished gun again.
        std::exchange(_gun, nullptr)->changeMarker();
        shootNext();
    });
}

void GunsActivateCommand::destroyExt() {
    if (_watchdog)
        session().clock.cancel(_watchdog);
    _playback.reset();
    // A shot may have been cut short.
    if (_gun)
        _gun->changeMarker();
    // A gun that has shot gathers charge again; one that is still charged waits for the next run.
    for (const GunPtr& gun : _guns) {
        // Both flags take the same value, read after the shots.
        gun->activated = gun->combinationReserved = gun->isCharged();
        gun->requirement = nullptr;
    }
}
