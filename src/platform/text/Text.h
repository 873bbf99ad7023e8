// Words on the stage, sharp at every scale.
#pragma once

#include "platform/basics/Bytes.h"
#include "platform/display/DisplayObject.h"

#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

class Clock;
class TextLayout;
class Texture;
enum class GlyphLayer : uint8_t;

enum class AlignX : uint8_t { LEFT, CENTER, RIGHT };
enum class AlignY : uint8_t { TOP, CENTER, BOTTOM };

// Faces are registered once under the names that texts use.
namespace fonts {

// The rim belongs to the face: `rim` is its width as a part of the size, drawn under the letters.
struct Rim {
    float width = 0;
    Color color = 0;
};

// True when the bytes are a sound vector font (TTF, OTF).
bool registerFace(std::string_view name, Bytes bytes, Rim rim = {});
// A picture with the glyphs and its description (XML of the usual bitmap font form).
bool registerBitmapFont(std::string_view name, std::shared_ptr<Texture> picture, std::string_view xml);
void registerAlias(std::string_view name, std::string_view of);
bool known(std::string_view name);

}

struct TextStyle {
    std::string font;
    float size = 24;
    Color color = 0;
    bool bold = false;
    AlignX alignX = AlignX::CENTER;
    AlignY alignY = AlignY::CENTER;
    float leading = 0;  // added between lines
    bool wrap = true;   // break lines between words
    bool shrink = true; // smaller letters before anything is cut off
    bool operator==(const TextStyle&) const = default;
};

// A box with text in it.
class Text : public DisplayObject {
public:
    Text(float width, float height, std::string text, TextStyle style);
    ~Text() override;

    const std::string& text() const { return _text; }
    void setText(std::string text);
    const TextStyle& style() const { return _style; }
    void setStyle(TextStyle style);
    void setColor(Color color);
    float boxWidth() const { return _width; }
    float boxHeight() const { return _height; }
    void resize(float width, float height);

    Rect textBounds() const; // of the lines, in own coordinates

    // Where a caret stands before a character, as a rectangle without width; and the way back.
    Rect caret(int character) const;
    int characterAt(Point place) const;

    // Cheap: they are drawn with the letters, without a filter. A glow reaches `size` points beyond them.
    void setGlow(Color color, float alpha, float size);
    void setShadow(Color color, float alpha, Point offset);

    void draw(Painter& painter) override;
    Rect ownBounds() const override { return {0, 0, _width, _height}; }

private:
    struct Under {
        Color color = 0;
        float alpha = 0;
        float size = 0;
        Point offset;
    };
    // Letters that lie on one texture, ready to be drawn.
    struct Batch {
        std::shared_ptr<Texture> texture;
        std::vector<Vertex> corners;
    };

    const TextLayout& layout() const;
    void layOutAnew();
    bool resting(const Matrix& matrix);
    void waitForRest(Clock& clock);
    void setLetters(float scale, Point shift);
    void addLetters(GlyphLayer layer, const Under* under);

    float _width, _height;
    std::string _text;
    TextStyle _style;
    Under _glow, _shadow;
    mutable std::unique_ptr<TextLayout> _layout; // made when it is needed

    std::vector<Batch> _batches;
    float _scale = 0; // what they were made for; 0 when they must be made anew
    Point _shift;
    std::optional<Matrix> _matrix;      // of the last time it was drawn
    double _movedAt = 0, _nextLook = 0; // whether it has come to rest
    Alive _alive;
};
