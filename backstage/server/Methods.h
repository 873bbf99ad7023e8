// The methods of the game server, and what each of them works with.
#pragma once

#include "backstage/Programme.h"
#include "backstage/Seal.h"
#include "backstage/server/Players.h"
#include "server/offline/SaveEditor.h"

#include <span>

namespace backstage {

inline constexpr int64_t HOUR = 3600, DAY = 24 * HOUR;
inline constexpr int LIFE_RECOVER_SECONDS = 1500;

struct World {
    Players& players;
    const Seal& seal;
    const Programme& programme;
    const std::string& address; // of the web site
};

// Thrown by a method: the answer is this error, and nothing is changed.
struct Refusal {
    std::string why;
};

// One request of one player.
struct Call {
    const World& world;
    const std::string &method, &network, &id;
    const Json& values;
    Json& record; // Players.h describes it; what a method changes is kept
    SaveEditor save;

    int64_t now() const { return save.now(); }
    int number(std::string_view key) const;
    std::string text(std::string_view key) const;
    std::vector<std::string> ids(std::string_view key) const; // of a value that joins them by ";"
    Json json(std::string_view key) const;                    // a value that holds a list or object as text
    // The answer that the game would give itself without a connection.
    Json answerAsTheGame(std::string_view name, const Json& parameters);
};

struct Method {
    enum Place { NETWORK, MOBILE, VERIFY }; // which address of the configuration leads to it

    std::string_view name;
    Json (*answer)(Call& call);              // gives the "data"
    std::vector<const char*> numbers, texts; // the values that it can't do without
    Place place = NETWORK;
};

std::span<const Method> playMethods();    // logins, levels, the shop and saves
std::span<const Method> friendMethods();  // letters, invitations and locks
std::span<const Method> presentMethods(); // the daily present, the wheel, the event and news

// The sections that an answer to "auth" has beside the save.
Json friendSections(Call& call);
Json presentSections(Call& call);
Json mailSection(Call& call);

}
