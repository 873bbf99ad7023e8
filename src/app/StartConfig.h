// Finds the configuration that the game starts with: the server's, the last one that it sent, or the one that
// the game carries.
#pragma once

#include "core/config/ConfigEnterPointLoader.h"
#include "platform/basics/Json.h"
#include "resource/URLUpdater.h"
#include "server/MobileConfigVO.h"

#include <memory>

class StartConfig : public EventDispatcher {
public:
    static constexpr const char* LOG = "framework.preloader";
    static constexpr Event<Json> FOUND{"found"};
    static constexpr Event<> REFUSED{"configLoadError"}; // the player is asked for a network, and it goes on
    static constexpr Event<> DAMAGED{"damaged"};         // the game's own copy is; it can't start

    StartConfig(const MobileConfigVO& settings, std::shared_ptr<const Json> launchParameters);

    void find();

private:
    void load(const std::string& host);
    std::string address(const std::string& host) const;
    bool isAccepted(ByteView config);
    void downloaded(const URLUpdater::Result& result);
    void useEmbedded();
    void refuse();

    const std::string _scheme;
    std::shared_ptr<const Json> _launchParameters;
    ConfigEnterPointLoader _enterPoints;
    const bool _hasEnterPoints;
    URLUpdater _updater;
    std::optional<Json> _accepted; // what the server has just sent
    bool _isRefusedByServer = false;
    Alive _alive;
};
