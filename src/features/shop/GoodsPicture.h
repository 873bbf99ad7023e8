// Puts pictures of goods into the places that a drawing keeps for them.
#pragma once

#include "resource/AssetManagerExt.h"

class Container;

// In the middle of the holder and as large as fits, in place of the last one. "" leaves the holder empty.
void showGoodsPicture(const AssetManagerExt& pack, const std::string& name, Container& holder);
