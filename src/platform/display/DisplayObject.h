// Anything that can be seen: the base of the display tree.
#pragma once

#include "platform/basics/Event.h"
#include "platform/basics/Geometry.h"
#include "platform/display/Touch.h"

#include <memory>
#include <string>

class Container;
class Filter;
class Painter;
class Stage;

enum class Blend : uint8_t { NORMAL, ADD, SCREEN, MULTIPLY, ERASE };

class DisplayObject : public EventDispatcher, public std::enable_shared_from_this<DisplayObject> {
public:
    // Touches start at the object under the finger and bubble to the root; `stopTouch` ends the climb.
    static constexpr Event<Touch> TOUCH{"touch"};
    static constexpr Event<> ADDED_TO_STAGE{"addedToStage"};
    static constexpr Event<> REMOVED_FROM_STAGE{"removedFromStage"};

    DisplayObject();
    ~DisplayObject() override;
    DisplayObject(const DisplayObject&) = delete;

    float x() const { return _x; }
    float y() const { return _y; }
    float pivotX() const { return _pivotX; }
    float pivotY() const { return _pivotY; }
    float scaleX() const { return _scaleX; }
    float scaleY() const { return _scaleY; }
    float skewX() const { return _skewX; }
    float skewY() const { return _skewY; }
    float rotation() const { return _rotation; }
    float alpha() const { return _alpha; }
    void setX(float x) { place(_x, x); }
    void setY(float y) { place(_y, y); }
    void setPosition(Point position) {
        place(_x, position.x);
        place(_y, position.y);
    }
    void setPivotX(float x) { place(_pivotX, x); }
    void setPivotY(float y) { place(_pivotY, y); }
    void setPivot(Point pivot) {
        place(_pivotX, pivot.x);
        place(_pivotY, pivot.y);
    }
    void setScaleX(float scale) { place(_scaleX, scale); }
    void setScaleY(float scale) { place(_scaleY, scale); }
    void setScale(float scale) { // both
        place(_scaleX, scale);
        place(_scaleY, scale);
    }
    void setRotation(float radians) { turn(_rotation, radians); }
    void setAlpha(float alpha); // kept between 0 and 1
    Point position() const { return {_x, _y}; }

    // From here to the parent. Setting it sets position, scale, skew and rotation to match.
    Matrix matrix() const {
        const Point right = _right * _scaleX, down = _down * _scaleY;
        return {right.x,
                right.y,
                down.x,
                down.y,
                _x - _pivotX * right.x - _pivotY * down.x,
                _y - _pivotX * right.y - _pivotY * down.y};
    }
    void setMatrix(const Matrix& matrix);

    // The size as the parent sees it; setting it scales the object.
    float width() const;
    float height() const;
    void setWidth(float width);
    void setHeight(float height);

    bool visible() const { return _visible; }
    bool touchable() const { return _touchable; }
    void setVisible(bool visible);
    void setTouchable(bool touchable) { _touchable = touchable; }
    // A finger that comes down close beside something pressable means that.
    bool pressable() const { return _pressable; }
    void setPressable(bool pressable) { _pressable = pressable; }
    const std::string& name() const { return _name; }
    void setName(std::string name) { _name = std::move(name); }
    // A container's blend mode holds for all children that have no other than the normal one.
    Blend blend() const { return _blend; }
    void setBlend(Blend blend);
    const std::shared_ptr<Filter>& filter() const;
    void setFilter(std::shared_ptr<Filter> filter);

    // What it covers, seen from `space`; without one, in its own coordinates.
    Rect bounds(const DisplayObject* space = nullptr) const;
    Matrix matrixTo(const DisplayObject* space) const; // none: to the root
    Point toGlobal(Point local) const;
    Point toLocal(Point global) const;

    // The topmost object at a point of its own coordinates, itself or a descendant. Touches pass through what
    // is invisible or untouchable; with `forTouch` false nothing is passed.
    virtual std::shared_ptr<DisplayObject> hitTest(Point local, bool forTouch = true);

    Container* parent() const { return _parent; }
    const DisplayObject* root() const;
    Stage* stage() const; // none while it is not on one
    void removeFromParent(bool dispose = false);

    // Gives back what it holds; afterwards it hears no touches. May be called twice.
    virtual void dispose();
    bool disposed() const { return _disposed; }

    // Called by the painter, and by leaves that draw others.
    virtual void draw(Painter& painter) = 0;
    virtual Rect ownBounds() const = 0;

    // Ends the bubbling of the touch that is being told.
    void stopTouch();

protected:
    friend class Container;
    friend class Filter;
    friend class Painter;
    friend class Stage;

    // The picture of this object changed, not its place.
    void changed();
    // Its place or its opacity changed, and its picture is the same.
    void moved() {
        // Whoever waits to be shown anew has said so already.
        if (!_moved)
            tellMoved();
    }
    void tellMoved();
    virtual void tellStage(Event<> event);
    // What it covers after `matrix`.
    virtual Rect boundsBy(const Matrix& matrix) const { return matrix.map(ownBounds()); }
    // True for what has a fragment program of its own. A colour filter above needs a picture of it first.
    virtual bool paintsItself() const { return false; }

private:
    struct Effects;
    Effects& effects();
    void dropEffects();
    void tellParents();
    void place(float& part, float value) {
        if (part == value)
            return;
        part = value;
        moved();
    }
    void turn(float& part, float value);
    void updateSides();

    float _x = 0, _y = 0, _pivotX = 0, _pivotY = 0, _scaleX = 1, _scaleY = 1, _skewX = 0, _skewY = 0;
    float _rotation = 0, _alpha = 1;
    Point _right{1, 0}, _down{0, 1}; // where its sides point, from rotation and skew
    bool _visible = true, _touchable = true, _pressable = false, _disposed = false;
    Blend _blend = Blend::NORMAL;
    // What the painter has not shown yet: a new picture, a new place, or either of them further down.
    bool _changed = true, _moved = true, _changedBelow = true;
    uint32_t _drawnAt = 0, _drawnCorners = 0; // its part of the last frame, counted from its parent's
    Container* _parent = nullptr;
    std::unique_ptr<Effects> _effects;
    std::string _name;
};
