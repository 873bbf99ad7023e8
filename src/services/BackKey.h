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

#include "platform/Event.h"

#include <memory>
#include <string>
#include <vector>

class SystemManager;

class BackKey : public EventDispatcher {
public:
    static constexpr const char* LOG = "BackKey";
    static constexpr Event<> PRESSED{"event_key_back"};

    using Hold = std::shared_ptr<const std::string>;

    explicit BackKey(SystemManager& systemManager);

    [[nodiscard]] Hold hold(std::string who);
    bool isHeld() const { return !holders().empty(); }
    std::string holders() const; // their names
    void press();                // what the key does

private:
    void closeDialog();

    SystemManager& _systemManager;
    std::vector<std::weak_ptr<const std::string>> _holds;
    double _nextPress = 0;
    Listener _keyListener, _dialogListener;
};
