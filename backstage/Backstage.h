// The game server, the networks, the store and the videos that a desktop lacks: a rehearsal of them, on this
// machine alone. The game reaches them through its configuration and its phone, as it would the real ones.
//
//     auto backstage = Backstage::open({storage / "backstage", "build/content"}, problem);
//     launchParameters["config_url"] = backstage->configAddress();
//
// It works on the game's thread and clock, so a test may look at it and change it at any moment.
#pragma once

#include "backstage/Programme.h"
#include "backstage/Seal.h"
#include "backstage/Traffic.h"
#include "backstage/server/Players.h"
#include "platform/machine/Files.h"

namespace backstage {

class Site;

struct Setup {
    std::filesystem::path folder;  // where it keeps its players
    std::filesystem::path content; // what the content tool has built
    std::string user = PLAYER;     // who logs in on this phone
    Programme programme;
};

class Backstage {
public:
    // Gives the current machine's phone its services, and starts the server unless another window runs one in
    // the same folder. None when that fails, and `problem` says why. It must outlive the game.
    static std::unique_ptr<Backstage> open(const Setup& setup, std::string& problem);
    ~Backstage();

    const std::string& user() const { return _setup.user; }
    std::string address(std::string_view path = "") const;
    std::string configAddress() const;

    Traffic& traffic() { return _traffic; }
    Players& players() { return _players; }
    const Seal& seal() const { return _seal; }
    Programme& programme() { return _setup.programme; }
    // The requests whose answers are kept back, because a test has made them slow or silent.
    int heldRequests() const;

private:
    explicit Backstage(Setup setup);
    bool startOrJoinServer(std::string& problem);
    void equipPhone();

    Setup _setup;
    Folder _folder;
    const Folder _content;
    Seal _seal;
    Traffic _traffic;
    Players _players;
    int _lockFile = -1; // locked by the window that runs the server
    int _port = 0;
    std::unique_ptr<Site> _site; // only the window that runs the server has it
};

}
