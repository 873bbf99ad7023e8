// What belongs to one build of the game and not to the program: the addresses of its servers and networks.
#pragma once

#include "platform/basics/Json.h"

// embedded/settings.json; an empty object where there is none.
Json buildSettings();
