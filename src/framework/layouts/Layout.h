// A part of a screen as its drawing tells it, with the parts inside it. Lengths are pixels of the design.
#pragma once

#include "platform/basics/Geometry.h"
#include "platform/display/Filter.h"
#include "platform/text/Text.h"

#include <memory>
#include <nlohmann/json_fwd.hpp>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct Layout {
    struct Glow {
        Color color = 0;
        float alpha = 1, blurX = 0, blurY = 0;
        std::optional<float> strength; // makes it denser or thinner
        std::optional<Point> offset;   // of a shadow
        int quality = 1;               // how many times it is blurred
        Filter::Overlap overlap;
    };
    struct Words {
        TextStyle style;
        std::vector<Glow> filters;
    };

    std::string name; // also of the picture it shows
    Point at;         // its place in the part around it, both sides being 1
    float width = 0, height = 0;
    float rotation = 0; // of words and empty places only
    std::optional<Matrix> matrix;
    bool isEmptyPlace = false; // code puts something here
    bool isFlatten = false, isSmooth = true;
    float uniqueScale = 0; // instead of the device's quality; 0 for none
    std::optional<Words> words;
    std::vector<Layout> parts; // the first at the back

    // None where anything is wrong, with one line in the log.
    static std::shared_ptr<const Layout> fromJson(const nlohmann::json& json, std::string_view fileName);
    float quality() const; // pixels of the art for one of the design
};
