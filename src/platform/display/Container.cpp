/*
 * Keeps an ordered list of shared children and sees to it that a child's `_parent` agrees with the
 * list it is in. Adding and removing settle both before the branch hears about the stage, because
 * listeners may change the tree again. Drawing walks the children from first to last, or replays
 * one recording after flattening; hit tests walk from last to first, so what is drawn on top is
 * found first.
 */
#include "platform/display/Container.h"

#include "platform/display/Gpu.h"
#include "platform/display/Painter.h"
#include "platform/display/Stage.h"

// The children are shared and may outlive this container, so their plain back pointers must be
// cleared.
Container::~Container() {
    for (const std::shared_ptr<DisplayObject>& child : _children)
        child->_parent = nullptr;
}

void Container::add(std::shared_ptr<DisplayObject> child) {
    insert(std::move(child), count());
}

void Container::insert(std::shared_ptr<DisplayObject> child, int index) {
    if (!child || child.get() == this)
        return;
    // Taking in an ancestor would close a ring, and walks that climb by `_parent`, such as root(),
    // would not end.
    for (Container* parent = _parent; parent; parent = parent->_parent)
        if (parent == child.get())
            return;
    // A child that is here already just changes its place and hears nothing about the stage.
    const bool isNew = child->_parent != this;
    if (isNew)
        child->removeFromParent();
    else
        _children.erase(_children.begin() + indexOf(child.get()));
    // The index counts after the child was taken out. With A, B, C here, insert(A, 5) leaves two,
    // clamps 5 to 2 and gives B, C, A.
    _children.insert(_children.begin() + std::clamp(index, 0, count()), child);
    child->_parent = this;
    child->changed();
    if (isNew && stage())
        child->tellStage(ADDED_TO_STAGE);
}

bool Container::remove(const DisplayObject* child, bool dispose) {
    int index = indexOf(child);
    if (index < 0)
        return false;
    // The list may hold the last reference, so this one keeps the child alive until the end.
    std::shared_ptr<DisplayObject> removed = _children[index];
    const bool onStage = stage();
    // This has to come before `_parent` is cleared, since changed() climbs by it to mark the
    // containers above.
    removed->changed();
    _children.erase(_children.begin() + index);
    removed->_parent = nullptr;
    if (onStage)
        removed->tellStage(REMOVED_FROM_STAGE);
    if (dispose)
        removed->dispose();
    return true;
}

void Container::removeAll(bool dispose) {
    // Listeners meet a container that is empty already and may add to it, while this copy keeps
    // the old children alive for both loops.
    const std::vector<std::shared_ptr<DisplayObject>> children = std::exchange(_children, {});
    const bool onStage = stage();
    for (const std::shared_ptr<DisplayObject>& child : children) {
        child->changed();
        child->_parent = nullptr;
    }
    // Those who hear it may have put a child somewhere else.
    for (const std::shared_ptr<DisplayObject>& child : children) {
        if (onStage && !child->_parent)
            child->tellStage(REMOVED_FROM_STAGE);
        if (dispose && !child->_parent)
            child->dispose();
    }
}

int Container::indexOf(const DisplayObject* child) const {
    // Reads the child itself, so the pointer must be null or lead to a living object.
    if (!child || child->_parent != this)
        return -1;
    // Most often the last one is asked for.
    for (int index = count() - 1; index >= 0; index--)
        if (_children[index].get() == child)
            return index;
    return -1;
}

// Looks at direct children only; of several with one name the lowest index wins.
std::shared_ptr<DisplayObject> Container::find(std::string_view name) const {
    for (const std::shared_ptr<DisplayObject>& child : _children)
        if (child->name() == name)
            return child;
    return nullptr;
}

void Container::setClip(std::optional<Rect> clip) {
    if (clip == _clip)
        return;
    _clip = clip;
    changed();
}

void Container::flatten() {
    _flattened = true;
    record();
    changed();
}

void Container::unflatten() {
    _flattened = false;
    _flat = nullptr;
    changed();
}

// Letters are drawn for the size that they have on the screen now.
void Container::record() {
    // The old recording goes first and `_flatContext` is set before recording, so a draw() that
    // runs meanwhile takes the children and does not start another recording.
    _flat = nullptr;
    Painter* painter = Painter::current();
    if (!painter)
        return;
    // The root of the area factor is one scale for both directions: 2 across and 8 down give 4.
    const float scale = std::sqrt(std::abs(matrixTo(nullptr).determinant()));
    _flatContext = gpuContext();
    _flat = painter->record(*this, scale > 0 ? scale : 1);
}

std::shared_ptr<DisplayObject> Container::hitTest(Point local, bool forTouch) {
    if (forTouch && (!visible() || !touchable()))
        return nullptr;
    if (_clip && !_clip->contains(local))
        return nullptr;
    for (int index = count() - 1; index >= 0; index--) {
        const Matrix matrix = _children[index]->matrix();
        // Something squeezed to no area has no inverse matrix and cannot be hit.
        if (matrix.determinant() == 0)
            continue;
        if (auto hit = _children[index]->hitTest(matrix.inverse().map(local), forTouch))
            return hit;
    }
    return nullptr;
}

void Container::dispose() {
    // The children are let go and disposed first; a second call finds none left.
    removeAll(true);
    _flat = nullptr;
    DisplayObject::dispose();
}

void Container::draw(Painter& painter) {
    // What was flattened before the context was lost may hold pictures that went with it.
    if (_flattened && _flatContext != gpuContext())
        record();
    if (_flat) {
        painter.replay(*_flat);
        return;
    }
    if (_clip)
        painter.clip(*_clip);
    for (const std::shared_ptr<DisplayObject>& child : _children)
        painter.draw(*child);
}

Rect Container::ownBounds() const {
    return boundsBy({});
}

// Each child gets the whole matrix down to itself, so its outline is mapped once and not boxed
// again at each level. With nothing to cover, the result is a rectangle without size at this
// object's origin.
Rect Container::boundsBy(const Matrix& matrix) const {
    Rect bounds;
    for (const std::shared_ptr<DisplayObject>& child : _children)
        bounds = bounds.united(child->boundsBy(matrix * child->matrix()));
    if (_clip)
        bounds = bounds.intersected(matrix.map(*_clip));
    return bounds.empty() ? Rect{matrix.tx, matrix.ty, 0, 0} : bounds;
}

// Whoever hears it may change the tree: what has moved elsewhere meanwhile was told there.
void Container::tellStage(Event<> event) {
    // Works on a copy, as a listener may alter `_children` during the walk.
    const std::vector<std::shared_ptr<DisplayObject>> children = _children;
    const Stage* place = stage();
    DisplayObject::tellStage(event);
    for (const std::shared_ptr<DisplayObject>& child : children)
        if (child->_parent == this && stage() == place)
            child->tellStage(event);
}
