/*
 * Draws a box of text as quads with pictures of its letters, made for the size they have on the
 * screen. The setters drop what no longer fits: the layout when places may change, or just the
 * quads by setting `_scale` to 0. draw() chooses a scale, lets setLetters() fill `_batches` if
 * they were made for another, and paints them. resting() decides whether letters must be exact or
 * may be stretched.
 */
#include "platform/text/Text.h"

#include "platform/display/Painter.h"
#include "platform/display/Stage.h"
#include "platform/text/GlyphAtlas.h"
#include "platform/text/TextLayout.h"

#include <cmath>

namespace {

constexpr float UNREADABLE = 2; // pixels; smaller letters are not drawn
constexpr float LARGEST = 240;  // pixels; larger letters are stretched from this size
constexpr float SMALL = 32;     // pixels; in smaller letters a quarter of a pixel between two can be seen
constexpr double REST = 0.1;    // seconds without a move

float rounded(float value, float steps) {
    return std::round(value * steps) / steps;
}

}

Text::Text(float width, float height, std::string text, TextStyle style)
    : _width(width),
      _height(height),
      _text(std::move(text)),
      _style(std::move(style)) {}

Text::~Text() = default;

void Text::setText(std::string text) {
    if (text == _text)
        return;
    _text = std::move(text);
    layOutAnew();
}

void Text::setStyle(TextStyle style) {
    if (style == _style)
        return;
    _style = std::move(style);
    layOutAnew();
}

void Text::setColor(Color color) {
    if (color == _style.color)
        return;
    // The layout stays, since places do not depend on the colour; the quads carry it in their
    // corners and must be made anew.
    _style.color = color;
    _scale = 0;
    changed();
}

void Text::resize(float width, float height) {
    if (width == _width && height == _height)
        return;
    _width = width;
    _height = height;
    layOutAnew();
}

void Text::setGlow(Color color, float alpha, float size) {
    _glow = {color, alpha, size, {}};
    _scale = 0;
    changed();
}

void Text::setShadow(Color color, float alpha, Point offset) {
    _shadow = {color, alpha, 0, offset};
    _scale = 0;
    changed();
}

void Text::layOutAnew() {
    _layout.reset();
    _scale = 0;
    changed();
}

const TextLayout& Text::layout() const {
    if (!_layout)
        _layout = std::make_unique<TextLayout>(_text, _style, _width, _height);
    return *_layout;
}

Rect Text::textBounds() const {
    return layout().bounds;
}

Rect Text::caret(int character) const {
    return layout().caret(character);
}

int Text::characterAt(Point place) const {
    return layout().characterAt(place);
}

void Text::draw(Painter& painter) {
    const Matrix& matrix = painter.matrix();
    float scale = painter.scale();
    bool rests = resting(matrix);

    // While it moves, its letters are stretched a little rather than cut anew for every frame. What is still
    // small will most likely grow to the size of everything else.
    if (!rests) {
        scale = std::max(scale, 1.0f);
        // Letters made for scale 2 serve from just above 1 to just below 2.6. A `_scale` of 0
        // fails the first test, so dropped letters are made anew even on the way.
        if (scale < _scale * 1.3f && scale > _scale * 0.5f)
            scale = _scale;
    }
    // At rest an upright text stands on whole pixels.
    Point shift;
    if (rests && matrix.b == 0 && matrix.c == 0 && matrix.a == matrix.d && matrix.a > 0)
        shift = {(std::round(matrix.tx) - matrix.tx) / scale, (std::round(matrix.ty) - matrix.ty) / scale};
    if (scale != _scale || (rests && shift != _shift))
        setLetters(scale, shift);
    for (const Batch& batch : _batches)
        painter.quads(batch.texture.get(), batch.corners);
}

// True unless it is on its way; when it has come to rest it is drawn once more, as sharp as can be.
bool Text::resting(const Matrix& matrix) {
    bool moves = _matrix && *_matrix != matrix;
    _matrix = matrix;
    Stage* stage = this->stage();
    if (!moves || !stage)
        return true;
    _movedAt = stage->clock().now();
    if (_movedAt >= _nextLook)
        waitForRest(stage->clock());
    return false;
}

// Looks again after each REST until the last move lies that far back, then asks for another
// drawing, which finds the matrix unchanged. `_nextLook` keeps the drawings in between from
// starting timers of their own.
void Text::waitForRest(Clock& clock) {
    _nextLook = clock.now() + REST;
    clock.call(REST, _alive.guard([this, &clock] {
        if (clock.now() < _movedAt + REST)
            waitForRest(clock);
        else
            changed();
    }));
}

void Text::setLetters(float scale, Point shift) {
    // Both are set before addLetters() reads them, and before the early return, so that unreadable
    // letters are not tried again at the same scale.
    _scale = scale;
    _shift = shift;
    _batches.clear();
    if (layout().size * scale < UNREADABLE)
        return;
    if (_glow.alpha > 0)
        addLetters(GlyphLayer::GLOW, &_glow);
    if (_shadow.alpha > 0)
        addLetters(GlyphLayer::RIM, &_shadow);
    addLetters(GlyphLayer::RIM, nullptr);
    addLetters(GlyphLayer::FACE, nullptr);
    GlyphAtlas::shared().upload();
}

void Text::addLetters(GlyphLayer layer, const Under* under) {
    GlyphLook look{layer, _style.bold, rounded(std::min(layout().size * _scale, LARGEST), 4)};
    // Size 24 at scale 1.5 gives letters of 36 pixels, each pixel covering 1 / 1.5 points. Size
    // 200 at scale 2 would need 400 pixels but gets 240, so each is stretched over 200 / 240
    // points instead of 0.5.
    float unit = look.size < LARGEST ? 1 / _scale : layout().size / look.size; // points that a pixel covers
    if (under)
        look.reach = under->size / unit;
    for (const TextLayout::Glyph& glyph : layout().glyphs) {
        const Font& font = *glyph.letter.font;
        if (layer == GlyphLayer::RIM && !under && font.rim.width <= 0)
            continue;
        float x = rounded(glyph.place.x / unit, look.size < SMALL ? 4 : 1),
              y = std::round(glyph.place.y / unit);
        // Whole pixels go into the origin, the rest into the picture: in small letters 10.3
        // becomes 10.25, cut with a shift of 0.25 and placed at 10.
        look.shift = x - std::floor(x);
        GlyphPicture picture = font.picture(glyph.letter.glyph, look);
        if (!picture.texture)
            continue;

        Point origin = Point(std::floor(x), y) * unit + _shift;
        Color color = _style.color;
        float alpha = 1;
        if (under) {
            origin = origin + under->offset;
            color = under->color;
            alpha = under->alpha;
        } else if (layer == GlyphLayer::RIM) {
            color = font.rim.color;
        }
        // Earlier batches with the same texture are not reused, or a letter could slip beneath a
        // layer that it has to cover.
        if (_batches.empty() || _batches.back().texture != picture.texture)
            _batches.push_back({picture.texture, {}});
        for (int corner = 0; corner < 4; ++corner) {
            const Rect& place = picture.place;
            Point inPixels(corner % 2 ? place.right() : place.x, corner / 2 ? place.bottom() : place.y);
            _batches.back().corners.push_back(
                {origin + inPixels * unit, picture.corners[corner], color, alpha});
        }
    }
}
