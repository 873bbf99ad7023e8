// One file of an asset pack: where it lies, and what it holds once it was read and decoded.
#pragma once

#include "platform/basics/Json.h"
#include "platform/display/Bitmap.h"
#include "platform/machine/Sound.h"

#include <memory>
#include <optional>
#include <string>

class Folder;

struct AssetFile {
    // "assets/AND_HD/sound/click.mp3", with or without "app-storage:/" before it, or an address of the web.
    explicit AssetFile(std::string path);

    std::string path;
    std::string name; // "click"
    std::string kind; // "mp3", in lower case
    bool isRemote;

    bool isSound() const { return kind == "mp3" || kind == "mpeg"; }

    void read(); // here and now; for small ones, but not for sounds
    bool isDamaged() const {
        return !problem.empty() || (kind == "json" && !object) || (kind == "xml" && !isXml);
    }
    // Where a sound copy came with the game, a damaged file is read again.
    void mend();
    // Decodes the picture, the sound or the JSON. Works on any thread.
    void take(ByteView content);
    // Whoever starts the game many times in one process may remember what is decoded here.
    static inline auto* decodePicture = &Bitmap::decodeFile;
    static inline auto* decodeSound = &Sound::decode;
    static std::shared_ptr<const Json> parseObject(ByteView text, const std::string& path,
                                                   std::string* problem);
    static inline auto* decodeObject = &parseObject;

    Bytes bytes; // of what is none of the following
    std::optional<Bitmap> picture;
    std::shared_ptr<Sound> sound;
    std::shared_ptr<const Json> object;
    bool wasRead = false, isXml = false, isBrokenJson = false;
    std::string problem; // one line, where the content is broken

    // Where the game keeps a file or a folder of its assets: in the storage, or, as long as nothing newer was
    // kept there, where it was installed.
    static const Folder& placeOf(std::string_view path);
    static bool isJson(ByteView content); // by its first sign

private:
    bool _isEncoded; // kept as Base64 text
};
