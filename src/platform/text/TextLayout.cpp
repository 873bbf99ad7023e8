#include "platform/text/TextLayout.h"

#include "platform/basics/Utf8.h"

#include <algorithm>

// What is never parted. Lengths are parts of the size.
struct TextLayout::Word {
    int firstLetter, endLetter;
    float width = 0, space = 0; // without and of the spaces at its end
    bool startsLine = false;    // because the text says so
    int firstCharacter = 0;
};

namespace {

using Word = TextLayout::Word;

constexpr float DESCENT = 0.25f;  // what hangs below the last baseline, as a part of the size
constexpr float STEP = 0.96f;     // texts that shrink do it in common steps, to share their letters
constexpr float SMALLEST = 0.25f; // below this part of the wanted size nobody could read it

constexpr float TOLERANCE = 1.001f;
constexpr float ENDLESS = 1e9f;

float room(float width, float size) {
    return width > 0 ? width / size * TOLERANCE : ENDLESS;
}

std::u32string cleaned(std::string_view text) {
    std::u32string characters = fromUtf8(text);
    std::erase_if(characters, [](char32_t c) { return c < ' ' && c != '\n' && c != '\t'; });
    std::ranges::replace(characters, U'\t', U' ');
    return characters;
}

// Accents stay with their letter, even if another face would draw them nicer.
bool isAccent(char32_t character) {
    return character >= 0x300 && character < 0x370;
}

std::vector<Letter> shaped(const std::u32string& text, const Font* font, bool bold) {
    std::vector<Letter> letters;
    letters.reserve(text.size());
    int end = static_cast<int>(text.size());
    for (int first = 0, next; first < end; first = next) {
        next = first + 1;
        if (text[first] == '\n')
            continue;
        const Font* face = fonts::withCharacter(font, text[first]);
        while (next < end && text[next] != '\n' &&
               (isAccent(text[next]) || fonts::withCharacter(font, text[next]) == face))
            ++next;
        face->shape(text, first, next, bold, letters);
    }
    return letters;
}

// Whether it belongs to a script such as Arabic or Hebrew, which is read from right to left.
bool isLeftward(char32_t character) {
    return (character >= 0x590 && character < 0x900) || (character >= 0xFB1D && character < 0xFE00) ||
           (character >= 0xFE70 && character < 0xFF00);
}

// The pen goes to the right, so it has to begin with the last letter of what is read to the left.
void turnLeftwardParts(std::span<Letter> line, const std::u32string& text) {
    const auto isTurned = [&](const Letter& letter) { return isLeftward(text[letter.character]); };
    const auto isSpace = [&](const Letter& letter) { return text[letter.character] == ' '; };
    for (auto first = std::ranges::find_if(line, isTurned); first != line.end();) {
        auto end = first;
        for (auto at = first; at != line.end() && (isTurned(*at) || isSpace(*at)); ++at)
            if (isTurned(*at))
                end = at + 1;
        std::for_each(first, end, [](Letter& letter) { letter.isLeftward = true; });
        std::reverse(first, end);
        first = std::find_if(end, line.end(), isTurned);
        // The caret never stands at spaces at the end, or it would jump to the right until the next letter.
        if (std::all_of(end, line.end(), isSpace))
            std::for_each(end, line.end(), [](Letter& space) { space.character = -1; });
    }
}

// "Märchen-Theater" has two lines to stand on; "-5" has not, and "touche-les" is one word.
bool mayBreakAfter(const std::u32string& text, int at) {
    constexpr size_t LONGEST_ENDING = 4;
    if (text[at] == ' ')
        return true;
    if ((text[at] != '-' && text[at] != 0x2013) || at == 0 || text[at - 1] == ' ' || text[at - 1] == '\n')
        return false;
    return std::min(text.find_first_of(U" \n", at), text.size()) - at - 1 > LONGEST_ENDING;
}

std::vector<Word> words(const std::u32string& text, const std::vector<Letter>& letters, bool wrap) {
    std::vector<Word> words{{0, 0}};
    int at = 0;
    for (int character = 0; character < static_cast<int>(text.size()); ++character) {
        if (text[character] == '\n') {
            words.push_back({at, at, 0, 0, true, character + 1});
            continue;
        }
        Word* word = &words.back();
        bool parted = wrap && character > word->firstCharacter && text[character] != ' ' &&
                      mayBreakAfter(text, character - 1);
        if (parted)
            word = &words.emplace_back(Word{at, at, 0, 0, false, character});
        for (; at < static_cast<int>(letters.size()) && letters[at].character <= character; ++at) {
            if (text[character] == ' ') {
                word->space += letters[at].advance;
            } else {
                word->width += word->space + letters[at].advance;
                word->space = 0;
            }
            word->endLetter = at + 1;
        }
    }
    return words;
}

// A word that no line has room for is parted between its letters.
std::vector<Word> withoutLongWords(const std::vector<Word>& words, const std::vector<Letter>& letters,
                                   float room) {
    std::vector<Word> parts;
    for (const Word& word : words) {
        parts.push_back(word);
        if (word.width <= room)
            continue;
        Word* part = &parts.back();
        part->width = part->space = 0;
        for (int at = word.firstLetter; at < word.endLetter; ++at) {
            if (part->width + letters[at].advance > room && at > part->firstLetter) {
                part->endLetter = at;
                part = &parts.emplace_back(Word{at, at, 0, 0, false, letters[at].character});
            }
            part->width += letters[at].advance;
        }
        part->endLetter = word.endLetter;
        part->width -= word.space;
        part->space = word.space;
    }
    return parts;
}

// Puts as many words on each line as there is room for. Returns the first word of each line.
void breakLines(std::span<const Word> words, float room, std::vector<int>& lines) {
    lines.clear();
    float used = 0;
    for (int at = 0; at < static_cast<int>(words.size()); ++at) {
        const Word& word = words[at];
        if (at == 0 || word.startsLine || used + word.width > room) {
            lines.push_back(at);
            used = 0;
        }
        used += word.width + word.space;
    }
}

// Centred lines share their words evenly, so that no last word stands alone.
void balance(std::span<const Word> words, float room, std::vector<int>& lines) {
    size_t count = lines.size();
    float narrow = 0;
    for (int step = 0; count > 1 && step < 8; ++step) {
        float middle = (narrow + room) / 2;
        breakLines(words, middle, lines);
        (lines.size() > count ? narrow : room) = middle;
    }
    breakLines(words, room, lines);
}

}

TextLayout::TextLayout(std::string_view text, const TextStyle& style, float width, float height)
    : size(style.size) {
    const Font* font = fonts::find(style.font);
    if (!font || !(size > 0))
        return;
    _lineHeight = font->lineHeight;
    _capHeight = font->capHeight;
    std::u32string characters = cleaned(text);
    _endCharacter = static_cast<int>(characters.size());
    std::vector<Letter> letters = shaped(characters, font, style.bold);
    std::vector<Word> words = ::words(characters, letters, style.wrap);
    std::vector<int> starts;
    size = fit(words, style, width, height, starts);

    // What had to shrink for a second line looks better on one, if that costs little.
    if (size < style.size && starts.size() > 1 && style.wrap) {
        std::vector<Word> unbroken = ::words(characters, letters, false);
        float unbrokenSize = fit(unbroken, style, width, height, starts);
        if (unbrokenSize >= size * 0.8f) {
            words = std::move(unbroken);
            size = unbrokenSize;
        }
    }
    if (style.wrap)
        words = withoutLongWords(words, letters, room(width, size));
    breakLines(words, room(width, size), starts);
    if (style.alignX == AlignX::CENTER)
        balance(words, room(width, size), starts);

    glyphs.reserve(letters.size());
    lines.reserve(starts.size());
    for (size_t index = 0; index < starts.size(); ++index) {
        size_t end = index + 1 < starts.size() ? starts[index + 1] : words.size();
        const std::span line = std::span(words).subspan(starts[index], end - starts[index]);
        const int first = line.front().firstLetter, last = line.back().endLetter;
        turnLeftwardParts(std::span(letters).subspan(first, last - first), characters);
        addLine(line, letters);
    }
    align(style, width, height);
}

float TextLayout::step(const TextStyle& style, float size) const {
    return (_lineHeight + style.leading / style.size) * size;
}

// The largest size, from the wanted one down, at which the words have room. Everything is measured in parts
// of the size, so trying one costs next to nothing.
float TextLayout::fit(std::span<const Word> words, const TextStyle& style, float width, float height,
                      std::vector<int>& starts) const {
    float longest = std::ranges::max(words, {}, &Word::width).width;
    float size = style.size;
    for (; style.shrink && size > style.size * SMALLEST; size *= STEP) {
        breakLines(words, room(width, size), starts);
        float between = step(style, size) * static_cast<float>(starts.size() - 1);
        bool highEnough = height <= 0 || between + (_capHeight + DESCENT) * size <= height * TOLERANCE;
        if (highEnough && longest <= room(width, size))
            break;
    }
    return size;
}

// Its letters stand on the baseline from x = 0 on, until the lines are aligned.
void TextLayout::addLine(std::span<const Word> words, std::span<const Letter> letters) {
    Line line{words.front().firstCharacter, words.front().firstLetter, words.back().endLetter};
    float pen = 0;
    for (int at = line.firstGlyph; at < line.endGlyph; ++at) {
        glyphs.push_back({letters[at], Point(pen, 0) + letters[at].offset * size});
        pen += letters[at].advance * size;
    }
    line.width = pen - words.back().space * size;
    lines.push_back(line);
}

void TextLayout::align(const TextStyle& style, float width, float height) {
    float step = this->step(style, size);
    auto share = [](auto align) { return static_cast<float>(align) / 2; };
    float widest = std::ranges::max(lines, {}, &Line::width).width;
    float blockHeight = _lineHeight * size + step * static_cast<float>(lines.size() - 1);
    float boxWidth = width > 0 ? width : widest, boxHeight = height > 0 ? height : blockHeight;
    float top = (boxHeight - blockHeight) * share(style.alignY);

    // Capitals stand in the middle of their line: so a word stands in the middle of its button.
    float baseline = top + (_lineHeight + _capHeight) / 2 * size;
    for (Line& line : lines) {
        line.x = (boxWidth - line.width) * share(style.alignX);
        line.baseline = baseline;
        for (int at = line.firstGlyph; at < line.endGlyph; ++at)
            glyphs[at].place = glyphs[at].place + Point(line.x, baseline);
        baseline += step;
    }
    bounds = {(boxWidth - widest) * share(style.alignX), top, widest, blockHeight};
}

Rect TextLayout::caret(int character) const {
    if (lines.empty())
        return {};
    auto after = std::ranges::upper_bound(lines, character, {}, &Line::firstCharacter);
    const Line& line = after == lines.begin() ? lines.front() : after[-1];
    // The caret stands before the letter that is read next, or else behind the last one. Several glyphs may
    // make one letter: an accent and what it stands on, or the parts of a flag.
    float x = line.x;
    int nearest = -1;
    for (int index = line.firstGlyph; index < line.endGlyph; ++index) {
        const auto& [letter, place] = glyphs[index];
        const int at = letter.character;
        const bool isNearer = nearest < character ? at > nearest : at >= character && at < nearest;
        const bool isAtRight = (at < character) != letter.isLeftward;
        const float edge = place.x + ((isAtRight ? letter.advance : 0) - letter.offset.x) * size;
        if (isNearer || (at == nearest && (isAtRight ? edge > x : edge < x)))
            x = edge;
        if (isNearer)
            nearest = at;
    }
    float height = _lineHeight * size;
    return {x, line.baseline - (_lineHeight + _capHeight) / 2 * size, 0, height};
}

int TextLayout::characterAt(Point place) const {
    if (lines.empty())
        return 0;
    auto below = [&](const Line& line) {
        return line.baseline + (_lineHeight - _capHeight) / 2 * size > place.y;
    };
    auto line = std::ranges::find_if(lines, below);
    if (line == lines.end())
        --line;
    const int last = line + 1 == lines.end() ? _endCharacter : line[1].firstCharacter - 1;
    const auto distance = [&](int character) { return std::abs(caret(character).x - place.x); };
    // Where several characters are written as one letter, the caret goes behind them all.
    int nearest = line->firstCharacter;
    for (int character = nearest; character <= last; ++character)
        if (distance(character) <= distance(nearest))
            nearest = character;
    return nearest;
}
