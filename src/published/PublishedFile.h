// What is wrong in a file of the game's content by itself: a level that can't be read, goods without a price,
// a land without its drawing. The content build asks before anything is published, and the phone again before
// it takes what a server offers, so both say the same.
#pragma once

#include "platform/basics/Json.h"

#include <functional>
#include <string>

// Whether a pack of this name is published beside the file.
using HasPack = std::function<bool(const std::string& pack)>;

// One line that says what is wrong and where, or nothing. `name` is the file's without its ending; files that
// this doesn't know may hold anything.
std::string findFileProblem(const std::string& name, const Json& content, const HasPack& hasPack);

// The same for the goods of the shop alone, which a server may also send in an answer.
std::string findPriceProblem(const Json& shopItems);
