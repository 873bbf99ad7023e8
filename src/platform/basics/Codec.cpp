/*
 * Turns bytes into Base64, digests and LZMA and back where there is a way back, and reads zip
 * archives held in memory. Packing and unpacking LZMA each set up a stream and share one loop that
 * feeds it and lets the output grow up to a limit. Opening a zip archive checks the names and
 * sizes of its entries without unpacking them; contents are unpacked one entry at a time when
 * read. Until then the archive object keeps the packed bytes, because the zip library reads
 * straight from them.
 */
#include "platform/basics/Codec.h"

#include "platform/basics/Report.h"
#include "platform/machine/Files.h"

#include <algorithm>
#include <array>
#include <lzma.h>
#include <openssl/evp.h>
#include <sys/stat.h>
#include <zip.h>

constexpr std::string_view BASE64_LETTERS =
    "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

std::string Base64Fast::encode(ByteView bytes) {
    // Each three bytes, or what is left of them, become four letters, and one more place takes the
    // zero that the encoder writes behind its text. 4 bytes need (4 + 2) / 3 * 4 = 8 letters and
    // that place.
    std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');
    auto* out = reinterpret_cast<unsigned char*>(text.data());
    // The encoder counts in int, so long content goes in pieces of whole groups.
    constexpr size_t PIECE = 3 << 20;
    // Only the last piece can end in "=", as the others are multiples of three. The zero behind a
    // piece is overwritten by the next one.
    for (size_t start = 0; start < bytes.size(); start += PIECE)
        out += EVP_EncodeBlock(out, bytes.data() + start,
                               static_cast<int>(std::min(PIECE, bytes.size() - start)));
    text.pop_back();
    return text;
}

Bytes Base64Fast::decode(std::string_view text) {
    static const auto VALUES = [] {
        std::array<int8_t, 256> values;
        values.fill(-1);
        for (size_t value = 0; value < BASE64_LETTERS.size(); ++value)
            values[static_cast<uint8_t>(BASE64_LETTERS[value])] = static_cast<int8_t>(value);
        return values;
    }();

    Bytes bytes;
    // Up to three letters beyond the last full group add at most two bytes: 7 letters hold 42
    // bits, so 5 bytes.
    bytes.reserve(text.size() / 4 * 3 + 2);
    uint32_t bits = 0;
    int count = 0;
    for (char letter : text) {
        int value = VALUES[static_cast<uint8_t>(letter)];
        if (value < 0)
            break;
        // Old bits fall out at the top; only the lowest `count` are still needed. "TQ" is 19 and
        // 16, so bits are 19 * 64 + 16 = 1232 with count 12; shifted by 4 that is 77, an "M", and
        // the four bits left over are dropped.
        bits = bits << 6 | static_cast<uint32_t>(value);
        count += 6;
        if (count >= 8) {
            count -= 8;
            bytes.push_back(static_cast<uint8_t>(bits >> count));
        }
    }
    return bytes;
}

static std::string digest(ByteView bytes, const EVP_MD* kind) {
    std::array<unsigned char, EVP_MAX_MD_SIZE> result;
    unsigned length = 0;
    EVP_Digest(bytes.data(), bytes.size(), result.data(), &length, kind, nullptr);
    std::string text;
    // Only the first `length` bytes are filled, 16 for MD5 and 20 for SHA-1. The high half of a
    // byte comes first.
    for (unsigned index = 0; index < length; ++index) {
        text += "0123456789abcdef"[result[index] >> 4];
        text += "0123456789abcdef"[result[index] & 15];
    }
    return text;
}

std::string md5(ByteView bytes) {
    return digest(bytes, EVP_md5());
}

std::string sha1(ByteView bytes) {
    return digest(bytes, EVP_sha1());
}

// Runs everything through a coder that is set up; none when it stops with an error or grows too large.
static std::optional<Bytes> run(lzma_stream& stream, ByteView input, uint64_t limit, lzma_ret& result) {
    Bytes output(std::min<uint64_t>(limit, input.size() * 2 + 4096));
    stream.next_in = input.data();
    stream.avail_in = input.size();
    stream.next_out = output.data();
    stream.avail_out = output.size();
    // All input is there from the start, so the coder is told to finish at once. Cut-off input
    // ends the loop too: a coder that can get no further returns LZMA_BUF_ERROR.
    while ((result = lzma_code(&stream, LZMA_FINISH)) == LZMA_OK) {
        if (stream.avail_out > 0)
            continue;
        size_t filled = output.size();
        // `result` is still LZMA_OK here, and unpackLzma tells by this that the limit was the
        // reason.
        if (filled >= limit)
            return std::nullopt;
        output.resize(std::min<uint64_t>(limit, filled * 2));
        // Growing may move the buffer, so the coder needs the new address, behind what is already
        // written.
        stream.next_out = output.data() + filled;
        stream.avail_out = output.size() - filled;
    }
    if (result != LZMA_STREAM_END)
        return std::nullopt;
    output.resize(output.size() - stream.avail_out);
    return output;
}

std::optional<Bytes> unpackLzma(ByteView packed, std::string* problem, uint64_t limit) {
    // What a file says about its dictionary is allocated before the first byte is unpacked.
    constexpr uint64_t MOST_MEMORY = uint64_t{256} << 20;
    // The literal is split because the 7 would otherwise be read as a further hexadecimal digit.
    // Its length is given because the last of the six bytes is a zero.
    constexpr std::string_view XZ_START("\xFD"
                                        "7zXZ\0",
                                        6);
    lzma_stream stream = LZMA_STREAM_INIT;
    lzma_ret result = packed.text().starts_with(XZ_START) ? lzma_stream_decoder(&stream, MOST_MEMORY, 0)
                                                          : lzma_alone_decoder(&stream, MOST_MEMORY);
    std::optional<Bytes> bytes;
    if (result == LZMA_OK)
        bytes = run(stream, packed, limit, result);
    // Frees the coder's memory, after a failure as well.
    lzma_end(&stream);
    if (!bytes && problem)
        *problem = result == LZMA_FORMAT_ERROR     ? "is no LZMA data"
                   : result == LZMA_BUF_ERROR      ? "is cut off"
                   : result == LZMA_MEMLIMIT_ERROR ? "needs too much memory to unpack"
                   : result == LZMA_OK             ? "unpacks to too much"
                                                   : "is damaged";
    return bytes;
}

Bytes packLzma(ByteView bytes, LzmaForm form) {
    lzma_options_lzma options;
    lzma_lzma_preset(&options, LZMA_PRESET_DEFAULT);
    lzma_stream stream = LZMA_STREAM_INIT;
    lzma_ret result = form == LzmaForm::XZ ? lzma_easy_encoder(&stream, LZMA_PRESET_DEFAULT, LZMA_CHECK_CRC64)
                                           : lzma_alone_encoder(&stream, &options);
    std::optional<Bytes> packed;
    if (result == LZMA_OK)
        packed = run(stream, bytes, UINT64_MAX, result);
    lzma_end(&stream);
    // An empty result means failure, since even empty input packs to a header.
    return packed.value_or(Bytes{});
}

// What the zip library needs for as long as the archive is open. `places` runs in step with the
// archive's entries.
struct ZipArchive::Source {
    Bytes bytes;
    std::string name;
    zip_t* zip = nullptr;
    std::vector<zip_uint64_t> places; // of the entries, in the archive

    // Runs before `bytes` is destroyed, so the library lets go of the buffer while it still
    // exists.
    ~Source() {
        if (zip)
            zip_discard(zip);
    }

    std::string open() {
        // To the library nothing at all is an archive without entries.
        if (bytes.empty())
            return name + ": is empty";
        zip_error_t error;
        zip_error_init(&error);
        // The 0 leaves the buffer with `bytes`, which must not change or go away while `zip` is
        // open.
        zip_source_t* source = zip_source_buffer_create(bytes.data(), bytes.size(), 0, &error);
        // An archive that opens takes over the source; after a failure it is still ours to free.
        if (source && !(zip = zip_open_from_source(source, ZIP_RDONLY, &error)))
            zip_source_free(source);
        std::string problem = zip ? "" : name + ": " + zip_error_strerror(&error);
        zip_error_fini(&error);
        return problem;
    }

    bool isLink(zip_uint64_t place) const {
        zip_uint8_t system = 0;
        zip_uint32_t attributes = 0;
        zip_file_get_external_attributes(zip, place, 0, &system, &attributes);
        // Archives made on Unix keep the file mode in the upper 16 bits of the attributes.
        return system == ZIP_OPSYS_UNIX && S_ISLNK(attributes >> 16);
    }
};

std::optional<ZipArchive> ZipArchive::open(Bytes archive, std::string_view name, std::string* problem,
                                           uint64_t limit) {
    auto refuse = [&](std::string line) {
        if (problem)
            *problem = std::move(line);
        return std::nullopt;
    };
    auto source = std::make_unique<Source>();
    source->bytes = std::move(archive);
    source->name = name;
    if (std::string line = source->open(); !line.empty())
        return refuse(std::move(line));

    std::vector<Entry> entries;
    uint64_t total = 0;
    for (zip_uint64_t place = 0, count = zip_get_num_entries(source->zip, 0); place < count; ++place) {
        zip_stat_t facts;
        constexpr zip_uint64_t NEEDED = ZIP_STAT_NAME | ZIP_STAT_SIZE;
        if (zip_stat_index(source->zip, place, 0, &facts) != 0 || (facts.valid & NEEDED) != NEEDED)
            return refuse(source->name + ": entry " + std::to_string(place) + " is damaged");
        // The single size is compared first, so that a huge one cannot wrap the sum round to a
        // small number at the default limit. Entries that are left out further down count as well.
        if (facts.size > limit || (total += facts.size) > limit)
            return refuse(source->name + ": unpacks to more than " + std::to_string(limit) + " bytes");

        std::string_view given = facts.name;
        auto inside = insideName(given);
        if (!inside || source->isLink(place)) {
            report(source->name + ": left out an entry that would leave its folder: " + std::string(given));
            continue;
        }
        if (inside->empty())
            continue;
        bool folder = given.ends_with('/') || given.ends_with('\\');
        entries.push_back({std::move(*inside), facts.size, folder});
        // Left-out entries make the two numberings differ: without the second of three entries
        // `places` is {0, 2}, and entry 1 is read from place 2.
        source->places.push_back(place);
    }
    return ZipArchive(std::move(source), std::move(entries));
}

ZipArchive::ZipArchive(std::unique_ptr<Source> source, std::vector<Entry> entries)
    : _source(std::move(source)),
      _entries(std::move(entries)) {}
// These are defaulted here because destroying a Source needs its full definition, which the header
// lacks.
ZipArchive::ZipArchive(ZipArchive&&) noexcept = default;
ZipArchive& ZipArchive::operator=(ZipArchive&&) noexcept = default;
ZipArchive::~ZipArchive() = default;

std::optional<Bytes> ZipArchive::read(int index, std::string* problem) const {
    // Throws for an index out of range, which also covers the unchecked look into `places` below.
    const Entry& entry = _entries.at(index);
    zip_file_t* file = zip_fopen_index(_source->zip, _source->places[index], 0);
    std::string reason = file ? "" : zip_strerror(_source->zip);

    // The size it claims is only trusted as far as bytes really come. The read that finds the end also checks
    // the entry's sum.
    Bytes content;
    size_t filled = 0;
    while (reason.empty()) {
        constexpr uint64_t PIECE = 1 << 20;
        // The one byte extra leaves room for the read that finds the end, and shows when more
        // comes than was claimed. An entry of 10 bytes gets a buffer of 11; one that claims a
        // gigabyte starts with a megabyte and a byte.
        content.resize(std::min<uint64_t>(entry.size, std::max<uint64_t>(filled * 2, PIECE)) + 1);
        zip_int64_t count = zip_fread(file, content.data() + filled, content.size() - filled);
        if (count == 0)
            break;
        if (count < 0)
            reason = zip_file_strerror(file);
        else if ((filled += count) > entry.size)
            reason = "holds more than it says";
    }
    if (reason.empty() && filled < entry.size)
        reason = "is cut off";
    if (file)
        zip_fclose(file);
    if (!reason.empty()) {
        if (problem)
            *problem = _source->name + ": " + entry.name + ": " + reason;
        return std::nullopt;
    }
    content.resize(filled);
    return content;
}
