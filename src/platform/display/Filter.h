// What changes the picture of a whole branch after it is drawn.
#pragma once

#include "platform/basics/Geometry.h"

#include <array>
#include <memory>
#include <vector>

class DisplayObject;
struct Ink;

class Filter {
public:
    // Four rows of five: red, green, blue, alpha and a constant (0 to 255) make each channel.
    using ColorMatrix = std::array<float, 20>;
    enum class Kind { COLORS, BLUR, GLOW, SHADOW };
    // How a glow or a shadow meets the picture that it comes from.
    struct Overlap {
        bool inner = false;      // it lies inside the picture's outline instead of around it
        bool knockout = false;   // the picture is cut out of it
        bool hideObject = false; // the picture is left out
        bool operator==(const Overlap&) const = default;
    };

    static std::shared_ptr<Filter> colors(const ColorMatrix& matrix = IDENTITY);
    // `x` and `y` are how far it reaches, in points.
    static std::shared_ptr<Filter> blur(float x, float y);
    static std::shared_ptr<Filter> glow(Color color, float alpha, float blur);
    static std::shared_ptr<Filter> dropShadow(float distance, float angle, Color color, float alpha,
                                              float blur);

    // From -1 to 1 each; 0 changes nothing. Applied one after the other to a colour filter.
    Filter& adjustSaturation(float amount);
    Filter& adjustContrast(float amount);
    Filter& adjustBrightness(float amount);

    Kind kind() const { return _kind; }
    const ColorMatrix& matrix() const { return _matrix; }
    float blurX() const { return _blurX; }
    float blurY() const { return _blurY; }
    void setBlur(float x, float y);
    Color color() const { return _color; }
    float alpha() const { return _alpha; }
    Point offset() const { return _offset; }
    Overlap overlap() const { return _overlap; }
    void setOverlap(Overlap overlap);

    // For the painter: colours that need no picture of the branch, since they leave its opacity alone.
    bool paintsDirectly() const;
    const std::shared_ptr<const Ink>& ink() const;

private:
    friend class DisplayObject;
    static constexpr ColorMatrix IDENTITY{1, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 1, 0};

    Filter& concatenate(const ColorMatrix& matrix);
    void changed();

    Kind _kind = Kind::COLORS;
    ColorMatrix _matrix = IDENTITY;
    float _blurX = 0, _blurY = 0, _alpha = 1;
    Color _color = 0;
    Point _offset;
    Overlap _overlap;
    mutable std::shared_ptr<const Ink> _ink;
    std::vector<DisplayObject*> _users; // drawn anew when it changes
};
