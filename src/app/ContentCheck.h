#pragma once

#include "platform/basics/Json.h"

#include <string>

// What keeps the game from using a JSON file of an asset pack that a server has published, or nothing. `name`
// is the file's without its ending; `pack` is empty for one that takes no other's place.
std::string findContentProblem(const std::string& pack, const std::string& name, const Json& content);
