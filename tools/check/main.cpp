// Refuses built content that a phone would refuse, in the same words: players would be the only ones to see
// it.
#include "core/Log.h"
#include "platform/basics/Codec.h"
#include "platform/basics/Json.h"
#include "published/PublishedFile.h"

#include <filesystem>
#include <fstream>
#include <iostream>
#include <iterator>
#include <nlohmann/json.hpp>

namespace fs = std::filesystem;

// An empty return means that nothing is wrong with the file. Otherwise it is the parser's message,
// or what findFileProblem says of the parsed data.
static std::string findProblem(const fs::path& file, const std::string& name, const HasPack& hasPack) {
    std::ifstream stream(file, std::ios::binary);
    std::string text(std::istreambuf_iterator<char>(stream), {}), problem;
    // The very first byte decides: anything but a brace or a bracket, even a space, sends the text
    // through the Base64 decoder.
    if (!text.starts_with('{') && !text.starts_with('[')) // how the game keeps some files
        text = ByteView(Base64Fast::decode(text)).text();
    const auto json = parseJson(text, file.filename().string(), &problem);
    return json ? findFileProblem(name, *json, hasPack) : problem;
}

int main(int count, char** words) {
    if (count != 2) {
        std::cerr << "content_check FOLDER, where the content was built\n";
        return 2;
    }
    const fs::path folder = words[1];
    Log::onTrace = [](const std::string& line) { std::cerr << line << "\n"; };
    Log::defaultPriority = Log::ERROR_PRIORITY;
    bool isSound = true;
    const auto check = [&](const fs::path& root, const std::string& fixedName, const HasPack& hasPack) {
        for (const auto& entry : fs::recursive_directory_iterator(root)) {
            const fs::path& file = entry.path();
            if (file.extension() != ".json")
                continue;
            const std::string name = fixedName.empty() ? file.stem().string() : fixedName;
            const std::string problem = findProblem(file, name, hasPack);
            if (!problem.empty())
                std::cerr << file.lexically_relative(root).string() << ": " << problem << "\n";
            // A bad file doesn't end the walk, so one run names all bad files of a folder.
            isSound &= problem.empty();
        }
    };
    for (const auto& device : fs::directory_iterator(folder / "install/assets"))
        if (device.is_directory())
            check(device.path(), "",
                  [&](const std::string& pack) { return fs::exists(device.path() / pack); });
    // The events folder may be absent. Its files bear the names of events but are judged as
    // "levels", and any pack they name counts as present, for there is no device folder to look it
    // up in.
    if (fs::exists(folder / "server/events"))
        check(folder / "server/events", "levels", [](const std::string&) { return true; });
    // A script can tell the outcomes apart: 0 for sound content, 1 for a problem in some file, 2
    // for a wrong call.
    return isSound ? 0 : 1;
}
