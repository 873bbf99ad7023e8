// Mends what is damaged in the storage: always a whole pack, or a file that stands by itself, so that old and
// new files are never mixed. Where the same version came with the game it is copied anew; the rest is left to
// the next update.
#pragma once

#include <string>

namespace AssetRepair {

// At the start, for what was cut short or lost.
void mendDamagedCopies();

// Before a folder of the storage is loaded.
void bringBackLostFiles(const std::string& folder);

// Both for what a damaged file of the storage belongs to. False where no sound copy came with the game.
bool copyAnew(const std::string& path);
void leaveToUpdate(const std::string& path); // it is fetched again from the server
bool isLeftToUpdate(const std::string& folder, const std::string& file); // as the list of assets names it

bool canBeFetched(const std::string& path); // what could not be mended

}
