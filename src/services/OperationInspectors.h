// Each inspector watches one kind of slow operation: the player sees a spinner until it ends, at the latest
// after a while. Those of purchases stand in the shop.
#pragma once

#include "core/Lock.h"
#include "core/net/InternetConnectionManager.h"
#include "platform/motion/Clock.h"

class Mobile;

class BaseOperationInspector : public OperationInspector {
public:
    BaseOperationInspector(SystemManager& systemManager, Mobile& mobile)
        : _mobile(mobile),
          _systemManager(systemManager) {}
    ~BaseOperationInspector() override;

    // `terminate` is called when the time is up. Whoever asks again gives it new time.
    void inspect(std::function<void()> terminate) override;

protected:
    virtual void listen() = 0; // to what can end it, which may be now
    virtual WaitStatus statusWhenLate() const { return WaitStatus::TIMEOUT; }
    template <class Payload> void endOn(EventDispatcher& sender, Event<Payload> event, WaitStatus status) {
        _listeners.push_back(sender.on(event, [this, status] { endInspect(status); }));
    }
    void endInspect(WaitStatus status);

    Mobile& _mobile;
    std::vector<Listener> _listeners; // until it ends

private:
    void startTime();
    void timeIsUp();

    SystemManager& _systemManager;
    std::function<void()> _terminate;
    CallId _timer = 0;
    Hold _spinner;
};

class SocialConnectOperationInspector : public BaseOperationInspector {
    using BaseOperationInspector::BaseOperationInspector;
    void listen() override;
};

class SocialRequestOperationInspector : public BaseOperationInspector {
    using BaseOperationInspector::BaseOperationInspector;
    void listen() override;
};
