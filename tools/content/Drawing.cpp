#include "Drawing.h"

#include <cairo.h>
#include <charconv>
#include <cmath>
#include <librsvg/rsvg.h>
#include <map>
#include <set>
#include <sstream>

using pugi::xml_node;

static constexpr int DEEPEST_LINK = 8;

static pugi::xml_parse_result parse(pugi::xml_document& document, const fs::path& file) {
    std::string text = readFile(file);
    pugi::xml_parse_result result = document.load_buffer(text.data(), text.size(), pugi::parse_full);
    if (!result) {
        auto line =
            1 + std::count(text.begin(), text.begin() + std::min<size_t>(result.offset, text.size()), '\n');
        throw Complaint(file, "line " + std::to_string(line) + ": " + result.description());
    }
    if (!document.child("svg"))
        throw Complaint(file, "is no SVG drawing");
    return result;
}

// Every node below, itself first.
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
            while (!id.empty() && (id.back() == '"' || id.back() == '\''))
                id.pop_back();
            std::string fresh = "url(#" + change(id) + ")";
            value.replace(at, to + 1 - at, fresh);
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
        if (const char* id = node.attribute("id").value(); *id)
            ids.emplace(id, node);
    });
    return ids;
}

Paper::Paper(const fs::path& file) {
    parse(_document, file);
}

xml_node Paper::find(std::string_view id) const {
    for (xml_node node : _document.child("svg").child("defs").children())
        if (id == node.attribute("id").value())
            return node;
    return {};
}

Drawing::Drawing(const fs::path& file, const Paper& paper) : Drawing(file, paper, 0) {
    borrow(paper);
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
    double box[4] = {0, 0, 0, 0};
    std::istringstream viewBox(root().attribute("viewBox").value());
    for (double& number : box) {
        viewBox >> number;
        if (viewBox.peek() == ',')
            viewBox.ignore();
    }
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
    _width = side("width", box[2]);
    _height = side("height", box[3]);
    if (!(_width >= 1 && _height >= 1 && _width <= 8192 && _height <= 8192))
        throw Complaint(_file, "needs a viewBox, or width and height, from 1 to 8192 pixels");
    if (!root().attribute("viewBox")) {
        std::ostringstream all;
        all << "0 0 " << _width << ' ' << _height;
        root().append_attribute("viewBox") = all.str().c_str();
    }
}

// <image href="../../PACK/textures/NAME.svg"/> becomes that drawing itself.
void Drawing::linkDrawings(const Paper& paper, int depth) {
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
        Drawing linked((_file.parent_path() / href).lexically_normal(), paper, depth + 1);

        // Its ids get a name of their own; those of the paper stay.
        std::string prefix = linked._file.stem().string() + "." + std::to_string(++number) + ".";
        auto own = idsOf(linked.root());
        walk(linked.root(), [&](xml_node node) {
            if (pugi::xml_attribute id = node.attribute("id"))
                id.set_value((prefix + id.value()).c_str());
            changeReferences(node,
                             [&](const std::string& id) { return own.contains(id) ? prefix + id : id; });
        });

        xml_node inner = link.parent().insert_copy_before(linked.root(), link);
        for (const char* name : {"x", "y", "width", "height", "id"})
            inner.remove_attribute(name);
        inner.append_attribute("width") = linked._width;
        inner.append_attribute("height") = linked._height;
        for (pugi::xml_attribute attribute : link.attributes())
            if (!isLink(attribute.name())) {
                inner.remove_attribute(attribute.name());
                inner.append_copy(attribute);
            }
        // A nested drawing takes no transform itself.
        if (pugi::xml_attribute transform = inner.attribute("transform")) {
            xml_node group = link.parent().insert_child_before("g", link);
            group.append_copy(transform);
            inner.remove_attribute(transform);
            group.append_move(inner);
        }
        link.parent().remove_child(link);
    }
}

// Copies what the drawing uses of the shared paper into it.
void Drawing::borrow(const Paper& paper) {
    auto own = idsOf(root());
    std::set<std::string> wanted;
    auto collect = [&](xml_node node) {
        changeReferences(node, [&](const std::string& id) {
            if (!own.contains(id))
                wanted.insert(id);
            return id;
        });
    };
    walk(root(), collect);
    xml_node defs;
    while (!wanted.empty()) {
        std::string id = *wanted.begin();
        wanted.erase(wanted.begin());
        xml_node shared = paper.find(id);
        if (!shared)
            throw Complaint(_file, "uses \"" + id + "\", which neither it nor paper.svg has");
        if (!defs)
            defs = root().prepend_child("defs");
        own.emplace(id, defs.append_copy(shared));
        walk(shared, collect);
    }
}

std::string Drawing::text() const {
    std::ostringstream out;
    _document.save(out, "", pugi::format_raw | pugi::format_no_declaration);
    return std::move(out).str();
}

Picture render(const std::string& svg, const fs::path& file, int width, int height) {
    GError* error = nullptr;
    RsvgHandle* handle =
        rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(svg.data()), svg.size(), &error);
    Picture picture(width, height);
    if (handle) {
        cairo_surface_t* surface = picture.surface();
        cairo_t* cairo = cairo_create(surface);
        RsvgRectangle all{0, 0, double(width), double(height)};
        rsvg_handle_render_document(handle, cairo, &all, &error);
        cairo_destroy(cairo);
        cairo_surface_destroy(surface);
        g_object_unref(handle);
    }
    if (error) {
        std::string message = error->message;
        g_error_free(error);
        throw Complaint(file, message);
    }
    return picture;
}
