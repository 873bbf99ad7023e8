// The pointing hand of a lesson. It beckons beside a thing to touch, or walks from gem to gem to show a move.
#pragma once

#include "game/tutorial/FreePlaces.h"
#include "platform/display/Image.h"

class HelpArrow {
public:
    // As large as `size`, above the game and below the curtain between screens.
    HelpArrow(std::shared_ptr<Texture> picture, float size);
    ~HelpArrow();
    HelpArrow(const HelpArrow&) = delete;

    // From the side on which it hides least.
    void pointAt(const Rect& thing, const FreePlaces& places);
    // Walks along the places, round and round. At a single place it only points.
    void setPath(std::vector<Point> path);
    // Points at the first place, and at the next one after each `nextPoint`. After the last it is hidden.
    void setPoints(std::vector<Point> points);
    void nextPoint();

    const Rect& area() const { return _area; } // all that it covers while it moves

    bool visible() const { return _image->visible(); }
    void setVisible(bool isVisible);

private:
    enum class Mode { POINTING, WALKING, POINT_BY_POINT };

    float length() const;
    Rect areaAt(Point tip, float rotation, float way) const;
    void place(Point tip, float rotation);
    void pointAtFirstPlace();
    void beckon(float share, double seconds);
    void pulse();
    void glide();

    std::shared_ptr<Image> _image;
    float _scale;
    Rect _area;
    std::vector<Point> _path; // where it is, and where it goes next
    Point _start;
    Mode _mode = Mode::POINTING;
};
