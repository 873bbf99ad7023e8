// Where a lesson's hand and words hide least of what the player sees. All places are those of the layer of
// dialogs.
#pragma once

#include "platform/basics/Geometry.h"

#include <cstdint>
#include <vector>

class DisplayObject;

class FreePlaces {
public:
    // How much it matters that something stays in sight.
    enum Worth : uint8_t { NOTHING = 0, GEMS = 1, PICTURE = 4, WORDS = 16, SUBJECT = 100 };

    FreePlaces(); // the whole stage is free

    void see(const DisplayObject& part); // all pictures and words in it
    void mark(const Rect& area, Worth worth);

    float hiddenBy(const Rect& sheet) const;          // what lies outside the stage counts, too
    Point placeFor(Point size, Point neighbor) const; // the upper left corner, as close as can be

private:
    // The stage is a chequered sheet, and each square has the worth of what was marked there last.
    static constexpr float SQUARES = 60; // on its shorter side

    struct Squares {
        int left, top, right, bottom;
    };
    Squares squaresUnder(const Rect& area) const;

    float _square;
    int _columns, _rows;
    std::vector<Worth> _worths;
};
