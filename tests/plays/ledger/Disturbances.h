// Everything that may come between a deed and its answer.
#pragma once

#include "plays/ledger/Deeds.h"

// One deed on one phone, which lies in a folder with its backstage.
struct Scene {
    Bookkeeper& robot;
    const Deed& deed;
    std::filesystem::path phone, copies;
    // Where the program was killed: what was left of the phone at these moments. Else it plays on.
    std::vector<std::filesystem::path> kills = {};

    void kill(); // now, as far as `phone` knows
};

struct Disturbance {
    enum Outcome {
        DONE,        // it is as if nothing had been
        REFUSED,     // the server said no
        UNHEARD,     // the server never heard of it
        UNREACHABLE, // there was no connection when it began
        OPEN,        // all of it or nothing
    };

    std::string name;
    Outcome outcome;
    std::function<void(Scene&)> play; // and run the deed
    Sums brings = {};                 // beside what the deed does
    bool isNight = false;             // it takes so long that all lives are back
    std::string player = "fb";        // who does it, and has it in the end
};

const std::vector<Disturbance>& allDisturbances();
