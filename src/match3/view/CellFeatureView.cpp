#include "match3/view/CellFeatureView.h"

#include "match3/board/BoardEvents.h"
#include "platform/display/Image.h"
#include "platform/motion/Tween.h"

#include <numbers>

CellFeatureView::CellFeatureView(FeaturePtr feature, std::shared_ptr<const BoardArt> art,
                                 std::shared_ptr<Clock> clock)
    : FieldEntityView(std::move(art), std::move(clock)),
      _feature(std::move(feature)) {
    setTouchable(false);
    _listeners.push_back(_feature->on(CellFeatureEvent::COUNT_CHANGED, [this] {
        show();
        unfold(1.1f, _feature->type() == CellFeatureTypes::TRACERY);
    }));
    _listeners.push_back(_feature->on(CellFeatureEvent::DOOR_WAS_OPENED, [this] { swingDoor(0); }));
    _listeners.push_back(_feature->on(CellFeatureEvent::DOOR_WAS_CLOSED, [this] { swingDoor(1); }));
    show();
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

void CellFeatureView::show() {
    _shown = picture();
    removeAll(true);
    const auto image = art().image(_shown);
    add(image);
    if (_feature->type() != CellFeatureTypes::DOOR)
        return;
    // A door stands on one side of the cell.
    const CellPosition side = DirectionType::relativePosition(_feature->direction());
    image->setPosition(Point{static_cast<float>(side.column), static_cast<float>(side.row)} *
                       (BoardArt::CELL / 2));
    if (side.column != 0)
        image->setRotation(std::numbers::pi_v<float> / 2);
    image->setScaleX(_feature->isActive() ? 1 : 0);
}

void CellFeatureView::swingDoor(float width) {
    tween(*clock(), at(0), 0.3, width > 0 ? Ease::OUT_BACK : Ease::IN_BACK).to(SCALE_X, width);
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
