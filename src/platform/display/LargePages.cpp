#include "platform/display/LargePages.h"

#include <cstdint>
#include <cstdlib>

#if defined(__GLIBC__) && !defined(__SANITIZE_ADDRESS__)

#include <malloc.h>
#include <sys/mman.h>

// The room is only reserved: memory counts once it is written to.
void useLargePages() {
    constexpr size_t ROOM = size_t{512} << 20, PAGE = size_t{2} << 20;
    static bool isDone = false;
    if (isDone)
        return;
    isDone = true;
    mallopt(M_MMAP_THRESHOLD, 1 << 30);
    mallopt(M_TRIM_THRESHOLD, INT32_MAX);
    void* room = std::malloc(ROOM);
    if (!room)
        return;
    const uintptr_t first = (reinterpret_cast<uintptr_t>(room) + PAGE - 1) / PAGE * PAGE;
    madvise(reinterpret_cast<void*>(first), ROOM - PAGE, MADV_HUGEPAGE);
    std::free(room);
}

#else

void useLargePages() {}

#endif
