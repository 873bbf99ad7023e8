// All dialogs of the game by name, each with an example of what it shows.
#pragma once

#include "framework/dialogs/ShowRequest.h"

#include <vector>

class SystemManager;

struct DialogExample {
    const char* label;
    ShowRequest dialog;
};

std::vector<DialogExample> dialogExamples(SystemManager& systemManager);
