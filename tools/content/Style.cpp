/*
 * Reads what an SVG element says about its looks, its place and its name. A value in `style` wins
 * over the attribute of the same name, and a missing one may be taken from the nearest ancestor
 * that has it. Values stay text, empty where there is none, until `number` or `transformOf` turns
 * them into figures.
 */
#include "Style.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdlib>
#include <regex>

std::string property(pugi::xml_node node, std::string_view name) {
    std::string_view style = node.attribute("style").value();
    while (!style.empty()) {
        std::string_view one = style.substr(0, style.find(';'));
        // The last declaration may have no semicolon behind it, so the cut is held to what is
        // left.
        style.remove_prefix(std::min(one.size() + 1, style.size()));
        size_t colon = one.find(':');
        if (colon == std::string_view::npos)
            continue;
        auto bare = [](std::string_view word) {
            size_t from = word.find_first_not_of(" \n\t"), to = word.find_last_not_of(" \n\t");
            return from == std::string_view::npos ? std::string_view() : word.substr(from, to + 1 - from);
        };
        if (bare(one.substr(0, colon)) == name)
            return std::string(bare(one.substr(colon + 1)));
    }
    return node.attribute(std::string(name).c_str()).value();
}

std::string inherited(pugi::xml_node node, std::string_view name) {
    // An explicit "inherit" counts as no value, so the search goes on outwards.
    for (; node; node = node.parent())
        if (std::string own = property(node, name); !own.empty() && own != "inherit")
            return own;
    return {};
}

double number(const std::string& text, double otherwise) {
    // Only the beginning has to be a number: "12px" gives 12, and the unit is dropped.
    char* end = nullptr;
    double value = std::strtod(text.c_str(), &end);
    return end == text.c_str() || !std::isfinite(value) ? otherwise : value;
}

static cairo_matrix_t step(const std::string& name, const std::vector<double>& given) {
    auto value = [&](size_t i) { return i < given.size() ? given[i] : 0; };
    cairo_matrix_t matrix;
    cairo_matrix_init_identity(&matrix);
    if (name == "matrix") {
        cairo_matrix_init(&matrix, value(0), value(1), value(2), value(3), value(4), value(5));
    } else if (name == "translate") {
        cairo_matrix_init_translate(&matrix, value(0), value(1));
    } else if (name == "scale") {
        cairo_matrix_init_scale(&matrix, value(0), given.size() > 1 ? value(1) : value(0));
    } else if (name == "rotate") {
        // Cairo puts each new step before the ones already there, so a point is moved by minus the
        // centre, turned, and moved back: rotate(90 10 0) leaves (10, 0) in its place.
        cairo_matrix_translate(&matrix, value(1), value(2));
        cairo_matrix_rotate(&matrix, value(0) * M_PI / 180);
        cairo_matrix_translate(&matrix, -value(1), -value(2));
    } else if (name == "skewX") {
        matrix.xy = std::tan(value(0) * M_PI / 180);
    } else if (name == "skewY") {
        matrix.yx = std::tan(value(0) * M_PI / 180);
    }
    return matrix;
}

cairo_matrix_t transformOf(pugi::xml_node node) {
    cairo_matrix_t all;
    cairo_matrix_init_identity(&all);
    static const std::regex call("(\\w+)\\s*\\(([^)]*)\\)");
    std::string text = property(node, "transform");
    for (std::sregex_iterator it(text.begin(), text.end(), call), end; it != end; ++it) {
        std::string values = (*it)[2];
        std::replace(values.begin(), values.end(), ',', ' ');
        std::vector<double> given;
        for (char *at = values.data(), *next; given.size() < 6; at = next) {
            double value = std::strtod(at, &next);
            if (next == at)
                break;
            given.push_back(value);
        }
        cairo_matrix_t one = step((*it)[1], given);
        // The last call of the list acts first: "translate(10,0) scale(2)" takes x = 1 to 2 and
        // then to 12.
        cairo_matrix_multiply(&all, &one, &all);
    }
    return all;
}

std::string nameOf(pugi::xml_node node) {
    static const std::regex automatic(
        "(g|path|rect|text|tspan|use|image|svg|circle|ellipse|line|polyline|polygon|"
        "layer|flowRoot|clipPath|mask|defs|stop|filter)[-_]?[0-9][-_0-9]*");
    std::string id = node.attribute("id").value();
    // The whole id must fit the pattern: "g17" is no name, but "scene.g17" gives "g17".
    if (std::regex_match(id, automatic))
        return {};
    return id.substr(id.rfind('.') + 1);
}
