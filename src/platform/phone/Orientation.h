// How a phone is held, or how the picture stands on it.
#pragma once

// A phone that lies flat is UNKNOWN.
enum class Orientation { DEFAULT, UPSIDE_DOWN, ROTATED_LEFT, ROTATED_RIGHT, UNKNOWN };
