// What a drawing says about an element, be it as an attribute or inside `style`.
#pragma once

#include "Tools.h"

#include <cairo.h>
#include <pugixml.hpp>

std::string property(pugi::xml_node node, std::string_view name);
// The same, or what it takes from the groups around it.
std::string inherited(pugi::xml_node node, std::string_view name);
double number(const std::string& text, double otherwise);

// From the element's own units to those around it.
cairo_matrix_t transformOf(pugi::xml_node node);

// The name that code looks up: the id's part after its last dot. None where the id came from a drawing
// program (path1234, g17), for such an element is only paint.
std::string nameOf(pugi::xml_node node);
