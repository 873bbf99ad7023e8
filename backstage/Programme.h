// What backstage's server offers unasked. Each of them opens a dialog or shows a button, so a test takes only
// those that it is about.
#pragma once

namespace backstage {

struct Programme {
    bool dailyPresent = false;
    bool event = false;
    bool news = false;
    bool sale = false;       // the offer of a first purchase
    bool otherGames = false; // offers and a banner
    bool letters = false;    // a few of them wait for a new player
    // The game starts with the base content and must download the rest. A desktop has all of it already.
    bool laterContent = false;

    // What ./play shows: everything but the later content.
    static constexpr Programme whole() { return {true, true, true, true, true, true}; }
};

}
