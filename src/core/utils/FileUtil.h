// The game's files as its features use them. Some lie in the storage as Base64 text, so that nobody reads or
// changes a price list with a text editor; whoever reads and writes them here doesn't notice.
#pragma once

#include "platform/basics/Bytes.h"
#include "platform/basics/Json.h"

#include <functional>
#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>

namespace FileUtil {

inline constexpr const char* LOG = "framework.utils.file";
inline constexpr std::string_view APP_STORAGE_URL_PREFIX = "app-storage:/";

// "app-storage:/assets/" for "assets/"; "" stays "". Everything below takes names in both forms.
std::string treatAppStorageURL(std::string_view path);

// Every file whose path holds one of these names is kept as Base64 text.
void addFileNamesToEncode(std::initializer_list<std::string_view> names);
// With `anyExtension` a bare name will do: "hero_config" for "hero_config.json".
bool checkIfFileIsEncodable(std::string_view path, bool anyExtension = false);

Bytes encodeBase64(ByteView content);
Bytes decodeBase64(ByteView text);

// `isInstalled` looks into the installed package instead of the storage. Without `isDecoded` or `isEncoded`
// a file is read or written as it lies there.
bool checkExists(std::string_view path, bool isInstalled = false);
std::optional<Bytes> read(std::string_view path, bool isDecoded = true, bool isInstalled = false);
// What the game came with under this asset's name, such as "levels"; null for none.
Json readInstalledAsset(const std::string& name);
// False when the disk is too full for so many bytes. The player is then told.
bool hasRoom(uint64_t size);
void diskIsFull(); // something else has found no room
// Who tells the player. It is asked at once where the disk was full before.
void setFullDiskTeller(std::function<void()> tell);
// Writes in the background and calls back once, after the same question.
void write(std::string_view path, Bytes content, std::function<void(bool success)> done = nullptr,
           bool isEncoded = true);
bool writeNow(std::string_view path, ByteView content, bool isEncoded = true);

// JSON that was packed with LZMA.
std::optional<Json> uncompressJson(ByteView packed, std::string_view fileName);

// Of the installed package, or else of the storage; none for a missing folder.
std::vector<std::string> getFileNamesForApplicationDirectory(std::string_view path, bool isStorage = false);
void tryTraceAppStoreFiles(); // everything in the storage, into the log

}
