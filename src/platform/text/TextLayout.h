// Where each letter of a text stands: broken into lines, aligned, and made smaller until it fits its box.
#pragma once

#include "platform/text/Font.h"

#include <string>

class TextLayout {
public:
    struct Glyph {
        Letter letter;
        Point place; // of its origin on the baseline, in points
    };
    struct Line {
        int firstCharacter;
        int firstGlyph, endGlyph;
        float width = 0; // without the spaces at its end
        float x = 0, baseline = 0;
    };

    struct Word;

    // A box without width or height has room for everything.
    TextLayout(std::string_view text, const TextStyle& style, float width, float height);

    float size; // of the letters, after shrinking
    std::vector<Glyph> glyphs;
    std::vector<Line> lines;
    Rect bounds;

    // Where the caret stands before a character, as a rectangle without width; and the way back.
    Rect caret(int character) const;
    int characterAt(Point place) const;

private:
    void addLine(std::span<const Word> words, std::span<const Letter> letters);
    void align(const TextStyle& style, float width, float height);
    float step(const TextStyle& style, float size) const; // from line to line
    float fit(std::span<const Word> words, const TextStyle& style, float width, float height,
              std::vector<int>& starts) const;

    float _lineHeight = 0, _capHeight = 0;
    int _endCharacter = 0;
};
