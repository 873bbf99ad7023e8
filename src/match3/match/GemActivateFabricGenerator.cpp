/*
 * Lets a combination go off: takes out the gems that resist, hits the features on the cells of the
 * rest, then builds a tree of blasts from its special gems. For each blast the board's options
 * name the cells, collect takes what they hold, and special gems among those hit start blasts of
 * their own by recursion. Flags on the gems, above all combinationReserved and activated, keep a
 * gem from being taken twice and the recursion from running on. Goals are counted along the way,
 * at the moment a gem or feature is taken.
 */
#include "match3/match/GemActivateFabricGenerator.h"

#include "match3/board/cells/TraceryCellFeatureModel.h"
#include "match3/board/gems/DoorButton.h"
#include "match3/board/gems/MatchDataVO.h"
#include "match3/match/HeardBeside.h"

#include <algorithm>

static bool resists(const BaseGemModel& gem) {
    // An indestructible gem that a cell feature affects does not count as resisting, because the
    // feature can take the hit for it.
    return gem.indestructible && !gem.affectedByCellFeature();
}

static void damageDoorButton(BaseGemModel& gem) {
    if (auto* button = dynamic_cast<DoorButton*>(&gem))
        button->damage();
}

void GemActivateFabricGenerator::activate(GemCombinationModel& combination) {
    for (size_t i = 0; i < combination.gems().size();) {
        // A copy of the pointer, since the gem is still used while the combination lets go of it.
        // After a removal the index stays, because the next gem has moved into its place.
        const GemPtr gem = combination.gems()[i];
        if (!resists(*gem)) {
            ++i;
            continue;
        }
        // A match beside a gun marks it like other gems that it hits, but a gun stays.
        gem->isElementCounterDecreased = gem->isElementReadyFroCollectAny = false;
        // The last hit makes a button ready to go by itself.
        damageDoorButton(*gem);
        combination.removeGem(*gem);
    }
    // Features come before blasts: a gem whose feature took the hit leaves the combination here
    // and so sets nothing off below.
    activateCellFeatures(combination, true);
    for (const GemPtr& gem : combination.gems())
        combination.applySubCombination(tryGenerateSubCombination(gem));
}

// Blasts

GemActivateFabricGenerator::Blast GemActivateFabricGenerator::tryGenerateSubCombination(const GemPtr& gem) {
    // A pressed button is activated already, but goes with this combination alone.
    gem->combinationReserved = true;
    // A gem that an earlier blast of the same chain set off makes no second one.
    if (gem->activated)
        return nullptr;
    if (gem->isSuperBomb()) {
        // A super bomb stays for another blast, and counts toward the goals only with its last one.
        gem->canTransform = false;
        gem->phaseActivation = gem->phaseExplosion > 0;
        if (gem->phaseActivation)
            --gem->phaseExplosion;
        else
            addToObjectives(*gem);
    } else {
        addToObjectives(*gem);
        gem->activated = true;
    }

    std::vector<CellModel*> cells;
    const int type = CombinationsOptions::comboTypeFromSubType(gem->subType());
    // A gem without a blast ends here, but it is already reserved and counted by now.
    if (type == -1 || !_board.combinationsOptions().getResultCells(*gem, cells))
        return nullptr;
    auto blast = std::make_unique<GemCombinationModel>(type, std::vector<GemPtr>(), false, gem);
    // A bomb with phases left stays out of its own blast's gems, since it is not to be taken yet.
    if (!gem->phaseActivation)
        blast->addGem(gem);
    collect(*blast, *gem, cells);
    if (!gem->isPainter())
        activateCellFeatures(*blast, false);

    // Special gems that it reached go off in turn.
    for (CellModel* cell : cells) {
        const GemPtr reached = cell->gemPtr();
        if (!reached || cell->isInClosedByDoorsArea())
            continue;
        // Only a gem with nothing left tells its neighbours, and it must do so before the
        // recursion below, which marks it as activated.
        if (!reached->activated && reached->count() <= 0)
            tellNeighbors(*cell, type == GemCombinationType::ACTIVATE_COLOR_BOMB);
        if (reached->subType() != GemSubType::SIMPLE)
            blast->applySubCombination(tryGenerateSubCombination(reached));
    }
    return blast;
}

// Takes what the blast reaches, from the farthest cell on, and leaves in `cells` those whose gems it hit.
void GemActivateFabricGenerator::collect(GemCombinationModel& blast, const BaseGemModel& bomb,
                                         std::vector<CellModel*>& cells) {
    const GemOptions& options = _board.gemOptions();
    const bool bySpecial = GemSubType::isSpecial(bomb.subType()) != 0;
    const auto isHit = [&](CellModel* cell) {
        const GemPtr gem = cell->gemPtr();
        // No blast takes a chain gem, so it shows a painter's colour at once.
        if (gem && options.isLinkEntity(gem->subType()))
            gem->changeColor(gem->reservedColor());
        if (!gem || cell->isInClosedByDoorsArea() || gem->combinationReserved ||
            !options.canByActivatedByMatchController(gem->type()) ||
            (bySpecial && options.isLinkEntity(gem->subType())))
            return false;
        const bool button = GemTypes::isDoorButtonType(gem->type());
        if (resists(*gem) || (button && !gem->affectedByCellFeature())) {
            hitIndestructible(*gem, bySpecial);
            return false;
        }
        addToCollection(blast, *cell);
        // A covered gem joins the blast so that its cover is hit, but its cell is dropped from the
        // list, so a bomb under a cover does not go off.
        return !cell->hasBlockGemFeature();
    };
    // Hits are packed toward the end, which keeps their order. With A, B, C, D and a miss at B, D
    // and C stay, A moves to index 1, and erasing the first entry leaves A, C, D. The test changes
    // gems, so it must run just once for each cell.
    size_t kept = cells.size();
    for (size_t i = cells.size(); i-- > 0;)
        if (isHit(cells[i]))
            cells[--kept] = cells[i];
    cells.erase(cells.begin(), cells.begin() + static_cast<std::ptrdiff_t>(kept));
}

void GemActivateFabricGenerator::hitIndestructible(BaseGemModel& gem, bool bySpecial) {
    if (GemTypes::isDoorButtonType(gem.type())) {
        damageDoorButton(gem);
    } else if (gem.type() == GemTypes::GUN && bySpecial) {
        MatchDataVO data;
        // The gun learns from this flag that a special gem hit it; a blast of another kind is not
        // passed on to it.
        data.parameters = MatchDataVO::Parameters{.bySpecial = true};
        gem.matchMeBy(data);
    }
}

void GemActivateFabricGenerator::addToCollection(GemCombinationModel& blast, CellModel& cell) {
    const GemPtr gem = cell.gemPtr();
    if (!gem || gem->isElementToCollect() || _board.gemOptions().isLinkEntity(gem->subType()) ||
        resists(*gem))
        return;
    if (cell.hasBlockGemFeature()) {
        // Its own count stays as it is. The gem is listed so that activateCellFeatures can find
        // the cell through it.
        blast.addGem(gem); // the feature takes the hit
        return;
    }
    // A gem with a count of 2 drops to 1 and stays; one with 1 drops to 0 and is taken, unless it
    // has explosion phases left.
    gem->setCount(gem->count() - 1);
    const bool gone = gem->count() <= 0 || gem->isElementReadyFroCollectAny;
    if (!gone || gem->phaseExplosion > 0) {
        // One that stays shows a painter's colour at once.
        gem->changeColor(gem->reservedColor());
        return;
    }
    // Reserved at once, so that other blasts of this chain pass it over in collect.
    gem->colectedFromBombActivation = gem->combinationReserved = true;
    addToObjectives(*gem);
    blast.addGem(gem);
}

// A colour bomb is a match of every gem that it takes; other blasts only reach what counts or charges.
void GemActivateFabricGenerator::tellNeighbors(CellModel& cell, bool byColorBomb) {
    if (byColorBomb)
        cell.sayNeighborsMatchByCondition([](const CellModel& neighbor) { return neighbor.gem(); });
    else
        HeardBeside::tell(cell, HeardBeside::BLAST);
}

// Cell features

void GemActivateFabricGenerator::activateCellFeatures(GemCombinationModel& combination, bool checkInitiator) {
    const auto hasFeatures = [&](const GemPtr& gem) {
        const CellModel* cell = _board.fieldUtils().getCellByEntity(*gem);
        return cell && cell->hasFeatures();
    };
    if (std::ranges::none_of(combination.gems(), hasFeatures))
        return;

    // A copy, because hitFeature removes gems from the combination during the loop.
    const std::vector<GemPtr> gems = combination.gems();
    for (const GemPtr& gem : gems) {
        if (!hasFeatures(gem))
            continue;
        gem->canMatchRightNow = false;
        CellModel& cell = *_board.fieldUtils().getCellByEntity(*gem);
        // Copied as well: hits remove features from the cell, and the copies keep them alive until
        // the loop is done.
        const std::vector<FeaturePtr> features(cell.getFeatures().begin(), cell.getFeatures().end());
        for (const FeaturePtr& feature : features) {
            // An earlier hit in this loop may have destroyed a feature that the copy still lists.
            if (feature->isDestroyed())
                continue;
            if (feature->type() == CellFeatureTypes::TRACERY)
                hitTracery(combination, *gem, feature);
            else if (feature->type() != CellFeatureTypes::DOOR)
                hitFeature(combination, cell, gem, feature, checkInitiator);
        }
    }
}

// A reed or a grid takes the hit in place of its gem.
void GemActivateFabricGenerator::hitFeature(GemCombinationModel& combination, CellModel& cell,
                                            const GemPtr& gem, const FeaturePtr& feature,
                                            bool checkInitiator) {
    // One match beside it is one hit, however many layers are left.
    feature->isReadyForDestroy = false;
    // Left set, these flags would let searchSingles take the gem, although its cover has just
    // taken the hit.
    if (_board.gemOptions().isMatchByNeighboursMatch(gem->type(), true))
        gem->isElementCounterDecreased = gem->isElementReadyFroCollectAny = false;

    // True means that the feature is gone, and only then does it count toward a goal.
    if (cell.removeFeature(*feature)) {
        combination.cellFeatures.push_back(feature);
        addToObjective(*feature);
    } else {
        // One that stays but began with a count is still listed among the features hit, and so
        // reaches the record; the others go to the survivors, which the record leaves out.
        if (feature->startCount() > 0)
            combination.cellFeatures.push_back(feature);
        else
            combination.survivors.push_back(feature);
        // This must come before the test below, which spares the initiator: once another gem has
        // that part, this one is removed like the rest.
        if (checkInitiator && gem == combination.initiatorOfCombination())
            combination.changeInitiator();
    }
    if (gem != combination.initiatorOfCombination())
        combination.removeGem(*gem);
}

static bool uncoversTracery(const BaseGemModel& gem) {
    const int type = gem.type();
    // BUTTERFLY_2 is the one butterfly that still uncovers the picture.
    const bool butterfly = GemTypes::isButterflyType(type) && type != GemTypes::BUTTERFLY_2;
    return !gem.affectedByCellFeature() && !butterfly && !gem.isElementToCollect() &&
           !gem.has(GemTypes::HAS_LAYERS) && type != GemTypes::BASKET && type != GemTypes::PIZZA &&
           !GemTypes::isDoorButtonType(type);
}

// The last hit takes the whole picture at once, and it counts once.
void GemActivateFabricGenerator::hitTracery(GemCombinationModel& combination, const BaseGemModel& gem,
                                            const FeaturePtr& tracery) {
    if (!uncoversTracery(gem))
        return;
    // Only the part that was hit is counted down. When it reaches 0, the other parts go too,
    // whatever their own counts are.
    tracery->setCount(tracery->count() - 1);
    if (tracery->count() > 0)
        return;
    const auto& hit = static_cast<const TraceryCellFeatureModel&>(*tracery);
    for (CellModel* cell : _board.cells()) {
        auto* part = static_cast<TraceryCellFeatureModel*>(cell->getFeatureByType(CellFeatureTypes::TRACERY));
        if (!part || !part->isPartOfSamePicture(hit))
            continue;
        const auto owner = std::ranges::find(cell->getFeatures(), part, &FeaturePtr::get);
        // The shared pointer is stored before the removal, since the cell may hold the last other
        // one and its list changes.
        combination.cellFeatures.push_back(*owner);
        cell->removeFeature(*part);
    }
    // Outside the loop, so a picture over four cells adds 1 and not 4.
    addToObjective(*tracery);
}

// Goals

void GemActivateFabricGenerator::addToObjectives(BaseGemModel& gem) {
    // A patch adds its reservedCount and resets it, but adds at least 1: a reserved 3 adds 3, a 0
    // adds 1. Another gem adds 1 or its reservedCount once it has no count left, and only while it
    // has no requirement.
    if (!_board.gemOptions().canByActivatedByMatchController(gem.type()))
        return;
    // Patches count by layers.
    if (gem.isPatch() || (gem.count() <= 0 && !gem.requirement))
        addToObjective(gem, std::max(std::exchange(gem.reservedCount, 0), 1));
    // The label has a goal of its own, and counts even when its gem does not.
    if (gem.hasLabel() && !gem.label()->requirement)
        addToObjective(*gem.label());
}

void GemActivateFabricGenerator::addToObjective(FieldEntity& entity, int count) {
    LevelObjectiveVO* wanted = _board.objectiveOf(entity);
    if (!wanted)
        return;
    // Marks the entity as counted, which is what keeps addToObjectives from counting the same gem
    // or label again; patches are the exception. Without a matching goal it stays unmarked.
    entity.requirement = wanted;
    wanted->setCurrentCount(wanted->currentCount() + count);
}
