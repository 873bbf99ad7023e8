// The sounds of the board, by their ids in SoundType or their names in AudioName. Nothing is heard where no
// game runs around it.
#pragma once

#include "framework/audio/SoundType.h"

namespace BoardSound {

void play(int soundType);
void play(const char* name);
// The sound cuts off only the one of its own type that played before it.
void playOnOwnChannel(int soundType);
void playMusic(int soundType); // in a loop

}
