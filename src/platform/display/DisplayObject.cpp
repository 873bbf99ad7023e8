/*
 * Holds the place, look and parent link of an object in the display tree and turns them into
 * matrices, bounds and hit tests. Setters that find a real difference leave a mark on the object,
 * and tellParents() carries the news up so that the containers above know something below them
 * differs. Rotation and skew are kept a second time as the directions `_right` and `_down`, from
 * which matrix() is built. Conversions between two objects go by way of their common root.
 */
#include "platform/display/DisplayObject.h"

#include "platform/display/Container.h"
#include "platform/display/Effects.h"
#include "platform/display/Filter.h"
#include "platform/display/Stage.h"

// Defined here because `Effects` is complete here and the unique_ptr to it needs that.
DisplayObject::DisplayObject() = default;

DisplayObject::~DisplayObject() {
    // A filter keeps plain pointers to its users, so the object must be struck from that list
    // before it goes.
    dropEffects();
}

void DisplayObject::setAlpha(float alpha) {
    // Written so that a NaN also ends as 0.
    alpha = alpha > 0 ? std::min(alpha, 1.0f) : 0;
    if (alpha == _alpha)
        return;
    _alpha = alpha;
    // Unlike moved(), this climbs even when `_moved` is set already, so the parents hear it
    // although an earlier mark still stands here.
    tellMoved();
}

void DisplayObject::turn(float& part, float value) {
    if (part == value)
        return;
    part = value;
    // matrix() reads the stored directions and not the angles, so they must follow each change.
    updateSides();
    moved();
}

void DisplayObject::updateSides() {
    const float angle = _rotation + _skewY;
    _right = {std::cos(angle), std::sin(angle)};
    _down = {-_right.y, _right.x};
    // With equal skews the second side is the first one turned by a quarter, which saves two
    // calls: a rotation of 90 degrees gives right (0, 1) and down (-1, 0).
    if (_skewX != _skewY)
        _down = {-std::sin(_rotation + _skewX), std::cos(_rotation + _skewX)};
}

void DisplayObject::setMatrix(const Matrix& matrix) {
    if (matrix == this->matrix())
        return;
    // x and y say where the pivot lands in the parent, as matrix() takes the pivot off again.
    Point pivot = matrix.map(Point{_pivotX, _pivotY});
    _x = pivot.x;
    _y = pivot.y;
    _scaleX = std::hypot(matrix.a, matrix.b);
    _scaleY = std::hypot(matrix.c, matrix.d);
    float angleY = std::atan2(matrix.b, matrix.a), angleX = std::atan2(-matrix.c, matrix.d);
    // A mirrored object is one with a negative height, not one that is skewed by half a turn.
    if (matrix.determinant() < 0) {
        _scaleY = -_scaleY;
        angleX = std::atan2(matrix.c, -matrix.d);
    }
    // Angles a full turn apart are the same. A half turn gives angleY = pi and angleX = -pi; the
    // remainder of -2 pi is 0, so it becomes a rotation and not a skew.
    bool skewed = std::abs(std::remainder(angleX - angleY, 2 * float(M_PI))) > 1e-4f;
    _rotation = skewed ? 0 : angleY;
    _skewX = skewed ? angleX : 0;
    _skewY = skewed ? angleY : 0;
    updateSides();
    moved();
}

float DisplayObject::width() const {
    return boundsBy(matrix()).width;
}

float DisplayObject::height() const {
    return boundsBy(matrix()).height;
}

void DisplayObject::setWidth(float width) {
    // At scale 0 there is no width to measure, so it starts again from 1. A scale of 2 that shows
    // 100 wide becomes 1 when 50 is asked for; what has no width even then stays as it is.
    if (_scaleX == 0)
        setScaleX(1);
    float now = this->width();
    if (now > 0)
        setScaleX(_scaleX * width / now);
}

void DisplayObject::setHeight(float height) {
    if (_scaleY == 0)
        setScaleY(1);
    float now = this->height();
    if (now > 0)
        setScaleY(_scaleY * height / now);
}

void DisplayObject::setVisible(bool visible) {
    if (visible == _visible)
        return;
    _visible = visible;
    tellMoved();
}

void DisplayObject::setBlend(Blend blend) {
    if (blend == _blend)
        return;
    _blend = blend;
    moved();
}

DisplayObject::Effects& DisplayObject::effects() {
    if (!_effects)
        _effects = std::make_unique<Effects>();
    return *_effects;
}

const std::shared_ptr<Filter>& DisplayObject::filter() const {
    // Lets a reference be returned without making `Effects` for an object that has no filter.
    static const std::shared_ptr<Filter> NONE;
    return _effects ? _effects->filter : NONE;
}

void DisplayObject::setFilter(std::shared_ptr<Filter> filter) {
    if (filter == this->filter())
        return;
    if (this->filter())
        std::erase(this->filter()->_users, this);
    if (filter)
        filter->_users.push_back(this);
    effects().filter = std::move(filter);
    // Without a filter the stored picture has no use either, so the whole block goes.
    if (!_effects->filter)
        _effects = nullptr;
    changed();
}

void DisplayObject::dropEffects() {
    if (!_effects)
        return;
    if (_effects->filter)
        std::erase(_effects->filter->_users, this);
    _effects = nullptr;
}

Rect DisplayObject::bounds(const DisplayObject* space) const {
    if (!space || space == this)
        return ownBounds();
    return boundsBy(matrixTo(space));
}

Matrix DisplayObject::matrixTo(const DisplayObject* space) const {
    Matrix way;
    // Each parent's matrix is put in front, so the innermost applies first; the root's own is left
    // out. If `space` is no ancestor, the climb ends at the root and comes back by the inverse: 10
    // inside 5 is 15 there, and 12 for a `space` that stands at 3.
    const DisplayObject* object = this;
    for (; object != space && object->_parent; object = object->_parent)
        way = object->matrix() * way;
    if (!space || object == space)
        return way;
    return space->matrixTo(nullptr).inverse() * way;
}

Point DisplayObject::toGlobal(Point local) const {
    return matrixTo(nullptr).map(local);
}

Point DisplayObject::toLocal(Point global) const {
    return matrixTo(nullptr).inverse().map(global);
}

std::shared_ptr<DisplayObject> DisplayObject::hitTest(Point local, bool forTouch) {
    if (forTouch && (!_visible || !_touchable))
        return nullptr;
    // The lock gives null for an object that no shared_ptr owns.
    return ownBounds().contains(local) ? weak_from_this().lock() : nullptr;
}

const DisplayObject* DisplayObject::root() const {
    const DisplayObject* object = this;
    while (object->_parent)
        object = object->_parent;
    return object;
}

Stage* DisplayObject::stage() const {
    return const_cast<Stage*>(dynamic_cast<const Stage*>(root()));
}

void DisplayObject::removeFromParent(bool dispose) {
    // The parent may have held the last reference, so nothing here may touch the object after this
    // call.
    if (_parent)
        _parent->remove(this, dispose);
    else if (dispose)
        this->dispose();
}

void DisplayObject::dispose() {
    _disposed = true;
    dropEffects();
    changed();
}

void DisplayObject::stopTouch() {
    if (Stage* stage = Stage::current())
        stage->stopTouch();
}

void DisplayObject::changed() {
    _changed = true;
    tellParents();
}

void DisplayObject::tellMoved() {
    _moved = true;
    tellParents();
}

// A parent that knows already has told its own.
void DisplayObject::tellParents() {
    // This relies on a rule: where `_changedBelow` is set, it is set on all containers further up
    // too.
    for (Container* parent = _parent; parent && !parent->_changedBelow; parent = parent->_parent)
        parent->_changedBelow = true;
}

void DisplayObject::tellStage(Event<> event) {
    dispatch(event);
}
