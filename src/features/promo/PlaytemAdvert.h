// The advert of the web page around a browser build. The game waits while it runs.
#pragma once

#include "core/Lock.h"
#include "platform/basics/Event.h"

class SystemManager;

class PlaytemAdvert {
public:
    explicit PlaytemAdvert(SystemManager& systemManager) : _systemManager(systemManager) {}

    void show(); // at every third call

private:
    void opened();
    void finished();

    SystemManager& _systemManager;
    int _calls = 0;
    Hold _spinner;
    Listener _openedListener, _finishedListener, _dialogListener;
};
