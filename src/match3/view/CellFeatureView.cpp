/*
 * Draws a cell's feature as a still picture and swaps in a puppet for its moves. Events of the
 * feature lead to a redraw or to a move, and each move ends by drawing the picture afresh from the
 * model. What is shown therefore depends on the feature's state at that moment, while the name of
 * the last picture is kept for pieces that are split off.
 */
#include "match3/view/CellFeatureView.h"

#include "match3/art/BoardSound.h"
#include "match3/board/BoardEvents.h"
#include "platform/display/Image.h"
#include "platform/motion/Skeleton.h"
#include "platform/motion/Tween.h"

#include <numbers>

CellFeatureView::CellFeatureView(FeaturePtr feature, std::shared_ptr<const BoardArt> art,
                                 std::shared_ptr<Clock> clock)
    : FieldEntityView(std::move(art), std::move(clock)),
      _feature(std::move(feature)) {
    setTouchable(false);
    const auto swingDoor = [this](const char* move) {
        return [this, move] { playMove("AnimElementDoor", move, std::to_string(_feature->color())); };
    };
    _listeners.push_back(_feature->on(CellFeatureEvent::COUNT_CHANGED, [this] { countChanged(); }));
    _listeners.push_back(_feature->on(CellFeatureEvent::DOOR_WAS_OPENED, swingDoor("open")));
    _listeners.push_back(_feature->on(CellFeatureEvent::DOOR_WAS_CLOSED, swingDoor("close")));
    show();
}

// Layers are limited to the pictures from 0 to 3, or from 1 for the grid: a count of 5 gives 3,
// and a count of 0 gives 1 for the grid and 0 for others.
std::string CellFeatureView::picture() const {
    const int type = _feature->type();
    std::string name = CellFeatureTypes::FEATURE_PREFIX + std::to_string(type);
    if (type == CellFeatureTypes::DOOR)
        return name + "_" + std::to_string(_feature->color());
    if (!CellFeatureTypes::has(type, CellFeatureTypes::HAS_LAYERS))
        return name;
    const int least = type == CellFeatureTypes::GRID_FEATURE_ELEMENT ? 1 : 0;
    return name + "_" + std::to_string(std::clamp(_feature->count(), least, 3));
}

void CellFeatureView::show() {
    _shown = picture();
    removeAll(true);
    const auto image = art().image(_shown);
    add(image);
    placeOnSide(*image);
    // An inactive door keeps its picture but hides it.
    image->setVisible(_feature->type() != CellFeatureTypes::DOOR || _feature->isActive());
}

// Only a door has a side.
void CellFeatureView::placeOnSide(DisplayObject& door) const {
    // A side one column to the right puts the door half a cell to the right and turns it by a
    // quarter; above or below it stays unturned.
    const CellPosition side = DirectionType::relativePosition(_feature->direction());
    door.setPosition(Point{static_cast<float>(side.column), static_cast<float>(side.row)} *
                     (BoardArt::CELL / 2));
    door.setRotation(side.column != 0 ? std::numbers::pi_v<float> / 2 : 0);
}

void CellFeatureView::playMove(const char* name, const std::string& move, const std::string& skin) {
    // Set before the puppet starts, so that takePiece gives the right layer during the move too.
    _shown = picture();
    removeAll(true);
    // The picture is back before the end is announced, so listeners find the view at rest. Without
    // a puppet or the wanted move this runs at once.
    const auto rest = [this] {
        show();
        setAnimatedNow(false);
    };
    const std::shared_ptr<Armature> puppet = addPuppet(name, skin);
    if (!puppet || !puppet->hasAnimation(move))
        return rest();
    placeOnSide(*puppet->display());
    _moveEnd = puppet->on(Armature::COMPLETE, rest);
    puppet->play(move);
}

void CellFeatureView::countChanged() {
    if (_feature->type() != CellFeatureTypes::TRACERY) {
        show();
        return unfold(1.1f);
    }
    // The player is to see the picture finished before it is taken away.
    setAnimatedNow(true);
    // A count of 0 plays "finish", and 5 plays "count_3".
    playMove("AnimMosaic",
             _feature->count() == 0 ? "finish" : "count_" + std::to_string(std::min(_feature->count(), 3)));
}

void CellFeatureView::animate(Animation animation, Point start) {
    const bool isReed = _feature->type() == CellFeatureTypes::REED_FEATURE_ELEMENT;
    if (animation == Animation::CREATE && isReed)
        growFrom(start);
    else if (animation == Animation::ACTION && isReed)
        playMove("AnimElementReeds", "action");
    else if (animation == Animation::DESTROY && parent() && (isReed || !isAnimateDrop()))
        art().burst(isReed ? "AnimElementFluff" : "AnimElementPattern", *parent(), position(), *clock());
}

void CellFeatureView::growFrom(Point start) {
    static constexpr double FLIGHT_TIME = 0.3;
    removeAll(true);
    // The start is turned into this view's own coordinates. From 100 units to the left, the fluff
    // begins at x = -100 and flies half the way, to -50.
    const auto fluff = art().image("reed_fluff", start - position());
    fluff->setScale(0.5f);
    add(fluff);
    tween(*clock(), fluff, FLIGHT_TIME, Ease::OUT)
        .to(X, fluff->x() / 2)
        .to(Y, fluff->y() / 2)
        .to(SCALE, 1.4f)
        .onComplete([this, fluff, self = shared_from_this()] {
            // A match may have taken the reed meanwhile.
            if (fluff->disposed())
                return;
            BoardSound::play(AudioName::SAND_APPEAR);
            playMove("AnimElementReeds", "create");
        });
}

std::shared_ptr<DisplayObject> CellFeatureView::takePiece() {
    // Outside a parent there is no place for the piece. Otherwise it belongs to the parent and
    // stays when this view redraws itself.
    if (!parent())
        return nullptr;
    const auto piece = art().image(_shown, position());
    parent()->add(piece);
    return piece;
}
