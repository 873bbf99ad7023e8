#include "match3/board/cells/CellFeatureModel.h"

#include "match3/board/BoardContext.h"
#include "match3/board/cells/TraceryCellFeatureModel.h"
#include "match3/board/gems/BaseGemModel.h"
#include "match3/board/gems/MatchDataVO.h"
#include "match3/board/level/FieldEditorVO.h"
#include "match3/board/level/LevelObjectiveVO.h"

#include <algorithm>

CellFeatureModel::CellFeatureModel(int type, int count) : _count(count), _startCount(count) {
    _type = type;
    const bool reed = type == CellFeatureTypes::REED_FEATURE_ELEMENT;
    const bool grid = type == CellFeatureTypes::GRID_FEATURE_ELEMENT;
    const bool tracery = type == CellFeatureTypes::TRACERY;
    _affectsGem = !tracery && type != CellFeatureTypes::DOOR;
    _blocksGem = _blocksSwap = reed || grid;
    _blocksMatch = _coversGem = _hitByNeighbors = reed;
    _saysCountAtOnce = tracery;
    _layerName = grid ? "_gemsEffectsLayer" : tracery ? "_middleLayer" : "_cellsFeatureLayer";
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
    door->_active = true;
    return door;
}

void CellFeatureModel::setCount(int count) {
    changeCount(count);
}

void CellFeatureModel::changeCount(int count) {
    _countChanged = _countChanged || count != _count;
    _count = std::max(count, 0);
    if (_saysCountAtOnce)
        updateCountChange();
}

void CellFeatureModel::updateCountChange() {
    // What nobody hears is kept for whoever listens later.
    if (!_countChanged || !hasListener(CellFeatureEvent::COUNT_CHANGED.name))
        return;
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
    if (_type != CellFeatureTypes::REED_FEATURE_ELEMENT)
        return;
    const BaseGemModel* gem = data.gem();
    isReadyForDestroy = gem && gem->type() != GemTypes::GUN;
}

bool CellFeatureModel::isRequiredBy(const LevelObjectiveVO& objective) const {
    if (!objective.isActual)
        return false;
    const bool tracery = _type == CellFeatureTypes::TRACERY;
    if (tracery && objective.type() == GemTypes::TRACERY_FOR_BOSS)
        return true;
    if (objective.type() != _type || objective.objectiveType() != LevelObjectiveTypes::CELL_FEATURE_TYPE)
        return false;
    const bool layered = tracery || _type == CellFeatureTypes::GRID_FEATURE_ELEMENT;
    return !layered || _count == 0;
}

bool CellFeatureModel::isPreviousRequiredBy(const LevelObjectiveVO& objective) {
    return objective.objectiveType() == LevelObjectiveTypes::CELL_FEATURE_TYPE;
}

void CellFeatureModel::destroy() {
    if (_destroyed)
        return;
    _destroyed = true;
    _affectsGem = _blocksGem = _blocksSwap = false;
    dispatch(CellFeatureEvent::DESTROY_COMPLETE, this);
}

std::string CellFeatureModel::toString() const {
    return "[CellFeature: type:" + std::to_string(_type) + " {" + std::to_string(_row) + "," +
           std::to_string(_column) + "} " + std::to_string(_count) + "] ";
}
