// The pictures and sounds that the robots of one test program have met so far. To decode them anew was half
// of each start. Only a file with the very same bytes counts as known, so a damaged one is noticed as ever.
#pragma once

#include "platform/machine/Sound.h"
#include "resource/AssetFile.h"

#include <map>
#include <mutex>

namespace DecodedAssets {

// What `decode` makes of the bytes, or made of them before. Each machine decodes on a thread of its own.
template <class Asset> Asset rememberOr(ByteView bytes, const std::function<Asset()>& decode) {
    static std::mutex mutex;
    static std::map<std::string, Asset, std::less<>> known;
    const std::lock_guard lock(mutex);
    if (const auto found = known.find(bytes.text()); found != known.end())
        return found->second;
    Asset asset = decode();
    if (asset)
        known.emplace(bytes.text(), asset);
    return asset;
}

inline std::optional<Bitmap> decodePicture(std::span<const uint8_t> bytes, std::string* problem) {
    return rememberOr<std::optional<Bitmap>>(bytes, [&] { return Bitmap::decode(bytes, problem); });
}

inline std::shared_ptr<Sound> decodeSound(ByteView bytes, std::string& problem) {
    return rememberOr<std::shared_ptr<Sound>>(bytes, [&] { return Sound::decode(bytes, problem); });
}

}
