// Base64, digests, zip archives and LZMA.
#pragma once

#include "platform/basics/Bytes.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Base64Fast {

std::string encode(ByteView bytes);
// Closing "=" may be missing. The first character that is no Base64 ends the text.
Bytes decode(std::string_view text);
inline std::string encodeString(std::string_view text) {
    return encode(text);
}
inline std::string decodeToString(std::string_view text) {
    return std::string(ByteView(decode(text)).text());
}

}

// As lower-case hexadecimal digits.
std::string md5(ByteView bytes);
std::string sha1(ByteView bytes);

// The functions below refuse what unpacks to more than this, so that no archive fills memory or disk.
constexpr uint64_t LARGEST_UNPACKED = uint64_t{1} << 30;

// LZMA as `.xz` or as the older `.lzma`, found out from the bytes. None when they are neither or broken;
// `problem` then says why.
std::optional<Bytes> unpackLzma(ByteView packed, std::string* problem = nullptr,
                                uint64_t limit = LARGEST_UNPACKED);
enum class LzmaForm { XZ, LZMA };
Bytes packLzma(ByteView bytes, LzmaForm form = LzmaForm::XZ);

// A zip archive. Its entries have plain relative names; one that would leave its folder, or is a link, is
// left out with a line in the log.
class ZipArchive {
public:
    struct Entry {
        std::string name; // "pack/picture.png"
        uint64_t size = 0;
        bool folder = false;
    };

    // `name` is for the log. None, with the reason in `problem`, when it is no archive or too large.
    static std::optional<ZipArchive> open(Bytes archive, std::string_view name,
                                          std::string* problem = nullptr, uint64_t limit = LARGEST_UNPACKED);
    ZipArchive(ZipArchive&&) noexcept;
    ZipArchive& operator=(ZipArchive&&) noexcept;
    ~ZipArchive();

    int count() const { return static_cast<int>(_entries.size()); }
    const Entry& entry(int index) const { return _entries[index]; }
    std::optional<Bytes> read(int index, std::string* problem = nullptr) const;

private:
    struct Source;
    ZipArchive(std::unique_ptr<Source> source, std::vector<Entry> entries);
    std::unique_ptr<Source> _source;
    std::vector<Entry> _entries;
};
