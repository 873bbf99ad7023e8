// What a level is called on the map and in every dialog.
#pragma once

#include <string>

// Each secret path, and each phase of a timed event, counts anew from 1.
int shownLevelNumber(int level);
std::string levelTitle(int level); // "Level 12", "Secret path"
