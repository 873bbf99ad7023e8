// The base of every framework manager: bound to the registry once, and unbound when the registry ends.
#pragma once

#include "platform/basics/Event.h"

class SystemManager;

class BaseManager : public EventDispatcher {
public:
    // All managers exist by now, but only those initialised before this one may be called.
    // A subclass extends it and calls this one first.
    virtual void initialize(SystemManager& systemManager) {
        if (!_systemManager)
            _systemManager = &systemManager;
    }

    // A subclass releases what it holds and calls this one last.
    virtual void dispose() { _systemManager = nullptr; }

protected:
    SystemManager* systemManager() const { return _systemManager; }
    bool isInitialized() const { return _systemManager != nullptr; }

private:
    SystemManager* _systemManager = nullptr;
};
