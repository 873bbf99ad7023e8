// Everything that backstage has under its address: the configuration, the content, the game server, the pages
// of the networks, and the servers of offers and of logs.
#pragma once

#include "backstage/Traffic.h"
#include "backstage/server/GameServer.h"
#include "backstage/server/HttpServer.h"
#include "backstage/server/OtherNetworks.h"

namespace backstage {

// An answer with no more than docs/server.md demands, and 3.0 for 3.
Json inFewWords(const std::string& method, Json answer);

class Site {
public:
    static constexpr const char* CONFIGURATION = "/server-rc/public/mobile.php";

    Site(Folder& folder, const Folder& content, const Seal& seal, Players& players,
         const Programme& programme, Traffic& traffic);

    int listen(int wishedPort); // the port that it got, 0 for none
    int heldRequests() const { return _http.heldRequests(); }

private:
    WebAnswer handle(const WebRequest& request);
    WebAnswer route(const WebRequest& request, const Json& values);
    Json configuration() const;
    WebAnswer file(const std::string& name) const;
    Json keepReport(const std::string& kind, const Json& values);

    Folder& _folder;
    const Folder& _content;
    const Programme& _programme;
    Traffic& _traffic;
    std::string _address;
    GameServer _gameServer;
    OtherNetworks _networks;
    HttpServer _http;
};

}
