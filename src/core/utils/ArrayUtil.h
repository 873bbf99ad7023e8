// What the standard library does not give for lists.
#pragma once

#include "core/utils/MathUtil.h"

namespace ArrayUtil {

// In each pass two places chosen by chance are swapped, as many times as the list is long.
template <class List> void shuffled(List& list, int passes = 1) {
    const int length = static_cast<int>(list.size());
    for (int swap = 0; swap < length * passes; ++swap) {
        const int first = MathUtil::random.below(length), second = MathUtil::random.below(length);
        std::swap(list[first], list[second]);
    }
}

}
