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
    // The same, and then the phone's storage is this one. Without it the game is installed anew.
    void killAndPutBack(const std::filesystem::path& storage = {});
};

struct Disturbance {
    enum Outcome {
        DONE,        // it is as if nothing had been
        REFUSED,     // the server said no
        UNHEARD,     // the server never heard of it
        UNREACHABLE, // there was no connection when it began
        UNTOLD,      // all of it or nothing; all where money was paid
        GROWING,     // nothing at first, and from one moment on all of it
    };

    std::string name;
    Outcome outcome;
    std::function<void(Scene&)> play; // and run the deed
    Sums brings = {};                 // beside what the deed does
    bool isNight = false;             // it takes so long that all lives are back
    std::string player = "fb";        // who does it, and has it in the end
    int64_t clockAhead = 0;           // seconds by which the phone's clock is wrong until the next start
};

const std::vector<Disturbance>& allDisturbances();
