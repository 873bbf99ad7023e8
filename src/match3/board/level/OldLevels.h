// Old levels write some things under other keys.
#pragma once

#include "platform/basics/Json.h"

namespace OldLevels {

// Gives a level's record the keys of today. What is wrong in it stays for its reader to find.
void rewriteKeys(Json& record);

}
