// Everything that changes what a player has.
#pragma once

#include "plays/ledger/Bookkeeper.h"

struct Deed {
    // What it can't do without. Else the game answers itself.
    enum Needs { NOTHING, CONNECTION, SERVER };

    std::string name;
    std::string call; // of backstage: the one whose answer decides
    Sums brings;
    std::function<void(Bookkeeper&)> run; // begins it, and doesn't wait for that answer
    Needs needs = NOTHING;
    // A server's refusal doesn't take it back: a win, or what money was paid for.
    bool isFinal = false;
    std::function<void(Bookkeeper&)> prepare = nullptr; // after which the sums are taken
    Sums alone = {};          // what it brings where the game answers itself, if that is something else
    Sums takesFromGuest = {}; // of a login, which is tried until it works

    friend std::ostream& operator<<(std::ostream& out, const Deed& deed) { return out << deed.name; }
};

const std::vector<Deed>& allDeeds();
