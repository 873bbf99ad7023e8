// The arrow of a lesson. It beckons beside a thing to touch, or walks from gem to gem to show a move.
#pragma once

#include "platform/display/Image.h"

class HelpArrow {
public:
    // As large as `size` on the stage, above the game and below the curtain between screens.
    HelpArrow(std::shared_ptr<Texture> picture, float size);
    ~HelpArrow();
    HelpArrow(const HelpArrow&) = delete;

    void pointAt(const Rect& thing); // on the stage, as all places here
    // Walks round and round.
    void setPath(std::vector<Point> path);
    // Points at the first place only, and goes on to the next one when it is told to. After the last it goes.
    void setPoints(std::vector<Point> points);
    void nextPoint();

private:
    void place(Point tip, float rotation);
    void beckon();
    void pulse();
    void glide();

    std::shared_ptr<Image> _image;
    float _scale;
    std::vector<Point> _path; // where it is, and where it goes next
    Point _start;
};
