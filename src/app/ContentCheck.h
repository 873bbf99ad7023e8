#pragma once

#include "published/PublishedFile.h"

// What keeps the game from using a JSON file of an asset pack that a server has published, or nothing: what
// is wrong in the file by itself, and what it lacks of that with which the game was installed. `name` is the
// file's without its ending; `pack` is empty for one that takes no other's place.
std::string findContentProblem(const std::string& pack, const std::string& name, const Json& content,
                               const HasPack& hasPack);
