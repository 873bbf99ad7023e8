// A convex shape of one colour, for tools that can't wait for a pack with pictures.
#pragma once

#include "platform/display/DisplayObject.h"

#include <vector>

class FlatShape : public DisplayObject {
public:
    FlatShape(const std::vector<Point>& outline, Color color);
    static std::shared_ptr<FlatShape> rectangle(float width, float height, float cornerRadius, Color color);
    static std::shared_ptr<FlatShape> line(Point from, Point to, float thickness, Color color);

    void setColor(Color color);

    void draw(Painter& painter) override;
    Rect ownBounds() const override { return _bounds; }

private:
    std::vector<Vertex> _corners;
    std::vector<uint16_t> _triangles;
    Rect _bounds;
};
