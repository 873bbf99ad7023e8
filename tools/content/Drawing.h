// An SVG drawing together with all it borrows: the shared paper and the drawings linked into it.
#pragma once

#include "Picture.h"
#include "Tools.h"

#include <pugixml.hpp>

// The filters, skies and colours of paper.svg, which every drawing may use by their ids.
class Paper {
public:
    explicit Paper(const fs::path& file);
    pugi::xml_node find(std::string_view id) const;

private:
    pugi::xml_document _document;
};

class Drawing {
public:
    Drawing(const fs::path& file, const Paper& paper);

    const fs::path& file() const { return _file; }
    // In pixels of the design: what the drawing says, else one for each unit of its viewBox.
    double width() const { return _width; }
    double height() const { return _height; }
    pugi::xml_node root() const { return _document.child("svg"); }

    // The whole drawing as text that needs no other file. What it says is what the picture depends on.
    std::string text() const;

private:
    void readSize();
    void linkDrawings(const Paper& paper, int depth);
    void borrow(const Paper& paper);
    Drawing(const fs::path& file, const Paper& paper, int depth);

    fs::path _file;
    pugi::xml_document _document;
    double _width = 0, _height = 0;
};

// Draws the text of a drawing into a picture of that many pixels.
Picture render(const std::string& svg, const fs::path& file, int width, int height);
