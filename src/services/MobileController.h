// Lets the player in: starts the phone's services, and tells all features what the server, or the save on
// this device, knows of the player.
#pragma once

#include "core/Lock.h"
#include "services/Mobile.h"

class ServerConnection;
class SystemManager;

class MobileController : public EventDispatcher {
public:
    static constexpr const char* LOG = "MobileController";

    // The connection must be registered before.
    explicit MobileController(SystemManager& systemManager);

    // At each login Mobile::MOBILE_AUTHORIZED comes from here too, after everybody has their data.
    void initialize();
    bool isReady() const { return _isReady; }
    void whenReady(std::function<void()> function); // at once where it is
    void startOffline();                            // tells again what the save holds

    Mobile& mobile() { return _mobile; }
    Json getUserModelObject(); // a copy of the save

    // A long wait for this answer ends without hiding the spinner.
    std::function<bool(const std::string& method)> isSpinnerKept;

private:
    void authorized(const Json& data);
    void tellOfRefusedSave();
    void waitForLogin(); // and tell the player when it fails
    void longWait(const std::string& method, bool isWaiting);

    SystemManager& _systemManager;
    ServerConnection& _server;
    Mobile _mobile;
    bool _isReady = false;
    Hold _longWaitSpinner;
    std::vector<std::function<void()>> _waiting;
    std::vector<Listener> _listeners;
    Listener _loginListener;
    Alive _alive;
};
