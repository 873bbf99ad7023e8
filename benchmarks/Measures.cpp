/*
 * Replaces the global new and delete with malloc and free to count allocations, and turns the
 * reading of a processor clock into seconds.
 */
#include "Measures.h"

#include <cstdlib>
#include <new>

int64_t allocations = 0;

void* operator new(size_t size) {
    allocations++;
    if (void* memory = std::malloc(size))
        return memory;
    throw std::bad_alloc();
}

void operator delete(void* memory) noexcept {
    std::free(memory);
}

void operator delete(void* memory, size_t) noexcept {
    std::free(memory);
}

double processorSeconds(clockid_t whose) {
    timespec time{};
    clock_gettime(whose, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}
