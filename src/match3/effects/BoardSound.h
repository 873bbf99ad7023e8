// The sounds of the board. Nothing is heard where no game runs around it.
#pragma once

#include "framework/audio/SoundType.h"

namespace BoardSound {

void play(int soundType);    // an id of SoundType
void play(const char* name); // one of AudioName

}
