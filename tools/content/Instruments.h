// What one note sounds like, before the room answers.
#pragma once

#include "Score.h"

#include <random>

std::vector<float> sound(const Note& note, std::mt19937& dice);
