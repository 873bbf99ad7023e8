// Turns the sources under content/ into what the game loads, and shows drawings to those who draw them.
#include "Content.h"
#include "Look.h"
#include "Packs.h"

#include <algorithm>
#include <charconv>
#include <iostream>
#include <malloc.h>
#include <regex>

static const char* USAGE = "content build OUT [--cache FOLDER] [--platform AND_SD]\n"
                           "content paper PACK/NAME|FILE.svg\n"
                           "content preview PACK/NAME|FILE.svg OUT.png [--size PIXELS] [--grey]\n"
                           "content sheet PACK OUT.png [--size PIXELS] [--grey]\n";

// The folder with paper.svg, found from where we stand upwards.
static fs::path findContent() {
    // The walk ends at the root, the one path that is its own parent. The check comes after the
    // search, so the root itself is looked at too.
    for (fs::path at = fs::current_path();; at = at.parent_path()) {
        if (fs::exists(at / "content/paper.svg"))
            return at / "content";
        if (at == at.parent_path())
            throw std::runtime_error("no content/paper.svg here or above");
    }
}

// The places are in order of preference and the first regular file wins: the name as a path of its
// own, then the pack's folder, then its atlas folders. For "forest/tree" the pack is
// content/packs/forest and the file is tree.svg.
static fs::path findDrawing(const fs::path& content, const std::string& name) {
    const fs::path path = name, pack = content / "packs" / path.parent_path();
    const std::string fileName = path.filename().string() + ".svg";
    std::vector<fs::path> places = {path, pack / fileName};
    // A path to a drawing elsewhere need not name a pack, so atlas folders are listed only where
    // there is a folder to list them from.
    if (fs::is_directory(pack))
        for (const auto& [folder, atlas] : atlasFolders(pack))
            places.push_back(folder / fileName);
    for (const fs::path& file : places)
        if (fs::is_regular_file(file))
            return file;
    throw std::runtime_error("no drawing " + name);
}

// Its screens and dialogs, and the textures of all its atlases.
static std::vector<fs::path> drawingsOf(const fs::path& pack) {
    std::vector<fs::path> files = filesIn(pack, ".svg");
    if (fs::is_directory(pack))
        for (const auto& [folder, atlas] : atlasFolders(pack))
            std::ranges::copy(filesIn(folder, ".svg"), std::back_inserter(files));
    // An empty list ends here, so sheet() always has at least one drawing to show.
    if (files.empty())
        throw Complaint(pack, "is no pack with drawings");
    return files;
}

// What is made is kept for all work trees of this user.
static fs::path defaultCache() {
    // A variable that is set but empty counts as not set, here and for HOME. Without either, the
    // cache goes to the system's temporary folder.
    if (const char* cache = std::getenv("XDG_CACHE_HOME"); cache && *cache)
        return fs::path(cache) / "paper-theatre";
    const char* home = std::getenv("HOME");
    return (home && *home ? fs::path(home) / ".cache" : fs::temp_directory_path()) / "paper-theatre";
}

// Takes its own copy of the words because options are cut out of it wherever they stand. What is
// left must be a command with its exact number of operands. An option that is unknown, or that
// lacks its value at the end, stays among the words.
static int run(std::vector<std::string> words) {
    LookOptions look;
    fs::path cache = defaultCache();
    Platform platform;
    for (size_t i = 0; i < words.size();) {
        // How many words the option used up; 0 means that this word is no option.
        size_t taken = 0;
        if (words[i] == "--grey") {
            look.grey = true;
            taken = 1;
        } else if (words[i] == "--size" && i + 1 < words.size()) {
            const std::string& size = words[i + 1];
            const auto read = std::from_chars(size.data(), size.data() + size.size(), look.size);
            // Reading must reach the end of the word, so "64px" is refused although it begins with
            // a number.
            if (read.ptr != size.data() + size.size() || look.size < 1 || look.size > 8192)
                throw std::runtime_error("--size wants a number of pixels from 1 to 8192");
            taken = 2;
        } else if (words[i] == "--cache" && i + 1 < words.size()) {
            cache = words[i + 1];
            taken = 2;
        } else if (words[i] == "--platform" && i + 1 < words.size()) {
            platform.code = words[i + 1];
            if (!std::regex_match(platform.code, std::regex("(AND|IOS|EMU|WEB)_(HD|SD)")))
                throw std::runtime_error("no platform " + platform.code + "; try AND_SD or IOS_HD");
            taken = 2;
        }
        words.erase(words.begin() + i, words.begin() + i + taken);
        // After a cut the next word has slid to this index, so only a word that stays moves it on.
        // In "sheet --size 64 forest out.png" index 1 is looked at twice, first as --size and then
        // as forest.
        i += taken == 0;
    }
    if (words.size() == 2 && words[0] == "build") {
        buildContent(findContent(), fs::absolute(words[1]), cache, platform);
        return 0;
    }
    if (words.size() == 2 && words[0] == "paper") {
        // A drawing may be a link to another one, and must stay a link.
        lendPaper(fs::canonical(findDrawing(findContent(), words[1])), findContent() / "paper.svg");
        return 0;
    }
    bool onePicture = words.size() == 3 && words[0] == "preview";
    if (!onePicture && !(words.size() == 3 && words[0] == "sheet")) {
        std::cerr << USAGE;
        // Wrong usage ends with 2, while a command that fails with an exception ends with 1 in
        // main().
        return 2;
    }
    fs::path content = findContent();
    Paper paper(content / "paper.svg");
    Picture picture = onePicture ? preview(findDrawing(content, words[1]), paper, look)
                                 : sheet(drawingsOf(content / "packs" / words[1]), paper, look);
    writeFile(fs::absolute(words[2]), picture.toPng());
    return 0;
}

int main(int count, char** arguments) {
    // Every sheet of paper takes a few large buffers for a moment. Keeping them is faster than having the
    // system clear new ones each time.
    constexpr int MEGABYTE = 1 << 20;
    // Blocks below the first limit come from the heap instead of a mapping of their own, and the
    // heap gives memory back only when more than 256 MB lie free at its top. On 64-bit systems
    // glibc accepts no mapping threshold above 32 MB.
    mallopt(M_MMAP_THRESHOLD, 32 * MEGABYTE);
    mallopt(M_TRIM_THRESHOLD, 256 * MEGABYTE);
    mallopt(M_TOP_PAD, 64 * MEGABYTE);
    try {
        return run({arguments + 1, arguments + count});
    } catch (const std::exception& complaint) {
        std::cerr << complaint.what() << "\n";
        return 1;
    }
}
