// The levels once more, now as the player sees them. That is slow, so it begins with what Levels has learnt.
#include "fuzz/Fuzz.h"

#include "match3/ShownBoard.h"
#include "match3/board/level/LevelCatalogue.h"
#include "tools/TestMachine.h"

std::vector<Bytes> filesToDamage() {
    std::vector<Bytes> files;
    for (const char* folder : {"content/levels", "build/fuzz/learnt/Levels"})
        if (std::filesystem::exists(folder))
            for (const auto& entry : std::filesystem::directory_iterator(folder))
                files.push_back(readWhole(entry.path()));
    return files;
}

void decode(ByteView file) {
    constexpr int MOVES = 2;
    const ReportedLines refused;
    LevelCatalogue levels;
    if (!levels.read("[" + std::string(file.text()) + "]"))
        return;
    for (const int id : levels.ids()) {
        const auto level = levels.getLevelById(id);
        if (!level)
            continue;
        ShownBoard shown(*level);
        shown.frame = 0.1;
        shown.settle();
        for (int move = 0; move < MOVES && shown.isWaiting(); ++move) {
            // A gem that is only tapped has no second cell.
            const auto swap = shown.board->availableCombinationSwap;
            if (swap && shown.board->fieldUtils().getCellAt(swap->second))
                shown.swap(swap->first, swap->second);
            shown.settle();
        }
        shown.logged.lines.clear(); // such as of a gem that has no picture
    }
}
