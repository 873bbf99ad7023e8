// What the standard library does not give for lists. The game only shuffles; nothing uses the rest yet.
#pragma once

#include "core/utils/MathUtil.h"
#include "platform/basics/Json.h"

namespace ArrayUtil {

// In each pass two places chosen by chance are swapped, as many times as the list is long.
template <class List> void shuffled(List& list, int passes = 1) {
    const int length = static_cast<int>(list.size());
    for (int swap = 0; swap < length * passes; ++swap) {
        const int first = MathUtil::random.below(length), second = MathUtil::random.below(length);
        std::swap(list[first], list[second]);
    }
}

// What each item holds under this property; null for an item that lacks it.
Json getSubArrayByProperty(const Json& list, std::string_view property);
// A list as it is, an object's values as a list, and null for null, false, 0 and "".
Json toArray(const Json& value);
// The null that is nearest to `start`, forwards first; -1 without one. A start beyond the end is given back.
int getNearestNullIndex(const Json& list, int start = 0);

// Unless `isStrict`, the number 1 equals the text "1". Null where nothing matches.
Json getItemByProperty(const Json& list, std::string_view property, const Json& value);
Json removeItemByProperty(Json& list, std::string_view property, const Json& value,
                          bool isStrict = false); // the last one

}
