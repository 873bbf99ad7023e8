// Everything that the game asks of backstage passes here, so that a test can see it and make it go wrong.
//
// A call's name is a game server method ("level/end"), a path of the web site ("/online", "/content/",
// "/vk/login"), a call of another network ("ok/messages.send"), or one of the phone: "facebook/login",
// "facebook/me", "facebook/me/friends", "facebook/apprequests", "facebook/feed", "facebook/event",
// "store/products", "store/buy", "store/acknowledge", "store/close", "video", "notification", "push",
// "games/signin", "games/achievement", "games/score", "games/screen".
#pragma once

#include "platform/basics/Json.h"

#include <deque>
#include <functional>
#include <map>
#include <nlohmann/json.hpp>

namespace backstage {

struct Fault {
    enum Kind {
        NONE,
        SLOW,      // carried out at once, and answered after `seconds`
        SILENT,    // never answered
        FAILING,   // something is broken there: a server answers with the status 500
        CANCELLED, // the player says no; a server refuses
        NONSENSE,  // answered with something that means nothing
        GONE,      // the connection breaks before anything is done; on the phone, there is no such service
        LOST,      // carried out, and then the connection breaks
        OVERDUE,   // carried out, but a proxy has lost its patience and answers with the status 504
        TERSE,     // answered with no more than docs/server.md demands, and 3.0 for 3
    };
    static constexpr int ALWAYS = -1;

    Kind kind = NONE;
    int times = ALWAYS;
    double seconds = 5;
};

// Another server than ours: it may answer the game by itself, or `carryOut` the request and then say it in
// its own way.
struct Reply {
    Json json;
    int status = 200;
};
using Manner = std::function<Reply(const std::string& method, const Json& values,
                                   const std::function<Json()>& carryOut)>;

class Traffic {
public:
    static constexpr const char* SERVER = "server"; // stands for every request over HTTP

    // A name that ends in "/" stands for all that begin with it.
    void spoil(const std::string& name, Fault fault) { _faults[name] = fault; }
    void mend() { _faults.clear(); }
    // The values of the latest calls of this name, oldest first.
    std::vector<Json> calls(std::string_view name) const;
    int questions() const { return _questions; } // to the game server, since it began
    void setManner(Manner manner) { _manner = std::move(manner); }
    const Manner& manner() const { return _manner; } // may be empty

    // Notes a call, and tells what goes wrong with it.
    Fault pass(const std::string& name, Json values, bool isHttp = false);
    // Whether a test has taken this service of the phone away.
    bool isGone(const std::string& name) const;

private:
    std::map<std::string, Fault> _faults;
    std::deque<std::pair<std::string, Json>> _calls;
    int _questions = 0;
    Manner _manner;
};

}
