// What changes the picture of a whole branch after it is drawn.
#pragma once

#include "platform/Geometry.h"

#include <array>
#include <memory>

class Filter {
public:
    // Four rows of five: red, green, blue, alpha and a constant (0 to 255) make each channel.
    using ColorMatrix = std::array<float, 20>;

    static std::shared_ptr<Filter> colors(const ColorMatrix& matrix);
    static std::shared_ptr<Filter> blur(float x, float y);
    static std::shared_ptr<Filter> glow(Color color, float alpha, float blur);
    static std::shared_ptr<Filter> dropShadow(float distance, float angle, Color color, float alpha,
                                              float blur);

    // From -1 to 1 each; 0 changes nothing. Applied one after the other to a colour filter.
    Filter& adjustSaturation(float amount);
    Filter& adjustContrast(float amount);
    Filter& adjustBrightness(float amount);
    Filter& adjustHue(float amount);
    Filter& tint(Color color, float amount = 1);

    enum class Kind { COLORS, BLUR, GLOW, SHADOW } kind = Kind::COLORS;
    ColorMatrix matrix{1, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 1, 0};
    float blurX = 0, blurY = 0;
    Point offset;
    Color color = 0;
    float alpha = 1;
    unsigned version = 0; // grows with every change
};
