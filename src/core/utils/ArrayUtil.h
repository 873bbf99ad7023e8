// Searches in lists of plain data that the standard library does not give. Nothing uses them yet.
#pragma once

#include "platform/basics/Json.h"

namespace ArrayUtil {

// The null that is nearest to `start`, forwards first; -1 without one. A start beyond the end is given back.
int getNearestNullIndex(const Json& list, int start = 0);

// Unless `isStrict`, the number 1 equals the text "1". Null where nothing matches.
Json getItemByProperty(const Json& list, std::string_view property, const Json& value);
Json removeItemByProperty(Json& list, std::string_view property, const Json& value,
                          bool isStrict = false); // the last one

}
