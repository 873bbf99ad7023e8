/*
 * Converts between UTF-8 bytes and code points. Both directions share isCharacter(), which rules
 * out surrogates and values above U+10FFFF, and both put BROKEN in place of what fails.
 */
#include "platform/basics/Utf8.h"

namespace {

constexpr char32_t BROKEN = 0xFFFD;

bool isCharacter(char32_t character) {
    return character <= 0x10FFFF && (character < 0xD800 || character > 0xDFFF);
}

}

std::u32string fromUtf8(std::string_view text) {
    std::u32string characters;
    characters.reserve(text.size());
    for (size_t at = 0; at < text.size();) {
        auto lead = static_cast<unsigned char>(text[at++]);
        // Counts the bytes that follow. Leads that can't begin a character also land on 3, but
        // `sound` then stops them before another byte is read.
        int more = lead < 0x80 ? 0 : lead >= 0xC2 && lead < 0xE0 ? 1 : (lead & 0xF0) == 0xE0 ? 2 : 3;
        if (more == 0) {
            characters += lead;
            continue;
        }
        // A longer form than needed is refused: E0 80 80 would give 0, below 0x800.
        constexpr char32_t SMALLEST[] = {0, 0x80, 0x800, 0x10000};
        char32_t character = lead & (0x3F >> more);
        bool sound = lead >= 0xC2 && lead < 0xF5;
        for (int byte = 0; sound && byte < more; ++byte) {
            // A byte that doesn't continue stays unread and begins the next character: E2 82 41
            // gives U+FFFD, then "A".
            sound = at < text.size() && (text[at] & 0xC0) == 0x80;
            if (sound)
                character = character << 6 | (text[at++] & 0x3F);
        }
        characters += sound && character >= SMALLEST[more] && isCharacter(character) ? character : BROKEN;
    }
    return characters;
}

std::string toUtf8(std::u32string_view text) {
    std::string bytes;
    bytes.reserve(text.size());
    for (char32_t character : text) {
        if (!isCharacter(character))
            character = BROKEN;
        int more = character < 0x80 ? 0 : character < 0x800 ? 1 : character < 0x10000 ? 2 : 3;
        constexpr unsigned char LEAD[] = {0, 0xC0, 0xE0, 0xF0};
        bytes += static_cast<char>(LEAD[more] | character >> (6 * more));
        while (more-- > 0)
            bytes += static_cast<char>(0x80 | (character >> (6 * more) & 0x3F));
    }
    return bytes;
}
