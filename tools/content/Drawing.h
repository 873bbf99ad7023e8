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

// A part of a drawing, in its own units.
struct Frame {
    double left = 0, top = 0, width = 0, height = 0;
};

class Drawing {
public:
    Drawing(const fs::path& file, const Paper& paper);

    const fs::path& file() const { return _file; }
    // In pixels of the design: what the drawing says, else one for each unit of its viewBox.
    double width() const { return _width; }
    double height() const { return _height; }
    const Frame& frame() const { return _frame; }
    pugi::xml_node root() const { return _document.child("svg"); }
    pugi::xml_node find(std::string_view id) const;

    // The whole drawing as text that needs no other file. Its picture depends on nothing else.
    std::string text() const;
    Picture picture() const;

private:
    void readSize();
    void linkDrawings(const Paper& paper, int depth);
    Drawing(const fs::path& file, const Paper& paper, int depth);

    fs::path _file;
    pugi::xml_document _document;
    double _width = 0, _height = 0;
    Frame _frame;
};

// Copies into `root` every definition that it refers to and doesn't hold itself, and what those need in turn.
void borrowDefinitions(pugi::xml_node root, const std::function<pugi::xml_node(const std::string& id)>& find);

// Draws the element with the id "the.piece", however large it is, on nothing; left and top say where it lies.
Sprite renderCut(const std::string& name, const std::string& svg, const fs::path& file);

// Writes a copy of the shared paper into a drawing, so that a drawing program can show it, or takes it out.
void lendPaper(const fs::path& drawing, const fs::path& paper);
