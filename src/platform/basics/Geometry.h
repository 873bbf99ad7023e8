// Points, rectangles and matrices of the flat world of the stage. y grows downwards, angles are radians.
#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>

using Color = uint32_t; // 0xRRGGBB

struct Point {
    float x = 0;
    float y = 0;

    Point operator+(Point other) const { return {x + other.x, y + other.y}; }
    Point operator-(Point other) const { return {x - other.x, y - other.y}; }
    Point operator*(float factor) const { return {x * factor, y * factor}; }
    float length() const { return std::hypot(x, y); }
    bool operator==(const Point&) const = default;
};

struct Rect {
    float x = 0;
    float y = 0;
    float width = 0;
    float height = 0;

    float right() const { return x + width; }
    float bottom() const { return y + height; }
    Point center() const { return {x + width / 2, y + height / 2}; }
    bool empty() const { return width <= 0 || height <= 0; }
    bool contains(Point point) const {
        return point.x >= x && point.y >= y && point.x < right() && point.y < bottom();
    }
    // The smallest rectangle around both; an empty one adds nothing.
    Rect united(const Rect& other) const {
        if (empty())
            return other;
        if (other.empty())
            return *this;
        float left = std::min(x, other.x), top = std::min(y, other.y);
        return {left, top, std::max(right(), other.right()) - left, std::max(bottom(), other.bottom()) - top};
    }
    Rect intersected(const Rect& other) const {
        float left = std::max(x, other.x), top = std::max(y, other.y);
        return {left, top, std::max(0.0f, std::min(right(), other.right()) - left),
                std::max(0.0f, std::min(bottom(), other.bottom()) - top)};
    }
    bool operator==(const Rect&) const = default;
};

// | a c tx |
// | b d ty |
struct Matrix {
    float a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;

    Point map(Point point) const { return {a * point.x + c * point.y + tx, b * point.x + d * point.y + ty}; }

    // First the right one, then the left one.
    Matrix operator*(const Matrix& inner) const {
        return {a * inner.a + c * inner.b,        b * inner.a + d * inner.b,
                a * inner.c + c * inner.d,        b * inner.c + d * inner.d,
                a * inner.tx + c * inner.ty + tx, b * inner.tx + d * inner.ty + ty};
    }

    float determinant() const { return a * d - b * c; }

    // A flattened matrix has no way back; its inverse sends everything to one point.
    Matrix inverse() const {
        float det = determinant();
        if (det == 0)
            return {0, 0, 0, 0, 0, 0};
        return {d / det, -b / det, -c / det, a / det, (c * ty - d * tx) / det, (b * tx - a * ty) / det};
    }

    Rect map(const Rect& rect) const {
        Point corners[] = {map(Point{rect.x, rect.y}), map(Point{rect.right(), rect.y}),
                           map(Point{rect.x, rect.bottom()}), map(Point{rect.right(), rect.bottom()})};
        float left = corners[0].x, right = left, top = corners[0].y, bottom = top;
        for (Point corner : corners) {
            left = std::min(left, corner.x);
            right = std::max(right, corner.x);
            top = std::min(top, corner.y);
            bottom = std::max(bottom, corner.y);
        }
        return {left, top, right - left, bottom - top};
    }

    bool operator==(const Matrix&) const = default;
};

// A corner of what is drawn: its place, the place in the texture (0 to 1), and a colour that multiplies it.
struct Vertex {
    Point position;
    Point texture;
    Color color = 0xffffff;
    float alpha = 1;
};
