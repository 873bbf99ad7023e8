// A source of random numbers that a seed repeats exactly, on every machine.
#pragma once

#include <cstdint>
#include <utility>

class Random {
public:
    explicit Random(uint64_t seed = 1) : _state(seed) {}

    uint64_t next() {
        uint64_t value = (_state += 0x9E3779B97F4A7C15ull);
        value = (value ^ (value >> 30)) * 0xBF58476D1CE4E5B9ull;
        value = (value ^ (value >> 27)) * 0x94D049BB133111EBull;
        return value ^ (value >> 31);
    }

    // From 0 up to, but never, 1.
    double unit() { return static_cast<double>(next() >> 11) * 0x1.0p-53; }

    // From 0 to count - 1; 0 where there is nothing to choose from.
    int below(int count) {
        return count <= 1
                   ? 0
                   : static_cast<int>(
                         (static_cast<unsigned __int128>(next()) * static_cast<unsigned>(count)) >> 64);
    }

    // Both ends included.
    int between(int low, int high) { return low + below(high - low + 1); }

    // From 0 to count - 1, but never `last` where there is another. After -1, as the first draw, the highest
    // is left out.
    int getNextRandomIndex(int last, int count) {
        return count <= 1 ? 0 : (last + 1 + below(count - 1)) % count;
    }

    template <class List> void shuffle(List& list) {
        for (int last = static_cast<int>(list.size()) - 1; last > 0; --last)
            std::swap(list[last], list[below(last + 1)]);
    }

private:
    uint64_t _state;
};
