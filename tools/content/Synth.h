// Plays a score on a music box and its friends in a little theatre.
#pragma once

#include "Score.h"

struct Audio {
    static constexpr int RATE = 44100;
    std::vector<float> left, right;
};

Audio play(const Score& score);
std::string toMp3(const Audio& audio);
