// The system's dialog for keeping a text as a file. A desktop only asks, and keeps it in the game's storage.
#pragma once

#include <string>

// Whether it was kept is not told. Without a screen nobody is asked, and it is kept.
void offerToSave(const std::string& fileName, std::string text);
