// The pages and calls of VK, Odnoklassniki and Mail.ru, as docs/server.md tells them. The pages ask nothing:
// whoever the browser's cookie names is logged in and agrees.
#pragma once

#include "backstage/Seal.h"
#include "platform/basics/Json.h"

namespace backstage {

class OtherNetworks {
public:
    static constexpr const char* APP_ID = "rehearsal";

    // The settings are those of the game, with the secrets that sign its calls.
    OtherNetworks(const Seal& seal, const Json& settings, const std::string& address)
        : _seal(seal),
          _settings(settings),
          _address(address) {}

    // The page "login" or "share", or "done", to which those two lead. None for any other name.
    std::optional<std::string> page(const std::string& network, const std::string& name, const Json& values,
                                    const std::string& cookie) const;
    Json call(const std::string& network, const std::string& method, const Json& values) const;

private:
    const Seal& _seal;
    const Json& _settings;
    const std::string& _address;
};

}
