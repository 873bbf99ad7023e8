// A level that a server has published. One that can be read is played, too.
#include "fuzz/Fuzz.h"

#include "Simulation.h"
#include "match3/board/level/LevelCatalogue.h"
#include "tools/TestMachine.h"

std::vector<Bytes> filesToDamage() {
    std::vector<Bytes> files;
    for (const auto& entry : std::filesystem::directory_iterator("content/levels"))
        files.push_back(ByteView(contentOf(entry.path())).copy());
    return files;
}

void decode(ByteView file) {
    constexpr int MOVES = 3;
    const ReportedLines refused;
    LevelCatalogue levels;
    // The brackets turn a file that holds one level into a list of one, which is what the
    // catalogue reads.
    if (!levels.read("[" + std::string(file.text()) + "]"))
        return;
    for (const int id : levels.ids())
        if (const auto level = levels.getLevelById(id)) {
            // The catalogue's level is copied, because the next line lowers count in it to at most
            // 3. A level with 2 keeps its 2.
            const auto beginning = std::make_shared<FieldEditorVO>(*level);
            beginning->count = std::min(beginning->count, MOVES);
            playGame({.level = beginning});
        }
}
