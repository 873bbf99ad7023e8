// The art that the robots of one test program have seen so far. To decode it anew was half of each start.
// Only a file with the very same bytes counts as known, so a damaged one is noticed as ever.
#pragma once

#include "resource/AssetFile.h"

#include <map>
#include <mutex>

namespace DecodedPictures {

inline std::optional<Bitmap> decode(std::span<const uint8_t> bytes, std::string* problem) {
    static std::mutex mutex;                                 // each machine decodes on a thread of its own
    static std::map<std::string, Bitmap, std::less<>> known; // by the files' bytes
    const std::lock_guard lock(mutex);
    const std::string_view content = ByteView(bytes).text();
    if (const auto found = known.find(content); found != known.end())
        return found->second;
    auto picture = Bitmap::decode(bytes, problem);
    if (picture)
        known.emplace(content, *picture);
    return picture;
}

}
