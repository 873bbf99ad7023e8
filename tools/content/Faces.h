// The faces that texts are set in: fonts.json names each with its file and the rim that belongs to it.
#pragma once

#include "Tools.h"

#include <optional>
#include <pugixml.hpp>
#include <vector>

struct Face {
    std::string name;
    std::string file;       // of the font, as the system has it
    std::string rim;        // colour, #rrggbb; empty for none
    double rimWidth = 0;    // as a part of the size
    double pictureSize = 0; // above 0: letters of that size in a picture, instead of the font itself
    bool figuresOnly = false;

    std::optional<int> rimColor() const {
        return rim.empty() ? std::nullopt : std::optional(std::stoi(rim.substr(1), nullptr, 16));
    }
};

class Faces {
public:
    explicit Faces(const fs::path& file);
    const std::vector<Face>& all() const { return _faces; }
    const std::string& digest() const { return _digest; }
    // The face that a text element of a drawing asks for by family, weight and stroke.
    const Face& find(const fs::path& drawing, pugi::xml_node text) const;

private:
    std::vector<Face> _faces;
    std::string _digest;
};
