// An entry of a table of types. The ids are known to level files and saves.
#pragma once

#include <string>

struct NamedType {
    int id = 0;
    const char* name = "";

    std::string toString() const { return std::string("name:") + name; }
    constexpr bool operator==(const NamedType& other) const { return id == other.id; }
};
