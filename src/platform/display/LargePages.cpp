#include "platform/display/LargePages.h"

#include <cstdint>
#include <cstdlib>

#if defined(__GLIBC__) && !defined(__SANITIZE_ADDRESS__)

#include <malloc.h>
#include <sys/mman.h>
#include <thread>
#include <utility>

constexpr size_t LARGE_PAGE = size_t{2} << 20;
static uintptr_t firstUntouchedPage = 0;

// The room is only reserved: memory counts once it is written to.
void useLargePages() {
    constexpr size_t ROOM = size_t{512} << 20;
    static bool isDone = false;
    if (isDone)
        return;
    isDone = true;
    mallopt(M_ARENA_MAX, 1); // pictures are decoded on another thread, which would get small pages of its own
    mallopt(M_MMAP_THRESHOLD, 1 << 30);
    mallopt(M_TRIM_THRESHOLD, INT32_MAX);
    void* room = std::malloc(ROOM);
    if (!room)
        return;
    const uintptr_t first = (reinterpret_cast<uintptr_t>(room) + LARGE_PAGE - 1) / LARGE_PAGE * LARGE_PAGE;
    madvise(reinterpret_cast<void*>(first), ROOM - LARGE_PAGE, MADV_HUGEPAGE);
    std::free(room);
    firstUntouchedPage = first;
}

void touchLargePagesAhead() {
    constexpr size_t FOR_THE_START = size_t{256} << 20;
    const uintptr_t first = std::exchange(firstUntouchedPage, 0);
    if (!first)
        return;
    // The system leaves alone what is in use already.
    std::thread([first] {
        for (uintptr_t page = first; page < first + FOR_THE_START; page += LARGE_PAGE)
            madvise(reinterpret_cast<void*>(page), LARGE_PAGE, MADV_POPULATE_WRITE);
    }).detach();
}

#else

void useLargePages() {}
void touchLargePagesAhead() {}

#endif
