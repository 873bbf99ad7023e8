// The phone's back key. It closes the dialog on top; whoever else wants it listens and calls stopEvent(), so
// that one press does one thing:
//
//     _backListener = backKey->on(BackKey::PRESSED, [this, backKey] {
//         if (cancelBooster())
//             backKey->stopEvent();
//     });
//
// While somebody holds it, it does nothing. It comes back by itself when the last hold ends.
//
//     _backHold = backKey->hold("curtain");
#pragma once

#include "core/Lock.h"
#include "platform/basics/Event.h"

#include <memory>
#include <string>
#include <vector>

class SystemManager;

class BackKey : public EventDispatcher {
public:
    static constexpr const char* LOG = "BackKey";
    static constexpr Event<> PRESSED{"event_key_back"};

    explicit BackKey(SystemManager& systemManager);

    [[nodiscard]] Hold hold(std::string who) { return _lock.hold(std::move(who)); }
    bool isHeld() const { return _lock.isHeld(); }
    std::string holders() const { return _lock.holders(); }
    void press(); // what the key does

private:
    void closeDialog();

    SystemManager& _systemManager;
    Lock _lock;
    double _nextPress = 0;
    Listener _keyListener, _dialogListener;
};
