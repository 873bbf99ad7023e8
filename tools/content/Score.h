// A piece of music or a short sound, written as text: docs/scores.md shows how.
#pragma once

#include "Tools.h"

#include <vector>

enum class Instrument { BELL, CELESTA, HARP, PIZZICATO, XYLOPHONE, FLUTE, CLARINET, WOOD, DRUM, SHAKER, AIR };

struct Note {
    Instrument instrument = Instrument::BELL;
    double start = 0, length = 0; // seconds
    double from = 0, to = 0;      // pitch in hertz, gliding where they differ
    double loudness = 1;
    double side = 0; // -1 is left, 1 is right
};

struct Score {
    std::vector<Note> notes;
    double length = 0;     // seconds until the last voice ends
    double loudness = -20; // in LUFS
    bool loop = false;
};

Score readScore(const std::string& text, const fs::path& file);
