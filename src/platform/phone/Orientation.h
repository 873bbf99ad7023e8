// How a phone is held, or how the picture stands on it.
#pragma once

enum class Orientation {
    DEFAULT,
    UPSIDE_DOWN,
    ROTATED_LEFT,
    ROTATED_RIGHT,
    UNKNOWN
}; // lying flat is unknown
