/*
 * Builds filters and keeps what the painter needs to apply them. Colour adjustments are multiplied
 * into one matrix of four rows by five, so any number of them costs one pass. Each later change
 * goes through changed(), which drops the prepared ink and marks the objects that use the filter;
 * ink() makes a new one when it is next asked for.
 */
#include "platform/display/Filter.h"

#include "platform/display/DisplayObject.h"
#include "platform/display/Gpu.h"

namespace {

// They add up to 1, so a grey keeps its brightness when weighed with them.
constexpr float RED = 0.299f, GREEN = 0.587f, BLUE = 0.114f; // how bright each looks

// Colours arrive multiplied by their opacity, and the matrix is meant for plain ones: (0.5, 0, 0,
// 0.5) is taken as (1, 0, 0, 0.5) and multiplied again at the end. The test for 0 avoids a
// division by nothing. The first four values are the rows, the fifth holds the constants.
const char* const COLORS = R"(
vec4 paint(vec2 place, vec4 color) {
    vec4 texel = (fragmentSlot == 255u ? vec4(1) : first(place)) * color;
    vec4 plain = vec4(texel.a > 0.0 ? texel.rgb / texel.a : vec3(0), texel.a);
    plain = clamp(vec4(dot(plain, values[0]), dot(plain, values[1]), dot(plain, values[2]), dot(plain, values[3])) +
                  values[4], 0.0, 1.0);
    return vec4(plain.rgb * plain.a, plain.a);
}
)";

}

std::shared_ptr<Filter> Filter::colors(const ColorMatrix& matrix) {
    auto filter = std::make_shared<Filter>();
    filter->_matrix = matrix;
    return filter;
}

std::shared_ptr<Filter> Filter::blur(float x, float y) {
    auto filter = std::make_shared<Filter>();
    filter->_kind = Kind::BLUR;
    filter->_blurX = std::max(0.0f, x);
    filter->_blurY = std::max(0.0f, y);
    return filter;
}

std::shared_ptr<Filter> Filter::glow(Color color, float alpha, float blur) {
    // Goes through blur() so that a negative reach becomes 0 here too.
    auto filter = Filter::blur(blur, blur);
    filter->_kind = Kind::GLOW;
    filter->_color = color;
    filter->_alpha = alpha;
    return filter;
}

std::shared_ptr<Filter> Filter::dropShadow(float distance, float angle, Color color, float alpha,
                                           float blur) {
    auto filter = glow(color, alpha, blur);
    filter->_kind = Kind::SHADOW;
    filter->_offset = {std::cos(angle) * distance, std::sin(angle) * distance};
    return filter;
}

Filter& Filter::adjustSaturation(float amount) {
    // Each row adds up to 1, so greys stay. At -1 `keep` is 0 and the three rows are equal, which
    // leaves only brightness; at 0 the matrix changes nothing.
    float keep = amount + 1, red = RED * -amount, green = GREEN * -amount, blue = BLUE * -amount;
    return concatenate(
        {red + keep, green, blue, 0, 0, red, green + keep, blue, 0, 0, red, green, blue + keep, 0,
         0,          0,     0,    0, 1, 0});
}

Filter& Filter::adjustContrast(float amount) {
    // The shift holds 128 in place: 0.5 gives keep 1.5 and shift -64, so 128 stays 128 and 200
    // becomes 236.
    float keep = amount + 1, shift = 128 * (1 - keep);
    return concatenate({keep, 0, 0, 0, shift, 0, keep, 0, 0, shift, 0, 0, keep, 0, shift, 0, 0, 0, 1, 0});
}

Filter& Filter::adjustBrightness(float amount) {
    float more = amount * 255;
    return concatenate({1, 0, 0, 0, more, 0, 1, 0, 0, more, 0, 0, 1, 0, more, 0, 0, 0, 1, 0});
}

// First what it did before, then `matrix`.
Filter& Filter::concatenate(const ColorMatrix& matrix) {
    ColorMatrix sum{};
    for (int row = 0; row < 4; row++)
        for (int column = 0; column < 5; column++) {
            // The constant column acts as if a fifth row 0 0 0 0 1 stood below. Brightness 0.2 and
            // then contrast 0.5 gives -64 + 1.5 * 51 = 12.5; the other way round it gives 51 - 64
            // = -13, so order counts.
            float value = column == 4 ? matrix[row * 5 + 4] : 0;
            for (int i = 0; i < 4; i++)
                value += matrix[row * 5 + i] * _matrix[i * 5 + column];
            sum[row * 5 + column] = value;
        }
    // Stored only now, because the loops still read the old matrix.
    _matrix = sum;
    changed();
    return *this;
}

void Filter::setBlur(float x, float y) {
    _blurX = std::max(0.0f, x);
    _blurY = std::max(0.0f, y);
    changed();
}

void Filter::setOverlap(Overlap overlap) {
    _overlap = overlap;
    changed();
}

void Filter::changed() {
    _ink = nullptr;
    for (DisplayObject* user : _users)
        user->changed();
}

bool Filter::paintsDirectly() const {
    bool alphaStays = true;
    // The fourth row makes the opacity. The three adjustments leave it exactly as it was, so a
    // filter made of them alone passes.
    for (int i = 0; i < 5; i++)
        alphaStays = alphaStays && _matrix[15 + i] == IDENTITY[15 + i];
    return _kind == Kind::COLORS && alphaStays;
}

const std::shared_ptr<const Ink>& Filter::ink() const {
    if (_ink)
        return _ink;
    // A new object each time, so an ink handed out earlier keeps its numbers.
    auto ink = std::make_shared<Ink>();
    ink->program = COLORS;
    for (int row = 0; row < 4; row++) {
        std::copy_n(&_matrix[row * 5], 4, &ink->numbers[row * 4]);
        // Constants count to 255 and the program's colours to 1, so 51 becomes 0.2.
        ink->numbers[16 + row] = _matrix[row * 5 + 4] / 255;
    }
    return _ink = ink;
}
