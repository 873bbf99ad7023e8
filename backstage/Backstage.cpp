/*
 * Sets up the rehearsal in a fixed order: the folder, then the server, then the phone's services,
 * which need the port that the server step finds. Windows that share a folder settle by a lock in
 * it who runs the server; the others read its port from the "port" file. The services and the site
 * work on this object's own traffic log, seal and folders.
 */
#include "backstage/Backstage.h"

#include "backstage/phone/RehearsalFacebook.h"
#include "backstage/phone/RehearsalGames.h"
#include "backstage/phone/RehearsalStore.h"
#include "backstage/phone/RehearsalVideos.h"
#include "backstage/phone/SmallServices.h"
#include "backstage/server/Site.h"
#include "platform/machine/Machine.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

namespace backstage {

std::unique_ptr<Backstage> Backstage::open(const Setup& setup, std::string& problem) {
    std::error_code error;
    std::filesystem::create_directories(setup.folder, error);
    if (error) {
        problem = setup.folder.string() + ": " + error.message();
        return nullptr;
    }
    std::unique_ptr<Backstage> backstage(new Backstage(setup));
    if (!backstage->startOrJoinServer(problem))
        return nullptr;
    backstage->equipPhone();
    return backstage;
}

Backstage::Backstage(Setup setup)
    : _setup(std::move(setup)),
      _folder(_setup.folder, Machine::current().clock),
      _content(_setup.content, Machine::current().clock),
      _seal(_folder),
      _players(_folder, _content) {}

// The order matters. The services and the site are built on this object's members, so they go
// first. The lock is let go last, so that no other window starts a server while this one's still
// exists.
Backstage::~Backstage() {
    Machine::current().phone.services = {};
    _site.reset();
    if (_lockFile >= 0)
        close(_lockFile);
}

// The server takes its last port again if it can, because the game remembers addresses from run to run.
bool Backstage::startOrJoinServer(std::string& problem) {
    const std::filesystem::path lock = _setup.folder / "lock";
    _lockFile = ::open(lock.c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600);
    if (_lockFile < 0) {
        problem = lock.string() + " can't be written";
        return false;
    }
    _port = std::atoi(_folder.readText("port").value_or("").c_str());
    // The lock is tried without waiting. If another window holds it, that window serves, and a
    // port in the file is enough to join it; 0 means that none has been saved.
    if (flock(_lockFile, LOCK_EX | LOCK_NB) != 0) {
        if (_port <= 0)
            problem = "another window is still starting it";
        return _port > 0;
    }

    _site = std::make_unique<Site>(_folder, _content, _seal, _players, _setup.programme, _traffic);
    // listen() gets the old port, because the argument is worked out before the exchange, and
    // lastPort keeps it. With 5000 saved and 5001 returned, the file is rewritten; with 5000
    // returned it stays as it is.
    const int lastPort = std::exchange(_port, _site->listen(_port));
    if (_port <= 0) {
        problem = "no port of 127.0.0.1 is free";
        return false;
    }
    if (_port != lastPort && !_folder.write("port", std::to_string(_port))) {
        problem = (_setup.folder / "port").string() + " can't be written";
        return false;
    }
    return true;
}

void Backstage::equipPhone() {
    Phone& phone = Machine::current().phone;
    // Another user than the default one gets a device id of its own: "hansel" adds "-hansel".
    if (user() != PLAYER)
        phone.facts.deviceId += "-" + user();

    PhoneServices& services = phone.services;
    services.facebook = std::make_unique<RehearsalFacebook>(_traffic, _seal, user(), address());
    services.purchases = std::make_unique<RehearsalStore>(_traffic, _seal, _folder, _content, user());
    services.videos = [this](const std::string& provider) {
        return std::make_unique<RehearsalVideos>(_traffic, _content, provider);
    };
    services.webView = [this] { return std::make_unique<RehearsalWebView>(_seal.cookie(user())); };
    services.notifications = std::make_unique<RehearsalNotifications>(_traffic, _folder, user());
    services.games = std::make_unique<RehearsalGames>(_traffic, _folder, _content, user());
    services.push = std::make_unique<RehearsalPush>(_traffic);
    services.rating = std::make_unique<RehearsalRating>();
}

std::string Backstage::address(std::string_view path) const {
    return "http://127.0.0.1:" + std::to_string(_port) + std::string(path);
}

std::string Backstage::configAddress() const {
    return address(Site::CONFIGURATION);
}

int Backstage::heldRequests() const {
    return _site ? _site->heldRequests() : 0;
}

}
