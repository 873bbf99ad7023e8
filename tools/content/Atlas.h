// Many small pictures laid out on as few large ones as they need, with a description of where each lies.
#pragma once

#include "Picture.h"

struct AtlasPage {
    Picture picture;
    std::string xml;
};

// The pages are named NAME, NAME_2 and so on.
std::vector<AtlasPage> packAtlas(const std::string& name, std::vector<Sprite> sprites);

// False for a picture that is too wide, too high or too large; it becomes a file of its own.
bool fitsAtlas(const Sprite& sprite);
