/*
 * Reads SVG drawings into XML trees that stand on their own, and draws them with librsvg and
 * cairo. Loading a Drawing moves its size into data attributes, replaces links to other drawings
 * by their content, and finally copies in the definitions it lacks from the shared Paper.
 * Rendering works on the text of such a tree and writes a viewBox of its own into it. Broken input
 * ends in a Complaint that names the file.
 */
#include "Drawing.h"

#include <algorithm>
#include <cairo.h>
#include <charconv>
#include <cmath>
#include <librsvg/rsvg.h>
#include <map>
#include <set>
#include <sstream>

using pugi::xml_node;

// Drawings that link in a circle would load each other forever; the depth stops them. Eight links
// in a row are allowed, and a ninth is refused, circle or not.
static constexpr int DEEPEST_LINK = 8;

static void parse(pugi::xml_document& document, const fs::path& file, unsigned options = pugi::parse_full) {
    std::string text = readFile(file);
    pugi::xml_parse_result result = document.load_buffer(text.data(), text.size(), options);
    if (!result) {
        auto line =
            1 + std::count(text.begin(), text.begin() + std::min<size_t>(result.offset, text.size()), '\n');
        throw Complaint(file, "line " + std::to_string(line) + ": " + result.description());
    }
    if (!document.child("svg"))
        throw Complaint(file, "is no SVG drawing");
}

// Visits a node and then every node below it.
static void walk(xml_node node, const std::function<void(xml_node)>& visit) {
    visit(node);
    for (xml_node child = node.first_child(), next; child; child = next) {
        next = child.next_sibling(); // the visit may replace the child
        walk(child, visit);
    }
}

static bool isLink(std::string_view attribute) {
    return attribute == "href" || attribute == "xlink:href";
}

// Hands every id that this node refers to, by url(#id) or a link to #id, to `change`, and writes its answer.
static void changeReferences(xml_node node, const std::function<std::string(const std::string&)>& change) {
    for (pugi::xml_attribute attribute : node.attributes()) {
        std::string value = attribute.value();
        if (isLink(attribute.name()) && value.starts_with('#')) {
            attribute.set_value(("#" + change(value.substr(1))).c_str());
            continue;
        }
        bool changed = false;
        for (size_t at = 0; (at = value.find("url(", at)) != std::string::npos;) {
            size_t from = value.find('#', at), to = value.find(')', at);
            if (from == std::string::npos || to == std::string::npos || from > to)
                break;
            std::string id = value.substr(from + 1, to - from - 1);
            // The id may have been quoted: url('#a') yields a' up to the bracket, and is written
            // back as url(#a).
            while (!id.empty() && (id.back() == '"' || id.back() == '\''))
                id.pop_back();
            std::string fresh = "url(#" + change(id) + ")";
            value.replace(at, to + 1 - at, fresh);
            // The search goes on behind the new text, or the same reference would be found and
            // changed again.
            at += fresh.size();
            changed = true;
        }
        if (changed)
            attribute.set_value(value.c_str());
    }
}

static std::map<std::string, xml_node> idsOf(xml_node root) {
    std::map<std::string, xml_node> ids;
    walk(root, [&](xml_node node) {
        // Of several nodes with one id the first in the document is kept.
        if (const char* id = node.attribute("id").value(); *id)
            ids.emplace(id, node);
    });
    return ids;
}

Paper::Paper(const fs::path& file) {
    parse(_document, file);
}

xml_node Paper::find(std::string_view id) const {
    // Only the direct children of the paper's first defs are looked at; an id deeper inside one of
    // them isn't found.
    for (xml_node node : _document.child("svg").child("defs").children())
        if (id == node.attribute("id").value())
            return node;
    return {};
}

// Linked drawings are loaded by the other constructor and borrow nothing themselves. What they
// lack is settled here for the whole tree, so a definition used by many is copied once.
Drawing::Drawing(const fs::path& file, const Paper& paper) : Drawing(file, paper, 0) {
    borrowDefinitions(root(), [&](const std::string& id) {
        if (xml_node shared = paper.find(id))
            return shared;
        throw Complaint(_file, "uses \"" + id + "\", which neither it nor paper.svg has");
    });
}

Drawing::Drawing(const fs::path& file, const Paper& paper, int depth) : _file(file) {
    parse(_document, file);
    // A drawing program gets a copy of the paper to show; what counts is the paper itself.
    for (xml_node copy; (copy = root().find_child_by_attribute("defs", "id", "paper"));)
        root().remove_child(copy);
    readSize();
    linkDrawings(paper, depth);
}

void Drawing::readSize() {
    std::string viewBox = root().attribute("viewBox").value();
    std::replace(viewBox.begin(), viewBox.end(), ',', ' ');
    std::istringstream(viewBox) >> _frame.left >> _frame.top >> _frame.width >> _frame.height;
    // A missing size or one in percent falls back on the viewBox. "12px" is read as 12, while
    // "12mm" is refused because of its unit.
    auto side = [&](const char* name, double otherwise) {
        std::string_view text = root().attribute(name).value();
        if (text.empty() || text.ends_with('%'))
            return otherwise;
        double number = 0;
        auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
        std::string_view unit = text.substr(end - text.data());
        if (error != std::errc() || (unit != "" && unit != "px"))
            throw Complaint(_file,
                            std::string(name) + "=\"" + std::string(text) + "\" is no number of pixels");
        return number;
    };
    _width = side("width", _frame.width);
    _height = side("height", _frame.height);
    // Asked this way round, the test also refuses a size that is not a number, for which each
    // comparison is false.
    if (!(_width >= 1 && _height >= 1 && _width <= 8192 && _height <= 8192))
        throw Complaint(_file, "needs a viewBox, or width and height, from 1 to 8192 pixels");
    if (_frame.width <= 0 || _frame.height <= 0)
        _frame = {0, 0, _width, _height};
    std::ostringstream all;
    all << _frame.left << ' ' << _frame.top << ' ' << _frame.width << ' ' << _frame.height;
    // The root loses its own size and position, so that render can set another viewBox and
    // linkDrawings can place the drawing anew. The data attributes keep what was there.
    for (const char* name : {"viewBox", "width", "height", "x", "y", "overflow", "preserveAspectRatio"})
        root().remove_attribute(name);
    root().append_attribute("data-frame") = all.str().c_str();
    root().append_attribute("data-width") = std::ceil(_width);
    root().append_attribute("data-height") = std::ceil(_height);
}

// <image href="../../PACK/textures/NAME.svg"/> becomes that drawing itself.
void Drawing::linkDrawings(const Paper& paper, int depth) {
    // Links are gathered before any is replaced, since replacing them changes the tree that walk
    // goes through.
    std::vector<xml_node> links;
    walk(root(), [&](xml_node node) {
        if (std::string_view(node.name()) == "image")
            links.push_back(node);
        if (std::string_view(node.name()) == "xi:include")
            throw Complaint(_file, "includes a drawing; link it with <image href=\"...\"/> instead");
    });
    int number = 0;
    for (xml_node link : links) {
        std::string href = link.attribute("href").value();
        if (href.empty())
            href = link.attribute("xlink:href").value();
        if (!href.ends_with(".svg"))
            throw Complaint(_file, "links to \"" + href.substr(0, 60) + "\", which is no SVG drawing");
        if (depth == DEEPEST_LINK)
            throw Complaint(_file, "links to drawings that link in a circle");
        fs::path target = (_file.parent_path() / href).lexically_normal();
        if (!fs::exists(target))
            throw Complaint(_file, "links to \"" + href + "\", which isn't there");
        Drawing linked(target, paper, depth + 1);

        // Its ids get a name of their own; those of the paper stay.
        std::string prefix = linked._file.stem().string() + "." + std::to_string(++number) + ".";
        // The ids are gathered before the renaming, to tell the drawing's own from those of the
        // paper. For gem.svg as the second link, "shine" becomes "gem.2.shine", and url(#shine)
        // follows it. The number keeps two links to the same drawing apart.
        auto own = idsOf(linked.root());
        walk(linked.root(), [&](xml_node node) {
            if (pugi::xml_attribute id = node.attribute("id"))
                id.set_value((prefix + id.value()).c_str());
            changeReferences(node,
                             [&](const std::string& id) { return own.contains(id) ? prefix + id : id; });
        });

        xml_node inner = link.parent().insert_copy_before(linked.root(), link);
        inner.remove_attribute("id");
        inner.append_attribute("viewBox") = inner.attribute("data-frame").value();
        inner.append_attribute("width") = linked._width;
        inner.append_attribute("height") = linked._height;
        // What the link says wins over the drawing's own values, so its width and height scale the
        // nested drawing. The old attribute is removed first, or there would be two of one name.
        for (pugi::xml_attribute attribute : link.attributes())
            if (!isLink(attribute.name())) {
                inner.remove_attribute(attribute.name());
                inner.append_copy(attribute);
            }
        if (fs::path home = linked._file.parent_path();
            home.filename() == "textures" || home.extension() == ".atlas")
            inner.append_attribute("data-texture") = linked._file.stem().c_str();
        // A nested drawing takes no transform itself.
        if (pugi::xml_attribute transform = inner.attribute("transform")) {
            // The transform moves to a group around the drawing, while x and y stay on the drawing
            // inside it.
            xml_node group = link.parent().insert_child_before("g", link);
            group.append_copy(transform);
            inner.remove_attribute(transform);
            group.append_move(inner);
        }
        // The link goes last, because it marks the place where the new nodes are inserted.
        link.parent().remove_child(link);
    }
}

void borrowDefinitions(xml_node root, const std::function<xml_node(const std::string& id)>& find) {
    auto own = idsOf(root);
    std::set<std::string> wanted;
    auto collect = [&](xml_node node) {
        // The ids are handed back unchanged, so this pass just notes the ones that are missing.
        changeReferences(node, [&](const std::string& id) {
            if (!own.contains(id))
                wanted.insert(id);
            return id;
        });
    };
    walk(root, collect);
    xml_node defs;
    // A borrowed definition may refer to others, such as a gradient that links to another, so each
    // copy is searched too until nothing is wanted. `find` must return a node or throw.
    while (!wanted.empty()) {
        std::string id = *wanted.begin();
        wanted.erase(wanted.begin());
        // The id may have come along inside a definition copied since it was noted; a second copy
        // would double it.
        if (own.contains(id))
            continue;
        if (!defs)
            defs = root.prepend_child("defs");
        xml_node copy = defs.append_copy(find(id));
        own.merge(idsOf(copy));
        walk(copy, collect);
    }
}

xml_node Drawing::find(std::string_view id) const {
    return root().find_node([&](xml_node node) { return id == node.attribute("id").value(); });
}

std::string Drawing::text() const {
    std::ostringstream out;
    // Raw output adds no white space, and the declaration is left out. Content.cpp digests this
    // text to see whether a drawing has changed.
    _document.save(out, "", pugi::format_raw | pugi::format_no_declaration);
    return std::move(out).str();
}

struct Handle {
    Handle(const std::string& svg, const fs::path& file) : _file(file) {
        rsvg = rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(svg.data()), svg.size(), &error);
        // If this throws, the destructor doesn't run; there is no handle to release then.
        check();
    }
    ~Handle() { g_object_unref(rsvg); }
    // To be called after each librsvg call that was given `error`. The message is copied before
    // the error that owns it is freed.
    void check() {
        if (!error)
            return;
        std::string message = error->message;
        g_clear_error(&error);
        throw Complaint(_file, message);
    }

    RsvgHandle* rsvg = nullptr;
    GError* error = nullptr;

private:
    // Just a reference: the path has to outlive the handle.
    const fs::path& _file;
};

// Draws a part of a drawing into a picture of that many pixels.
static Picture render(const std::string& svg, const fs::path& file, Frame frame, int width, int height) {
    // Filters see nothing beyond the picture, and would take its edge for that of a sheet that goes on.
    constexpr int AROUND = 16;
    // These are drawing units per pixel, so that the margin has the same scale as the drawing. A
    // frame 200 wide on 100 pixels gives 2: 16 pixels are 32 units on each side, and 264 units go
    // onto 132 pixels.
    double unitX = frame.width / width, unitY = frame.height / height;
    std::ostringstream text;
    // The text must begin with "<svg", as those four characters are cut off and written anew with
    // the wider viewBox.
    text << "<svg preserveAspectRatio=\"none\" viewBox=\"" << frame.left - AROUND * unitX << ' '
         << frame.top - AROUND * unitY << ' ' << frame.width + 2 * AROUND * unitX << ' '
         << frame.height + 2 * AROUND * unitY << '"' << std::string_view(svg).substr(4);

    Handle handle(text.str(), file);
    Picture picture(width + 2 * AROUND, height + 2 * AROUND);
    cairo_surface_t* surface = picture.surface();
    cairo_t* cairo = cairo_create(surface);
    RsvgRectangle all{0, 0, double(picture.width), double(picture.height)};
    rsvg_handle_render_document(handle.rsvg, cairo, &all, &handle.error);
    cairo_destroy(cairo);
    cairo_surface_destroy(surface);
    // Errors are looked at after cairo's objects are gone, since the check may throw past their
    // release.
    handle.check();
    return picture.part(AROUND, AROUND, width, height);
}

Picture Drawing::picture() const {
    return render(text(), _file, _frame, int(std::ceil(_width)), int(std::ceil(_height)));
}

// Where the element's shapes lie. Filters are switched off for this, because measuring with them is slow.
static RsvgRectangle inkOf(std::string svg, const std::string& id, const fs::path& file) {
    // The word "filter" is overwritten with one that means nothing in SVG, both as an attribute
    // and within a style. The string is a copy, so the drawing keeps its filters.
    for (const std::string filter : {"filter=\"url", "filter:url"})
        for (size_t at = 0; (at = svg.find(filter, at)) != std::string::npos;)
            svg.replace(at, 6, "without");
    Handle handle(svg, file);
    RsvgRectangle ink{}, logical{}, all{0, 0, 64, 64};
    rsvg_handle_get_geometry_for_layer(handle.rsvg, id.c_str(), &all, &ink, &logical, &handle.error);
    handle.check();
    return ink;
}

// The text must hold an element with the id "the.piece"; its shapes are measured first, and then
// the text is rendered around them.
Sprite renderCut(const std::string& name, const std::string& svg, const fs::path& file) {
    RsvgRectangle ink = inkOf(svg, "#the.piece", file);
    // The shape's own size says nothing of the shadows round it.
    double roomX = ink.width * 0.3 + 48, roomY = ink.height * 0.3 + 48;
    // The frame starts at whole units and has as many pixels as units, so the piece is drawn at
    // its own scale.
    int left = std::floor(ink.x - roomX), top = std::floor(ink.y - roomY);
    int width = std::ceil(ink.width + 2 * roomX), height = std::ceil(ink.height + 2 * roomY);
    if (width > 8192 || height > 8192)
        throw Complaint(file, name + " is larger than 8192 pixels");
    Frame frame{double(left), double(top), double(width), double(height)};
    Sprite sprite = trimmed(name, render(svg, file, frame, width, height));
    // trimmed counts from the corner of the rendered frame; adding the frame's corner turns that
    // into a position in the drawing.
    sprite.left += left;
    sprite.top += top;
    // With the full size set to that of the picture, describe in Atlas.cpp sees nothing trimmed
    // and writes no frame.
    sprite.width = sprite.picture.width;
    sprite.height = sprite.picture.height;
    return sprite;
}

// Works as a switch: a drawing that has the copy of the paper loses it, and one without it gets
// it.
void lendPaper(const fs::path& drawing, const fs::path& paper) {
    pugi::xml_document document, shared;
    // White space between the nodes is read as well, so the file comes back laid out as it was.
    parse(document, drawing, pugi::parse_full | pugi::parse_ws_pcdata);
    parse(shared, paper);
    xml_node root = document.child("svg");
    if (xml_node copy = root.find_child_by_attribute("defs", "id", "paper")) {
        root.remove_child(copy);
    } else {
        copy = root.prepend_copy(shared.child("svg").child("defs"));
        // By this id the copy is recognised, here for its removal and in Drawing, which drops it
        // when loading.
        copy.append_attribute("id") = "paper";
    }
    std::ostringstream out;
    document.save(out, "", pugi::format_raw | pugi::format_no_declaration);
    writeFile(drawing, out.str() + "\n");
}
