// The pictures, sounds and objects that one test program has met so far, since decoding them anew was half of
// each start. Only a file with the very same bytes counts as known, so a damaged one is noticed as ever.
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

inline std::optional<Bitmap> decodePicture(ByteView file, std::string* problem) {
    return rememberOr<std::optional<Bitmap>>(file, [&] { return Bitmap::decodeFile(file, problem); });
}

inline std::shared_ptr<Sound> decodeSound(ByteView file, std::string& problem) {
    return rememberOr<std::shared_ptr<Sound>>(file, [&] { return Sound::decode(file, problem); });
}

inline std::shared_ptr<const Json> decodeObject(ByteView file, const std::string& path,
                                                std::string* problem) {
    return rememberOr<std::shared_ptr<const Json>>(
        file, [&] { return AssetFile::parseObject(file, path, problem); });
}

inline void use() {
    AssetFile::decodePicture = decodePicture;
    AssetFile::decodeSound = decodeSound;
    AssetFile::decodeObject = decodeObject;
}

}
