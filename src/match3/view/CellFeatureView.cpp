#include "match3/view/CellFeatureView.h"

#include "match3/board/BoardEvents.h"
#include "platform/Image.h"

#include <numbers>

CellFeatureView::CellFeatureView(FeaturePtr feature, std::shared_ptr<const BoardArt> art)
    : FieldEntityView(std::move(art)),
      _feature(std::move(feature)) {
    setTouchable(false);
    const auto follow = [this](auto event) {
        _listeners.push_back(_feature->on(event, [this] { update(); }));
    };
    follow(CellFeatureEvent::COUNT_CHANGED);
    follow(CellFeatureEvent::DOOR_WAS_OPENED);
    follow(CellFeatureEvent::DOOR_WAS_CLOSED);
    update();
}

std::string CellFeatureView::picture() const {
    const int type = _feature->type();
    std::string name = CellFeatureTypes::FEATURE_PREFIX + std::to_string(type);
    if (type == CellFeatureTypes::DOOR)
        return name + "_" + std::to_string(_feature->color());
    if (type == CellFeatureTypes::REED_FEATURE_ELEMENT)
        return name;
    const int least = type == CellFeatureTypes::GRID_FEATURE_ELEMENT ? 1 : 0;
    return name + "_" + std::to_string(std::clamp(_feature->count(), least, 3));
}

void CellFeatureView::update() {
    _shown = picture();
    removeAll(true);
    if (_feature->type() != CellFeatureTypes::DOOR) {
        add(art().image(_shown));
        return;
    }
    if (!_feature->isActive())
        return;
    // A door stands on one side of the cell.
    const int side = _feature->direction();
    const CellPosition step = DirectionType::relativePosition(side);
    const Point to{static_cast<float>(step.column), static_cast<float>(step.row)};
    const auto door = art().image(_shown, to * (BoardArt::CELL / 2));
    if (to.x != 0)
        door->setRotation(std::numbers::pi_v<float> / 2);
    add(door);
}

std::shared_ptr<DisplayObject> CellFeatureView::takePiece() {
    if (!parent())
        return nullptr;
    const auto piece = art().image(_shown, position());
    parent()->add(piece);
    return piece;
}

bool CellFeatureView::isAnimateDrop() const {
    return _feature->type() != CellFeatureTypes::TRACERY;
}
