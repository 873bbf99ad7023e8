// Of which pictures a gem is made.
#pragma once

#include "match3/board/gems/BaseGemModel.h"
#include "platform/basics/Geometry.h"

#include <string>
#include <vector>

struct GemLook {
    struct Part {
        std::string picture;
        Point place{}; // of its middle, seen from the gem's
        float scale = 1;
        float turn = 0; // radians
    };
    struct Number {
        int value;
        Point place;
        float size;          // of the letters
        bool onDisc = false; // else they need a rim to stand out
    };
    std::vector<Part> parts; // the lowest first
    std::vector<Number> numbers;
    std::string puppet, skin; // what moves in place of the parts, where the packs have it

    // As if the gem were of this subtype.
    static GemLook of(const BaseGemModel& gem, int subType);
    // The sheets of a patch, the lowest first.
    static std::string sheetOfPatch(int layer) { return "entity_11_" + std::to_string(layer); }
};
