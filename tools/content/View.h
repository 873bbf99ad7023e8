// The drawing of a screen, panel or dialog, taken apart into the tree that code looks names up in and the
// pictures that it shows.
#pragma once

#include "Drawing.h"
#include "Faces.h"
#include "Style.h"

#include <nlohmann/json_fwd.hpp>

// A piece of a drawing that becomes a texture.
struct Cut {
    std::string name;
    std::string svg;
};

class View {
public:
    View(const Drawing& drawing, const Faces& faces);

    const fs::path& file() const { return _file; }
    // The name by which code asks for it: LAYOUT or LAYOUT.ELEMENT.
    const std::string& name() const { return _name; }
    const std::vector<Cut>& cuts() const { return _cuts; }
    // The names of nodes that show no picture of their own.
    const std::vector<std::string>& bare() const { return _bare; }
    // The tree with everything in its place; `pictures` are those of the cuts.
    nlohmann::ordered_json layout(const std::vector<Sprite>& pictures) const;

private:
    struct Node {
        enum Kind { GROUP, BOX, TEXT, LINK } kind = GROUP;
        std::string name;
        int cut = -1;             // GROUP: its own picture
        double left = 0, top = 0; // GROUP: where that picture's drawing has its origin
        bool isPinned = false;    // GROUP: lies where its origin is, not its corner
        cairo_matrix_t place{};   // the others: from own units to the drawing's
        double width = 0, height = 0;
        std::string face, align; // TEXT
        double size = 0;
        int color = 0;
        std::vector<Node> children;
    };
    struct Paint {
        pugi::xml_node node;
        cairo_matrix_t outer;
    };
    struct Box {
        double left = 0, top = 0, right = 0, bottom = 0;
    };

    Node group(pugi::xml_node node, const std::string& name, const cairo_matrix_t& outer);
    void collect(pugi::xml_node node, const cairo_matrix_t& outer, Node& into, std::vector<Paint>& paint);
    void finishPaint(pugi::xml_node owner, Node& into, std::vector<Paint>& paint);
    std::string cutOut(pugi::xml_node owner, const Node& into, const std::vector<Paint>& paint) const;
    Node box(pugi::xml_node node, const cairo_matrix_t& outer) const;
    Node text(pugi::xml_node node, const cairo_matrix_t& outer) const;
    Node link(pugi::xml_node node, const cairo_matrix_t& outer) const;
    int colorOf(pugi::xml_node node) const;
    // In the drawing. The left top corner of a group is that of its own picture, where it has one.
    Box bounds(const Node& node, const std::vector<Sprite>& pictures) const;
    void write(const Node& node, const Box& parent, const std::vector<Sprite>& pictures,
               nlohmann::ordered_json& into) const;

    const Drawing& _drawing;
    const Faces& _faces;
    fs::path _file;
    std::string _name;
    Node _root;
    std::vector<Cut> _cuts;
    std::vector<std::string> _bare;
};
