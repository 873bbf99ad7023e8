/*
 * Builds the features that lie on cells and runs their common life: counting layers down, hearing
 * matches, answering objectives and being destroyed. What a kind does to the gem comes from trait
 * bits looked up once in the constructor, which the queries then read. Changes of count are
 * collected in a flag and told by updateCountChange, while doors and destruction dispatch their
 * events at once.
 */
#include "match3/board/cells/CellFeatureModel.h"

#include "match3/board/BoardContext.h"
#include "match3/board/cells/TraceryCellFeatureModel.h"
#include "match3/board/gems/BaseGemModel.h"
#include "match3/board/gems/MatchDataVO.h"
#include "match3/board/level/FieldEditorVO.h"
#include "match3/board/level/LevelObjectiveVO.h"

#include <algorithm>

// A level may name kinds that this game doesn't have.
static constexpr CellFeatureTypes::Kind UNKNOWN{0, CellFeatureTypes::COVERS_GEM, "_cellsFeatureLayer"};

// An unknown type keeps its number but gets the fallback traits, so it covers the gem without
// holding or hiding it.
CellFeatureModel::CellFeatureModel(int type, int count) : _count(count), _startCount(count) {
    _type = type;
    const CellFeatureTypes::Kind* known = CellFeatureTypes::find(type);
    const CellFeatureTypes::Kind& kind = known ? *known : UNKNOWN;
    _traits = kind.traits;
    _layerName = kind.layerName;
}

FeaturePtr CellFeatureModel::create(int type, int count) {
    return std::make_shared<CellFeatureModel>(type, count);
}

FeaturePtr CellFeatureModel::create(const FeatureRecord& record, BoardContext& context) {
    if (record.type == CellFeatureTypes::TRACERY)
        return std::make_shared<TraceryCellFeatureModel>(record, context);
    return create(record.type, record.count);
}

FeaturePtr CellFeatureModel::createDoor(int direction, int color) {
    FeaturePtr door = create(CellFeatureTypes::DOOR, 1);
    door->_direction = direction;
    door->_color = color;
    // Set directly rather than through setActive, so a new door starts closed without an event.
    door->_active = true;
    return door;
}

void CellFeatureModel::setCount(int count) {
    changeCount(count);
}

void CellFeatureModel::changeCount(int count) {
    // The flag stays set until it is told, so going from 3 to 2 and back to 3 still counts as a
    // change.
    _countChanged = _countChanged || count != _count;
    _count = std::max(count, 0);
    if (_type == CellFeatureTypes::TRACERY)
        updateCountChange();
}

void CellFeatureModel::updateCountChange() {
    // What nobody hears is kept for whoever listens later.
    if (!_countChanged || !hasListener(CellFeatureEvent::COUNT_CHANGED.name))
        return;
    // Cleared before the dispatch, so that a listener who changes the count again sets it anew.
    _countChanged = false;
    dispatch(CellFeatureEvent::COUNT_CHANGED, this);
}

void CellFeatureModel::setActive(bool active) {
    if (active == _active)
        return;
    _active = active;
    dispatch(active ? CellFeatureEvent::DOOR_WAS_CLOSED : CellFeatureEvent::DOOR_WAS_OPENED);
}

// Reeds give way to a match beside them, but not to a gun.
void CellFeatureModel::matchMeBy(const MatchDataVO& data) {
    if (!isCanDestroyByNeighborMatch())
        return;
    const BaseGemModel* gem = data.gem();
    isReadyForDestroy = gem && gem->type() != GemTypes::GUN;
}

bool CellFeatureModel::isRequiredBy(const LevelObjectiveVO& objective) const {
    if (!objective.isActual)
        return false;
    // This comes before the comparison of types, because here the objective names another type
    // than the feature has.
    if (_type == CellFeatureTypes::TRACERY && objective.type() == GemTypes::TRACERY_FOR_BOSS)
        return true;
    if (objective.type() != _type || objective.objectiveType() != LevelObjectiveTypes::CELL_FEATURE_TYPE)
        return false;
    // A feature with layers counts for the objective once its last layer is gone; others count at
    // once.
    return !has(CellFeatureTypes::HAS_LAYERS) || _count == 0;
}

bool CellFeatureModel::isPreviousRequiredBy(const LevelObjectiveVO& objective) {
    return objective.objectiveType() == LevelObjectiveTypes::CELL_FEATURE_TYPE;
}

void CellFeatureModel::destroy() {
    if (_destroyed)
        return;
    // Set before the dispatch, so a listener that calls destroy again returns at once.
    _destroyed = true;
    // Whoever still holds the feature then sees it neither cover nor hold a gem; the other traits
    // stay.
    _traits &= ~(CellFeatureTypes::COVERS_GEM | CellFeatureTypes::HOLDS_GEM);
    dispatch(CellFeatureEvent::DESTROY_COMPLETE, this);
}

std::string CellFeatureModel::toString() const {
    return "[CellFeature: type:" + std::to_string(_type) + " {" + std::to_string(_row) + "," +
           std::to_string(_column) + "} " + std::to_string(_count) + "] ";
}
