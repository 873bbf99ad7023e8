// A face drawn once into a picture, letter by letter, for numbers that fly over the board.
#pragma once

#include "Faces.h"

struct GlyphSheet {
    std::string png, xml;
};

// White letters with the face's rim; the game colours them.
GlyphSheet drawGlyphs(const Face& face, const fs::path& font);
