/*
 * Keeps a running sum of the heap bytes that this program holds, by putting its own operators new
 * and delete in place of the library's. The forms of new lead to counted, which adds the size of
 * the block, and the forms of delete lead to give, which subtracts it and frees. The sum is one
 * atomic, so threads may allocate at the same time.
 */
#include "plays/robot/OwnMemory.h"

#include <atomic>
#include <cstdlib>
#include <malloc.h>
#include <new>

// Zero before any constructor of a global object runs, so what those allocate is counted too.
static std::atomic<int64_t> heldBytes;

int64_t ownMemory() {
    return heldBytes;
}

static void* counted(void* memory) {
    if (!memory)
        throw std::bad_alloc();
    // The usable size can be more than was asked for. give asks the same function about the same
    // block, so the two sides cancel out.
    heldBytes += static_cast<int64_t>(malloc_usable_size(memory));
    return memory;
}

static void give(void* memory) {
    // Has to come before free, because a freed block can't be asked for its size.
    heldBytes -= static_cast<int64_t>(malloc_usable_size(memory));
    std::free(memory);
}

static void* aligned(size_t size, std::align_val_t alignment) {
    const size_t step = static_cast<size_t>(alignment);
    // aligned_alloc wants a multiple of the alignment: 20 bytes at step 16 become (20 + 15) / 16 *
    // 16 = 32.
    return counted(std::aligned_alloc(step, (size + step - 1) / step * step));
}

// All forms, because the sanitizers have their own of whatever is missing here.
void* operator new(size_t size) {
    // malloc(0) may return null, which counted would take for a failure.
    return counted(std::malloc(size ? size : 1));
}
void* operator new(size_t size, const std::nothrow_t&) noexcept {
    return operator new(size);
}
void* operator new[](size_t size, const std::nothrow_t&) noexcept {
    return operator new(size);
}
void* operator new[](size_t size) {
    return operator new(size);
}
void* operator new(size_t size, std::align_val_t alignment) {
    return aligned(size, alignment);
}
void* operator new[](size_t size, std::align_val_t alignment) {
    return aligned(size, alignment);
}
void operator delete(void* memory) noexcept {
    give(memory);
}
void operator delete[](void* memory) noexcept {
    give(memory);
}
void operator delete(void* memory, size_t) noexcept {
    give(memory);
}
void operator delete[](void* memory, size_t) noexcept {
    give(memory);
}
void operator delete(void* memory, std::align_val_t) noexcept {
    give(memory);
}
void operator delete[](void* memory, std::align_val_t) noexcept {
    give(memory);
}
void operator delete(void* memory, size_t, std::align_val_t) noexcept {
    give(memory);
}
void operator delete[](void* memory, size_t, std::align_val_t) noexcept {
    give(memory);
}
