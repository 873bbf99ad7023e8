// The game from its first frame on: creates every service, loads what all screens need and shows the first
// one.
#pragma once

#include "core/SystemManager.h"

class Main : public EventDispatcher {
public:
    static constexpr const char* LOG = "main";
    static constexpr Event<> APPLICATION_READY{"applicationReady"}; // the first screen is there

    // Starts this level at once, where there is one.
    explicit Main(Stage& stage, int level = 0);

    SystemManager& systemManager() { return _systemManager; }

private:
    void registerServices();
    void bindDialogs();
    void preloaded();
    void startApplication();

    int _level;
    SystemManager _systemManager;
    std::vector<Listener> _listeners;
    Alive _alive;
};
