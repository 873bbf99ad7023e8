// What a server has published and the game can't use, by the SHA-1 of its content. None of it is fetched
// again, unless by another version of the game, which may know better.
#pragma once

#include <string>

struct VersionEntry;

namespace RefusedFiles {

void add(const std::string& digest);
bool contains(const VersionEntry& entry);

}
