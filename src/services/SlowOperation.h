// Watches one kind of slow operation: the player sees a spinner until it ends, at the latest after a while.
#pragma once

#include "core/InternetConnectionManager.h"
#include "core/Lock.h"
#include "platform/motion/Clock.h"

class Mobile;

class SlowOperation : public OperationInspector {
public:
    explicit SlowOperation(SystemManager& systemManager) : _systemManager(systemManager) {}
    ~SlowOperation() override;

    // `terminate` is called when the time is up. Whoever asks again gives it new time.
    void inspect(std::function<void()> terminate) override;

protected:
    virtual std::vector<Listener> listen() = 0; // to what can end it
    void endInspect(WaitStatus status, bool keepsSpinner = false);

private:
    void startTime();
    void timeIsUp();

    SystemManager& _systemManager;
    std::function<void()> _terminate;
    std::vector<Listener> _listeners;
    CallId _timer = 0;
    Hold _spinner;
};

// A login into a social network. Its spinner stays until the player's save has come as well.
class SocialConnection : public SlowOperation {
public:
    SocialConnection(SystemManager& systemManager, Mobile& mobile)
        : SlowOperation(systemManager),
          _mobile(mobile) {}

protected:
    std::vector<Listener> listen() override;

private:
    Mobile& _mobile;
};
