/*
 * Splits a drawing into a tree of named parts and a list of small SVG pieces to be made into
 * pictures, then describes the tree as JSON. The constructor walks the drawing once: `group` and
 * `collect` gather nameless elements as paint until a named one comes, and `finishPaint` turns
 * that paint into a piece through `cutOut`. `layout` comes later, when the pieces have become
 * sprites, because `bounds` needs the sizes of these. A node's `cut` is its index both in `_cuts`
 * and in the sprites, so the two must have the same order.
 */
#include "View.h"

#include <cmath>
#include <nlohmann/json.hpp>
#include <set>
#include <sstream>

using pugi::xml_node;

// A piece loses the groups around it, so `cutOut` writes these values onto a wrapper around each
// paint. A property that is missing here would fall back to its default in the picture.
static const char* const INHERITED[] = {
    "color",          "fill",           "fill-opacity",    "fill-rule",        "stroke",      "stroke-width",
    "stroke-opacity", "stroke-linecap", "stroke-linejoin", "stroke-dasharray", "paint-order", "font-family",
    "font-size",      "font-weight",    "font-style",      "letter-spacing",   "text-anchor"};
// These act on a group as a whole and aren't inherited. They can't be handed down to single
// elements, since two overlapping shapes at half opacity look different from a group at half
// opacity.
static const char* const EFFECTS[] = {"filter", "opacity", "clip-path", "mask"};

static cairo_matrix_t identity() {
    cairo_matrix_t matrix;
    cairo_matrix_init_identity(&matrix);
    return matrix;
}

// The left matrix acts first, so a product reads from the element outwards.
static cairo_matrix_t operator*(const cairo_matrix_t& inner, const cairo_matrix_t& outer) {
    cairo_matrix_t both;
    cairo_matrix_multiply(&both, &inner, &outer);
    return both;
}

// The shift is in the matrix's own units and acts before it: with a scale of 2, moving by 10
// shifts the origin by 20.
static cairo_matrix_t moved(cairo_matrix_t matrix, double x, double y) {
    cairo_matrix_translate(&matrix, x, y);
    return matrix;
}

// True where nothing but a shift is left, give or take the rounding of the matrix products.
static bool upright(const cairo_matrix_t& m) {
    return std::abs(m.xx - 1) + std::abs(m.yy - 1) + std::abs(m.xy) + std::abs(m.yx) < 1e-4;
}

// SVG wants the columns one after the other, hence yx before xy. Nine digits swallow the rounding
// noise, so that equal places give equal text.
static std::string written(const cairo_matrix_t& m) {
    std::ostringstream out;
    out.precision(9);
    out << "matrix(" << m.xx << ' ' << m.yx << ' ' << m.xy << ' ' << m.yy << ' ' << m.x0 << ' ' << m.y0
        << ')';
    return out.str();
}

// Text between the tags has an empty name and is left out as well. A hidden element is skipped
// only if it is nameless; a named one stays a part.
static bool isPainted(xml_node node) {
    std::string_view tag = node.name();
    static const std::set<std::string_view> OTHERS{
        "", "defs", "style", "title", "desc", "metadata", "sodipodi:namedview"};
    return node.type() == pugi::node_element && !OTHERS.contains(tag) &&
           !(nameOf(node).empty() && property(node, "display") == "none");
}

// A missing fill doesn't count as none, for SVG then paints black. A missing stroke does, because
// SVG draws no line by default.
static bool isUnpainted(xml_node shape) {
    std::string stroke = inherited(shape, "stroke");
    return inherited(shape, "fill") == "none" && (stroke.empty() || stroke == "none");
}

// Searches depth first, in drawing order. An empty answer means that the whole element can be
// taken as paint.
static std::string firstNameInside(xml_node node) {
    for (xml_node child : node.children()) {
        if (!isPainted(child))
            continue;
        if (std::string name = nameOf(child); !name.empty())
            return name;
        if (std::string name = firstNameInside(child); !name.empty())
            return name;
    }
    return {};
}

View::View(const Drawing& drawing, const Faces& faces)
    : _drawing(drawing),
      _faces(faces),
      _file(drawing.file()),
      _name(_file.stem().string()) {
    cairo_matrix_t all = identity();
    const Frame& frame = drawing.frame();
    // The shift is added last and so acts first. With a frame that starts at 10 and is 100 wide,
    // drawn 200 wide, x = 60 becomes 50 and then 100.
    cairo_matrix_scale(&all, drawing.width() / frame.width, drawing.height() / frame.height);
    cairo_matrix_translate(&all, -frame.left, -frame.top);
    _root = group(drawing.root(), _name.substr(_name.rfind('.') + 1), all);
    // `group` leaves the size of a node open; the root's is that of the drawing, whatever is
    // painted in it.
    _root.width = drawing.width();
    _root.height = drawing.height();
}

View::Node View::group(xml_node node, const std::string& name, const cairo_matrix_t& outer) {
    Node result;
    result.name = name;
    result.place = node == _drawing.root() ? outer : transformOf(node) * outer;
    // Pictures are placed on whole pixels. The fraction isn't lost: `cutOut` takes off only these
    // rounded values and draws the rest into the piece.
    result.left = std::round(result.place.x0);
    result.top = std::round(result.place.y0);
    result.isPinned = node.attribute("data-pin").as_bool();
    std::vector<Paint> paint;
    if (std::string_view(node.name()) == "g" || node == _drawing.root())
        collect(node, identity(), result, paint);
    else
        paint.push_back({node, identity()});
    // Paint after the last named child is still waiting; without this call it would be missing
    // from the result.
    finishPaint(node, result, paint);
    if (result.cut < 0)
        _bare.push_back(name);
    return result;
}

// Sorts what lies in a group into named parts and mere paint, in the order in which it is drawn.
void View::collect(xml_node node, const cairo_matrix_t& outer, Node& into, std::vector<Paint>& paint) {
    // In a nameless group the paint still belongs to the nearest named group outside, whose
    // effects it needs.
    xml_node owner = node;
    while (owner != _drawing.root() && nameOf(owner).empty())
        owner = owner.parent();
    for (xml_node child : node.children()) {
        if (!isPainted(child))
            continue;
        std::string name = nameOf(child), inside = name.empty() ? firstNameInside(child) : "";
        // With no name anywhere inside, the element goes into the picture whole, together with its
        // own effects.
        if (name.empty() && inside.empty()) {
            paint.push_back({child, outer});
            continue;
        }
        if (name.empty()) {
            // The contents of such a group end up in several nodes, and an effect on the whole of
            // it can't be shared out among them.
            for (const char* effect : EFFECTS)
                if (!property(child, effect).empty())
                    throw Complaint(_file, std::string("a group without a name has ") + effect +
                                               " and holds \"" + inside + "\"; one of the two must move out");
            // The group dissolves into the one around it. `paint` is passed on as it is, so paint
            // on both sides of the group's edge can become one piece.
            collect(child, transformOf(child) * outer, into, paint);
            continue;
        }
        // Whatever was painted before this child must lie beneath it, so it has to enter the tree
        // first.
        finishPaint(owner, into, paint);
        std::string_view tag = child.name();
        cairo_matrix_t place = outer * into.place;
        // The order decides: a named `text` becomes a text even if it has `data-texture`, and an
        // unpainted rectangle with `data-texture` becomes a link, not a box.
        if (tag == "text")
            into.children.push_back(text(child, place));
        else if (child.attribute("data-texture"))
            into.children.push_back(link(child, place));
        else if (tag == "rect" && isUnpainted(child))
            into.children.push_back(box(child, place));
        else
            into.children.push_back(group(child, name, place));
    }
}

// What was painted so far becomes the picture of the group, or a part of its own over those before it.
void View::finishPaint(xml_node owner, Node& into, std::vector<Paint>& paint) {
    if (paint.empty())
        return;
    // Taken before the piece is added, so it is the index that the piece will get in either branch
    // below.
    int cut = static_cast<int>(_cuts.size());
    std::string svg = cutOut(owner, into, paint);
    paint.clear();
    // Only paint that lies beneath all children can be the group's own picture. The root and
    // pinned groups get none, so their paint goes into a child.
    if (owner != _drawing.root() && into.cut < 0 && into.children.empty() && !into.isPinned) {
        into.cut = cut;
        _cuts.push_back({into.name, std::move(svg)});
        return;
    }
    Node part;
    // In a group "hero", with paint before, between and after two named children, the first paint
    // is the picture of "hero" itself, the second becomes "heroOver" and the third "heroOver2".
    part.name = into.name + (into.children.empty() ? "Bg" : "Over");
    auto before = std::count_if(into.children.begin(), into.children.end(),
                                [&](const Node& child) { return child.name.starts_with(part.name); });
    if (before)
        part.name += std::to_string(before + 1);
    part.cut = cut;
    // `cutOut` has taken the group's rounded corner off the piece, so the part needs the same
    // corner to land where it was drawn.
    part.left = into.left;
    part.top = into.top;
    _cuts.push_back({part.name, std::move(svg)});
    into.children.push_back(std::move(part));
}

// A drawing of nothing but the paint, with all it takes from the groups around it. Where it lies is left out,
// so that the same thing in two places is one picture.
std::string View::cutOut(xml_node owner, const Node& into, const std::vector<Paint>& paint) const {
    pugi::xml_document document;
    xml_node svg = document.append_child("svg");
    for (const char* space : {"xmlns", "xmlns:xlink"})
        if (const char* value = _drawing.root().attribute(space).value(); *value)
            svg.append_attribute(space) = value;
    // Rules of a style sheet may apply to the paint, so they come along.
    for (xml_node style : _drawing.root().children("style"))
        svg.append_copy(style);

    xml_node all = svg.append_child("g");
    all.append_attribute("id") = "the.piece";
    cairo_matrix_t place = into.place;
    // Of a place at 12.3 only 0.3 remains, as it does of one at 40.3: both give the same piece.
    place.x0 -= into.left;
    place.y0 -= into.top;
    all.append_attribute("transform") = written(place).c_str();
    bool single = paint.front().node == owner; // a shape by itself brings its effects along
    for (const char* effect : EFFECTS)
        if (std::string value = property(owner, effect); !value.empty() && !single)
            all.append_attribute(effect) = value.c_str();
    for (const Paint& one : paint) {
        xml_node wrapper = all.append_child("g");
        wrapper.append_attribute("transform") = written(one.outer).c_str();
        for (const char* name : INHERITED)
            if (std::string value = inherited(one.node.parent(), name); !value.empty())
                wrapper.append_attribute(name) = value.c_str();
        xml_node copy = wrapper.append_copy(one.node);
        if (single) {
            copy.remove_attribute("transform"); // it is in the place already
            copy.remove_attribute("id");
        }
    }
    // Looks up the ids that the piece refers to in the whole drawing; one that isn't there ends
    // the work with a complaint.
    borrowDefinitions(svg, [&](const std::string& id) {
        if (xml_node found = _drawing.find(id))
            return found;
        throw Complaint(_file, "uses \"" + id + "\", which it doesn't have");
    });
    std::ostringstream out;
    document.save(out, "", pugi::format_raw | pugi::format_no_declaration);
    return std::move(out).str();
}

// An unpainted rectangle is an empty place that code fills.
View::Node View::box(xml_node node, const cairo_matrix_t& outer) const {
    Node result;
    result.kind = Node::BOX;
    result.name = nameOf(node);
    // The origin becomes the rectangle's own corner, so that the box reaches from 0, 0 to width,
    // height in its units. `write` applies the scale later.
    result.place =
        moved(transformOf(node) * outer, number(property(node, "x"), 0), number(property(node, "y"), 0));
    result.width = number(property(node, "width"), 0);
    result.height = number(property(node, "height"), 0);
    return result;
}

View::Node View::text(xml_node node, const cairo_matrix_t& outer) const {
    Node result;
    result.kind = Node::TEXT;
    result.name = nameOf(node);
    result.place = transformOf(node) * outer;
    result.size = number(inherited(node, "font-size"), 0);
    result.face = _faces.find(_file, node).name;
    result.color = colorOf(node);
    std::string anchor = inherited(node, "text-anchor");
    result.align = anchor == "middle" ? "center" : anchor == "end" ? "right" : "left";

    if (std::string shape = property(node, "shape-inside"); shape.starts_with("url(#")) {
        // The name stands between "url(#" and the bracket: in "url(#room)" it is 9 - 5 = 4 letters
        // from position 5. If there is no such element, the sizes become 0 and the check below
        // complains.
        xml_node rect = _drawing.find(shape.substr(5, shape.find(')') - 5));
        result.width = number(property(rect, "width"), 0);
        result.height = number(property(rect, "height"), 0);
        result.place = moved(result.place, number(property(rect, "x"), 0), number(property(rect, "y"), 0));
    } else {
        // Lines lie in the middle of the box, as the game sets them.
        xml_node line = node.child("tspan");
        // Some drawings have the position only on the first line, so that one is asked when the
        // text itself has none.
        double x = number(property(node, "x"), number(property(line, "x"), 0));
        double y = number(property(node, "y"), number(property(line, "y"), 0));
        double lines =
            std::max<double>(1, std::distance(node.children("tspan").begin(), node.children("tspan").end()));
        result.width = number(property(node, "inline-size"), 0);
        result.height = result.size * 1.3 * lines;
        // In SVG x is the anchor, here the left edge is needed. A centred text of size 20 with two
        // lines, 200 wide, at x = 300 and y = 100 gets a box 52 high with its corner at 200, 80.
        x -= result.align == "center" ? result.width / 2 : result.align == "right" ? result.width : 0;
        result.place = moved(result.place, x, y - result.size * 1.0);
    }
    // A missing or unreadable figure has become 0 by now, so it is caught here too.
    if (result.width < 1 || result.height < 1 || result.size <= 0)
        throw Complaint(_file, result.name +
                                   ": a text needs a font-size, and its room as inline-size=\"WIDTH\" or "
                                   "shape-inside=\"url(#a-rect)\"");
    return result;
}

View::Node View::link(xml_node node, const cairo_matrix_t& outer) const {
    Node result;
    result.kind = Node::LINK;
    result.name = node.attribute("data-texture").value();
    result.place = moved(outer, number(property(node, "x"), 0), number(property(node, "y"), 0));
    result.width = number(node.attribute("data-width").value(), 1);
    result.height = number(node.attribute("data-height").value(), 1);
    // The node keeps the size given for the texture, and the matrix brings it to the size in the
    // drawing: 100 wide but drawn 50 wide gives a scale of 0.5. Without a drawn size the scale is
    // 1.
    cairo_matrix_scale(&result.place, number(property(node, "width"), result.width) / result.width,
                       number(property(node, "height"), result.height) / result.height);
    std::string name = nameOf(node);
    if (name == result.name)
        return result;
    // The link must bear the texture's name, so a different name of its own goes to a group around
    // it, which takes its bounds from the link.
    Node around;
    around.name = name;
    around.children.push_back(std::move(result));
    return around;
}

int View::colorOf(xml_node node) const {
    std::string fill = inherited(node, "fill");
    // A swatch is a gradient, of which the first stop gives the colour.
    if (fill.starts_with("url(#"))
        fill = property(_drawing.find(fill.substr(5, fill.find(')') - 5)).child("stop"), "stop-color");
    if (fill.size() == 4 && fill[0] == '#')
        fill = {'#', fill[1], fill[1], fill[2], fill[2], fill[3], fill[3]};
    char* end = nullptr;
    long color = fill.size() == 7 && fill[0] == '#' ? std::strtol(fill.c_str() + 1, &end, 16) : 0;
    // No fill at all passes as 0, the black that SVG uses by default. A word such as "red" leaves
    // `end` null, and a wrong digit stops it before the text ends; both are refused.
    if (!fill.empty() && (!end || *end))
        throw Complaint(_file,
                        nameOf(node) + ": the colour \"" + fill + "\" of a text must be #rrggbb or a swatch");
    return static_cast<int>(color);
}

// Works in the pixels of the whole view, not relative to the parent.
View::Box View::bounds(const Node& node, const std::vector<Sprite>& pictures) const {
    if (node.kind != Node::GROUP) {
        Box all{INFINITY, INFINITY, -INFINITY, -INFINITY};
        // A turned rectangle may have any of its corners outermost, so all four are transformed.
        for (auto [x, y] :
             {std::pair(0., 0.), {node.width, 0.}, {0., node.height}, {node.width, node.height}}) {
            cairo_matrix_transform_point(&node.place, &x, &y);
            all = {std::min(all.left, x), std::min(all.top, y), std::max(all.right, x),
                   std::max(all.bottom, y)};
        }
        return all;
    }
    std::optional<Box> all;
    if (node.cut >= 0) {
        const Sprite& sprite = pictures[node.cut];
        // A sprite's picture needn't begin at the node's corner; `left` and `top` of the sprite
        // say how far off it begins.
        double left = node.left + sprite.left, top = node.top + sprite.top;
        all = Box{left, top, left + sprite.picture.width, top + sprite.picture.height};
    }
    for (const Node& child : node.children) {
        Box one = bounds(child, pictures);
        if (!all)
            all = one;
        // A group with a picture keeps that picture's corner as its origin, even if a child
        // reaches out to the left or above. Without one, the children alone make the box.
        if (node.cut < 0)
            all->left = std::min(all->left, one.left), all->top = std::min(all->top, one.top);
        all->right = std::max(all->right, one.right), all->bottom = std::max(all->bottom, one.bottom);
    }
    // A group with nothing in it gets a box of no size at its own corner.
    return all.value_or(Box{node.left, node.top, node.left, node.top});
}

// Four decimals keep the noise of the matrix products out of the JSON.
static double rounded(double value) {
    return std::round(value * 1e4) / 1e4;
}

void View::write(const Node& node, const Box& parent, const std::vector<Sprite>& pictures,
                 nlohmann::ordered_json& into) const {
    // Compared by address, so `layout` has to pass `_root` itself and not a copy.
    bool root = &node == &_root;
    Box box = root ? Box{0, 0, _root.width, _root.height} : bounds(node, pictures);
    // A pinned group keeps its size, but its box is laid at its own origin in the drawing, not at
    // the corner of what it holds. Its children are then measured from there.
    if (node.isPinned)
        box = {node.left, node.top, node.left + box.right - box.left, node.top + box.bottom - box.top};
    const cairo_matrix_t& m = node.place;
    // Turned and mirrored parts hang on their own origin.
    double x = node.kind == Node::GROUP ? box.left : m.x0, y = node.kind == Node::GROUP ? box.top : m.y0;
    double width = box.right - box.left, height = box.bottom - box.top;
    into["name"] = node.name;
    // In percent of the parent's size: 50 pixels into a parent of 200 give 25. The least divisor
    // of 1 keeps a parent without size from dividing by zero.
    into["x"] = rounded((x - parent.left) * 100 / std::max(1., parent.right - parent.left));
    into["y"] = rounded((y - parent.top) * 100 / std::max(1., parent.bottom - parent.top));

    // The root of the determinant is the mean scale of both axes and doesn't change with turning:
    // scaled by 2 and turned by 90 degrees, the determinant is 4, so `scale` is 2 and `turn` 90.
    double scale = std::sqrt(std::abs(m.xx * m.yy - m.xy * m.yx)), turn = std::atan2(m.yx, m.xx) * 180 / M_PI;
    if (node.kind == Node::BOX || node.kind == Node::TEXT) {
        // The box from `bounds` grows when a node is turned, so the size is taken before turning
        // and the angle is written next to it.
        width = node.width * scale;
        height = node.height * scale;
        if (std::abs(turn) > 0.01)
            into["r"] = rounded(turn);
    }
    into["width"] = rounded(width);
    into["height"] = rounded(height);
    if (node.kind == Node::BOX)
        into["cn"] = "gui::Container";
    // Size and angle can't express mirroring or skewing, so a link gets its whole matrix. Its
    // shift is in pixels from the parent's corner, unlike the percentages of x and y.
    if (node.kind == Node::LINK && !upright(m))
        into["m"] = {{"a", rounded(m.xx)},
                     {"b", rounded(m.yx)},
                     {"c", rounded(m.xy)},
                     {"d", rounded(m.yy)},
                     {"tx", rounded(x - parent.left)},
                     {"ty", rounded(y - parent.top)}};
    if (node.kind == Node::TEXT) {
        into["fontName"] = node.face;
        into["fontSize"] = rounded(node.size * scale);
        into["textColor"] = node.color;
        into["bold"] = false; // the face says it
        into["hAlign"] = node.align;
    }
    // The children come in drawing order, later ones on top. "c" comes into being with the first
    // child, so a node without children has none.
    for (const Node& child : node.children)
        write(child, box, pictures, into["c"].emplace_back());
}

// `pictures` must hold one sprite for each entry of `_cuts`, in that order, for `bounds` looks
// them up by `cut`.
nlohmann::ordered_json View::layout(const std::vector<Sprite>& pictures) const {
    nlohmann::ordered_json layout;
    write(_root, {0, 0, _root.width, _root.height}, pictures, layout);
    return layout;
}
