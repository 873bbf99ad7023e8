/*
 * Works out a file's name and kind from its path, then decodes its content into a picture, a
 * sound, a JSON object or plain bytes. read() fetches the content, take() decodes it, and mend()
 * makes one more attempt from a new copy if the result is damaged.
 */
#include "resource/AssetFile.h"

#include "core/utils/FileUtil.h"
#include "platform/basics/Codec.h"
#include "platform/machine/Machine.h"
#include "resource/AssetRepair.h"

#include <nlohmann/json.hpp>

namespace {

std::string lowerCase(std::string text) {
    for (char& letter : text)
        letter = static_cast<char>(std::tolower(static_cast<unsigned char>(letter)));
    return text;
}

char firstSign(ByteView content) {
    std::string_view text = content.text();
    // Skips a UTF-8 byte order mark, which would otherwise count as the first sign. Blank content
    // gives 0.
    if (text.starts_with("\xEF\xBB\xBF"))
        text.remove_prefix(3);
    size_t first = text.find_first_not_of(" \t\r\n");
    return first == std::string_view::npos ? 0 : text[first];
}

}

bool AssetFile::isJson(ByteView content) {
    const char first = firstSign(content);
    return first == '{' || first == '[';
}

AssetFile::AssetFile(std::string place) : path(std::move(place)), isRemote(path.find("://") != path.npos) {
    // isRemote was already found from the path as it was given; the prefix is dropped only now.
    if (path.starts_with(FileUtil::APP_STORAGE_URL_PREFIX))
        path.erase(0, FileUtil::APP_STORAGE_URL_PREFIX.size());
    // Only an address has a query or fragment to cut off; in a local file name these signs stay.
    std::string file = path.substr(0, isRemote ? path.find_first_of("?#") : path.npos);
    file.erase(0, file.rfind('/') + 1);
    // The last dot divides: "levels.v2.JSON" gives the name "levels.v2" and the kind "json".
    // Without a dot the kind is empty.
    name = file.substr(0, file.rfind('.'));
    kind = name.size() < file.size() ? lowerCase(file.substr(name.size() + 1)) : "";
    _isEncoded = FileUtil::checkIfFileIsEncodable(file, true);
}

void AssetFile::read() {
    if (auto content = placeOf(path).read(path))
        take(*content);
    mend();
}

void AssetFile::mend() {
    if (isRemote || !isDamaged())
        return;
    if (AssetRepair::copyAnew(path)) {
        *this = AssetFile(path);
        // Doesn't call read(), which would come back to mend(): the repair is tried once.
        if (auto content = placeOf(path).read(path))
            take(*content);
    }
    if (isDamaged())
        AssetRepair::leaveToUpdate(path);
}

void AssetFile::take(ByteView content) {
    wasRead = true;
    if (kind == "png" || kind == "jpg" || kind == "jpeg" || kind == "gif") {
        picture = decodePicture(content, &problem);
        return;
    }
    if (isSound()) {
        sound = decodeSound(content, problem);
        return;
    }
    // Declared out here because `content` may point into it until the end of the method.
    Bytes decoded;
    // A file that should be Base64 but already begins like JSON is taken as it stands.
    if (_isEncoded && !isJson(content))
        content = decoded = Base64Fast::decode(content.text());
    isXml = firstSign(content) == '<';
    if (isJson(content)) {
        object = decodeObject(content, path, &problem);
        isBrokenJson = !object;
    }
    // XML is kept as bytes too, and so is JSON that could not be parsed.
    if (!object)
        bytes = content.copy();
}

std::shared_ptr<const Json> AssetFile::parseObject(ByteView text, const std::string& path,
                                                   std::string* problem) {
    auto json = parseJson(text, path, problem);
    return json ? std::make_shared<const Json>(std::move(*json)) : nullptr;
}

const Folder& AssetFile::placeOf(std::string_view path) {
    const Machine& machine = Machine::current();
    // A file in the storage wins over the installed one. Where neither exists, the storage is
    // given.
    return machine.storage.exists(path) || !machine.install.exists(path) ? machine.storage : machine.install;
}
