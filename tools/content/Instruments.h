// What one note sounds like, without any echo.
#pragma once

#include "Score.h"

#include <random>

std::vector<float> sound(const Note& note, std::mt19937& dice);
