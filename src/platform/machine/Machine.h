// Everything the game has of the machine it runs on, in one place.
#pragma once

#include "platform/machine/Files.h"
#include "platform/machine/Http.h"
#include "platform/machine/KeyValueStore.h"
#include "platform/machine/Network.h"
#include "platform/machine/PageBridge.h"
#include "platform/phone/Phone.h"

// One stands at a time, for one run of the game. A test makes its own over a clock turned by hand and a
// temporary folder.
class Machine {
public:
    Machine(Clock& clock, const std::filesystem::path& installRoot, const std::filesystem::path& storageRoot);
    Machine(const Machine&) = delete;
    ~Machine();

    static Machine& current();

    Clock& clock;
    const Folder install; // what came with the game
    Folder storage;       // what it keeps
    Http http;
    Network network;
    KeyValueStore store;
    Phone phone;
    PageBridge page;
};
