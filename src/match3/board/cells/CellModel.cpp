/*
 * Keeps one place of the board consistent while gems fall, features come and go and neighbours are
 * linked anew. A gem passing over a patch parks the patch beneath it, and the patch returns when
 * the gem leaves or is cleared. Blocking flags are cached from the features by updateFeatures,
 * which ends in updateGemEffect to tell the gem what covers it. Links are built from raw
 * neighbours, thinned out by closed doors, and then turned into gravity lists that isTop and the
 * falling of gems read. A match travels from sayNeighborsMatch to sayNeighborMatch in the cells
 * beside it.
 */
#include "match3/board/cells/CellModel.h"

#include "match3/board/gems/MatchDataVO.h"

#include <algorithm>
#include <bit>

CellModel::CellModel(int type) : pathType(type), _type(type) {
    // Decided by the first type alone; a later setType leaves both canJump and pathType as they
    // were.
    canJump = type != CellModelType::CUSHION;
}

void CellModel::setPosition(int row, int column) {
    _row = row;
    _column = column;
    if (_gem)
        _gem->setPosition(row, column);
    if (_parked)
        _parked->setPosition(row, column);
    for (const FeaturePtr& feature : _features)
        feature->setPosition(row, column);
}

bool CellModel::hasWaitingSpawn() const {
    if (!_spawnActive)
        return false;
    // The first test is a range, so it depends on the order in which the spawn types are numbered.
    return (_spawnType >= SpawnCellType::SPAWN_GENERATE_NORMAL_GEM &&
            _spawnType <= SpawnCellType::SPAWN_COLLECT_LAST) ||
           _spawnType == SpawnCellType::BALL || _spawnType == SpawnCellType::LABEL_GEM;
}

// The gem

void CellModel::putGem(GemPtr gem) {
    // The gem must not be null, as it is used at once. A gem that was here is let go without
    // destroy.
    ++_changes;
    _gem = std::move(gem);
    _gem->comeBack();
    _gem->setPosition(_row, _column);
    updateGemEffect();
}

void CellModel::clearGem() {
    ++_changes;
    if (!_gem)
        return;
    // The cell is settled before the old gem is destroyed, so whatever destroy sets off already
    // finds the patch, or no gem, here.
    const GemPtr gone = std::exchange(_gem, std::move(_parked));
    updateGemEffect();
    gone->destroy();
}

void CellModel::swapGems(CellModel& a, CellModel& b) {
    ++a._changes;
    std::swap(a._gem, b._gem);
    for (CellModel* cell : {&a, &b}) {
        if (!cell->_gem)
            continue;
        cell->_gem->setPosition(cell->_row, cell->_column);
        cell->updateGemEffect();
    }
}

// The cell must hold a gem. Say gem G lies over patch P here and the target holds patch Q:
// afterwards the target has G with Q parked, and this cell shows P with nothing parked.
void CellModel::moveGemTo(CellModel& target) {
    ++_changes;
    // A claim of another gem stays, because this one only passes through the cell.
    if (target.reservedBy == _gem)
        target.reservedBy = nullptr;
    // The target's patch has to be parked before the gem takes its place, or it would be lost.
    target._parked = std::move(target._gem);
    target._gem = std::move(_gem);
    target._gem->setPosition(target._row, target._column);
    target._gem->passCells(_incoming, target._incoming);
    target.updateGemEffect();

    _gem = std::move(_parked);
    if (_gem) {
        _gem->setPosition(_row, _column);
        updateGemEffect();
    }
}

void CellModel::updateGemEffect() {
    // With no features there is nothing to apply, but a gem still marked as affected must go on to
    // have its mark cleared.
    if (!_gem || (_features.empty() && !_gem->affectedByCellFeature()))
        return;
    // Features are sorted, so the covering one with the lowest priority value decides.
    for (const FeaturePtr& feature : _features)
        if (feature->isCanAffectToGem())
            return _gem->setAffectedBy(feature->type());
    _gem->setAffectedBy(std::nullopt);
}

// Features

CellFeatureModel* CellModel::getFeatureByType(int type) const {
    for (const FeaturePtr& feature : _features)
        if (feature->type() == type)
            return feature.get();
    return nullptr;
}

bool CellModel::addFeature(FeaturePtr feature) {
    if (std::find(_features.begin(), _features.end(), feature) != _features.end())
        return false;
    feature->setPosition(_row, _column);
    // Equal priorities keep the order of adding: a new 2 among 1, 2, 2, 5 goes before the 5. The
    // priority must be set beforehand, since nothing here sorts again.
    const auto place =
        std::upper_bound(_features.begin(), _features.end(), feature->priority,
                         [](int priority, const FeaturePtr& other) { return priority < other->priority; });
    _features.insert(place, std::move(feature));
    updateFeatures();
    return true;
}

bool CellModel::removeFeature(CellFeatureModel& feature) {
    const auto found = std::find_if(_features.begin(), _features.end(),
                                    [&](const FeaturePtr& other) { return other.get() == &feature; });
    if (found == _features.end())
        return false;
    // Keeps the feature alive once it is off the list, because destroy still has to run on it.
    const FeaturePtr kept = *found;
    feature.setCount(feature.count() - 1);
    // A count of 2 drops to 1 and the feature stays; a count of 1 drops to 0 and it goes. A count
    // of 0 stays 0, so such a feature goes at the first hit.
    if (!feature.canBeDestroyed())
        return false;
    _features.erase(std::find(_features.begin(), _features.end(), kept));
    feature.destroy();
    updateFeatures();
    return true;
}

void CellModel::updateFeatures() {
    ++_changes;
    _blocksGem = _blocksSwap = _blocksMatch = _hasDoors = false;
    for (const FeaturePtr& feature : _features) {
        _blocksGem |= feature->isCanBlockGem();
        _blocksSwap |= feature->isCanBlockSwap();
        _blocksMatch |= feature->isCanBlockMatch();
        // Open doors count too. Opening or closing a door therefore needs no refresh here, as
        // findClosedDoor asks the door itself.
        _hasDoors |= feature->type() == CellFeatureTypes::DOOR;
    }
    updateGemEffect();
}

// Tests

bool CellModel::canMatch() const {
    return _gem && isGemFree() && _gem->options().isCanMatchType(_gem->type()) &&
           !_gem->options().isLinkEntity(_gem->subType());
}

bool CellModel::isCellEnabledToShuffle() const {
    return canMatch() && hasMovableEntity() && !_gem->isElementToCollect() &&
           _gem->subType() == GemSubType::SIMPLE && !_gem->hasLabel() &&
           !GemTypes::isButterflyType(_gem->type()) && _gem->type() != GemTypes::COCOON;
}

// Matches beside a cell

void CellModel::sayNeighborsMatch() {
    // A match hidden by a feature, or of a gem that itself hears matches, is not passed on to the
    // neighbours.
    if (!_blocksMatch && !(_gem && _gem->has(GemTypes::HEARS_MATCHES)))
        sayNeighborsMatchByCondition([](const CellModel&) { return true; });
}

void CellModel::sayNeighborMatch(CellModel* matched) {
    ++_changes;
    // A gem that has survived a hit takes no other one during the same search.
    if (_gem && !_gem->canMatchRightNow)
        return;
    if (matched && !_features.empty()) {
        MatchDataVO data;
        data.cell = matched;
        // The loop walks a copy, so it stays valid if a feature's reaction changes the list.
        const std::vector<FeaturePtr> features = _features;
        for (const FeaturePtr& feature : features)
            if (feature->isCanDestroyByNeighborMatch())
                feature->matchMeBy(data);
    }
    if (!_gem)
        return;

    // Both gems are held here, so they outlive the calls below even if the cells let go of them.
    const GemPtr gem = _gem;
    const GemPtr cause = matched ? matched->_gem : nullptr;
    // The gem hears the type and side of its neighbour only while no feature affects either of
    // them. The side is an index into the raw neighbours, or -1 if the matched cell is not among
    // them.
    if (cause && !gem->affectedByCellFeature() && !cause->affectedByCellFeature()) {
        const auto direction = std::find(_neighbors.begin(), _neighbors.end(), matched);
        gem->updateCount(cause->type(), direction == _neighbors.end()
                                            ? -1
                                            : static_cast<int>(direction - _neighbors.begin()));
    }

    if (!gem->options().isMatchByNeighboursMatch(gem->type(), gem->affectedByCellFeature()))
        return;
    // A count of 2 becomes 1 and the gem is marked as decreased, unless it was ready to collect
    // before. A count of 1 becomes 0, which makes it ready instead; without a matched cell it is
    // not told of a match.
    gem->setCount(gem->count() - 1);
    if (gem->count() <= 0) {
        gem->isElementReadyFroCollectAny = true;
        if (matched) {
            MatchDataVO data;
            data.entity = cause.get();
            gem->matchMeBy(data);
        }
    }
    gem->isElementCounterDecreased = !gem->isElementReadyFroCollectAny;
}

// Neighbours

void CellModel::fillNeighborCells(const std::array<CellModel*, DirectionType::COUNT>& neighbors) {
    // All cells must be through this before one starts initGravity, which writes _gravityFrom into
    // its neighbours; a later reset would wipe that out. Corners stay as given until
    // findReachableCorners checks them.
    _neighbors = _reachable = neighbors;
    for (int side : DirectionType::SIDES)
        if (!checkDirection(side))
            _reachable[side] = nullptr;
    _gravityOutCount = 0;
    _gravityFrom = 0;
    _fallTargets.clear();
    _next.clear();
    _previous.clear();
    _strongPrevious.clear();
}

bool CellModel::findClosedDoor(int direction) const {
    return std::any_of(_features.begin(), _features.end(), [&](const FeaturePtr& feature) {
        return feature->type() == CellFeatureTypes::DOOR && feature->isActive() &&
               feature->direction() == direction;
    });
}

bool CellModel::checkDirection(int side) const {
    if (!DirectionType::isSide(side) || !_neighbors[side])
        return false;
    // A door on either side of the shared edge shuts it, whichever of the two cells it stands on.
    return !hasClosedDoorByDirection(side) &&
           !_neighbors[side]->hasClosedDoorByDirection(DirectionType::opposingDirection(side));
}

// A diagonal neighbour is reached around one of the two corners.
void CellModel::findReachableCorners() {
    // Both steps must be open, the second one as seen from the cell in between. If a door or a
    // missing cell shuts one way round, the other still keeps the corner.
    const auto isOpen = [this](int first, int second) {
        return _reachable[first] && _reachable[first]->_reachable[second];
    };
    for (int corner = DirectionType::DOWN_LEFT; corner < DirectionType::COUNT; corner += 2) {
        const auto [side, otherSide] = DirectionType::nearSides(corner);
        if (!isOpen(side, otherSide) && !isOpen(otherSide, side))
            _reachable[corner] = nullptr;
    }
}

bool CellModel::isNeighborCell(const CellModel& cell, bool sidesOnly) const {
    // Sides have the even numbers and corners the odd ones, so a step of 2 passes over the
    // corners.
    for (int direction = 0; direction < DirectionType::COUNT; direction += sidesOnly ? 2 : 1)
        if (_reachable[direction] == &cell)
            return true;
    return false;
}

NearCells CellModel::allNeighbors() const {
    NearCells cells;
    for (CellModel* neighbor : _reachable)
        if (neighbor)
            cells.add(neighbor);
    return cells;
}

NearCells CellModel::crossNeighbors() const {
    NearCells cells;
    for (int side : DirectionType::SIDES)
        if (_reachable[side])
            cells.add(_reachable[side]);
    return cells;
}

// Gravity

// Each digit, from the last one on, is a way out.
void CellModel::initGravity(int value) {
    findReachableCorners();
    // The value 20 gives direction 0 first and then 2. Repeated digits, digits that are no
    // direction and directions without a neighbour are skipped; a negative value gives no way out.
    for (; value >= 0; value /= 10) {
        const int direction = value % 10;
        const auto end = _gravityOut.begin() + _gravityOutCount;
        if (direction < DirectionType::COUNT && _neighbors[direction] &&
            std::find(_gravityOut.begin(), end, direction) == end) {
            _gravityOut[_gravityOutCount++] = static_cast<int8_t>(direction);
            _next.add(_neighbors[direction]);
            // Seen from the neighbour, this cell lies in the opposite direction.
            _neighbors[direction]->_gravityFrom |= 1u << DirectionType::opposingDirection(direction);
        }
        // Without this a value of 0 would loop forever, since 0 / 10 is 0 again.
        if (value < 10)
            break;
    }

    const auto addTarget = [this](int direction) {
        if (_reachable[direction])
            _fallTargets.add(_reachable[direction]);
    };
    std::ranges::for_each(gravityOut(), addTarget);
    // Gems slide to the left or right of a single way out; where gravity splits, they keep to its
    // ways.
    if (_gravityOutCount == 1) {
        addTarget(DirectionType::toLeft(_gravityOut[0]));
        addTarget(DirectionType::toRight(_gravityOut[0]));
    }
}

void CellModel::findPreviousCells() {
    // Takes the lowest set bit and clears it, so bits 2 and 4 give direction 2 and then 4. A cell
    // behind a closed door enters the strong list alone.
    for (unsigned rest = _gravityFrom; rest; rest &= rest - 1) {
        const int direction = std::countr_zero(rest);
        _strongPrevious.add(_neighbors[direction]);
        if (_reachable[direction])
            _previous.add(_neighbors[direction]);
    }
}

// A head is a spawn, or has nothing but holes and patches above it, up to a spawn or to the edge.
bool CellModel::isTop(CellBitMatrix* asked) const {
    // The strong list ignores doors, so a closed door above a cell doesn't make it a head.
    if (hasWaitingSpawn() || strongPrevCellsByGravity().empty())
        return true;
    for (const CellModel* cell : _strongPrevious)
        if (cell->ableToContain() && (!cell->_gem || cell->_gem->isBlocker()))
            return false;

    // Gravity may lead round in a ring, so every cell is asked once.
    std::optional<CellBitMatrix> first;
    // The outermost call makes the set and hands it down. It has the largest size, so positions
    // fit whatever the board's row count.
    if (!asked)
        asked = &first.emplace(BOARD_SIZE_MAX);
    asked->addPosition(_row, _column);
    return std::ranges::all_of(_strongPrevious, [&](const CellModel* cell) {
        // A cell asked before counts as agreeing, which ends a ring without deciding against it.
        return asked->hasPosition(cell->_row, cell->_column) || cell->isTop(asked);
    });
}

void CellModel::setInClosedByDoorsArea(bool closed) {
    if (closed == _closedArea)
        return;
    _closedArea = closed;
    dispatch(closed ? CellEvent::CELL_COMES_INTO_CLOSED_AREA : CellEvent::CELL_LEAVES_CLOSED_AREA);
}

void CellModel::destroy() {
    // Taken out first, or clearGem would put the patch back as the cell's gem.
    if (GemPtr parked = std::move(_parked))
        parked->destroy();
    clearGem();
    reservedBy = nullptr;
    // The features are dropped without their destroy, so this sends no DESTROY_COMPLETE.
    _features.clear();
    updateFeatures();
    // Cuts this cell's own links; neighbours keep pointing here until they are linked again.
    fillNeighborCells({});
    _type = CellModelType::CLOSED;
}

std::string CellModel::toString() const {
    return "{[" + std::to_string(_row) + ", " + std::to_string(_column) + "], atStart [" +
           std::to_string(rowAtStart) + ", " + std::to_string(columnAtStart) +
           "][type:" + std::to_string(_type) + ", gem:" + (_gem ? _gem->toString() : "null") + "] }";
}
