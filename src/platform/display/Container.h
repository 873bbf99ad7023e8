// An object that holds others, the first at the back.
#pragma once

#include "platform/display/DisplayObject.h"

#include <optional>
#include <span>
#include <string_view>

class Recording;

class Container : public DisplayObject {
public:
    Container() = default;
    ~Container() override;

    // Puts the child on top, also when it is here already. A child of another container moves over.
    void add(std::shared_ptr<DisplayObject> child);
    void insert(std::shared_ptr<DisplayObject> child, int index);
    // True when it was here.
    bool remove(const DisplayObject* child, bool dispose = false);
    void removeAll(bool dispose = false);

    int count() const { return static_cast<int>(_children.size()); }
    const std::shared_ptr<DisplayObject>& at(int index) const { return _children.at(index); }
    std::span<const std::shared_ptr<DisplayObject>> children() const { return _children; }
    int indexOf(const DisplayObject* child) const; // -1 where it is not here
    std::shared_ptr<DisplayObject> find(std::string_view name) const;

    // Only what lies inside this rectangle, in own coordinates, is drawn and touched.
    const std::optional<Rect>& clip() const { return _clip; }
    void setClip(std::optional<Rect> clip);

    // Draws the whole branch as it is now in one static batch, until it is unflattened.
    void flatten();
    void unflatten();

    std::shared_ptr<DisplayObject> hitTest(Point local, bool forTouch = true) override;
    void dispose() override;
    void draw(Painter& painter) override;
    Rect ownBounds() const override;

protected:
    void tellStage(Event<> event) override;
    Rect boundsBy(const Matrix& matrix) const override;

private:
    void record();

    std::vector<std::shared_ptr<DisplayObject>> _children;
    std::optional<Rect> _clip;
    bool _flattened = false;
    unsigned _flatContext = 0;
    std::shared_ptr<Recording> _flat;
};
