// Whether the device has a network, and which.
#pragma once

#include "platform/basics/Event.h"
#include "platform/motion/Clock.h"

#include <optional>
#include <string>
#include <vector>

enum class NetworkType { NONE, MOBILE, WIFI };

class Network : public EventDispatcher {
public:
    static constexpr Event<NetworkType> CHANGED{"networkChanged"};

    // Looks again every few seconds.
    explicit Network(Clock& clock);
    ~Network() override;

    NetworkType type() const { return _type; }
    bool reachable() const { return _type != NetworkType::NONE; }

    // From now on the network is what a test or the developer's panel says; none goes back to the truth.
    void pretend(std::optional<NetworkType> type);

    struct Interface {
        std::string name;
        std::string address;
    };
    static std::vector<Interface> interfaces(); // those that carry something, without the loopback

private:
    void look();

    Clock& _clock;
    CallId _timer = 0;
    NetworkType _type = NetworkType::NONE;
    std::optional<NetworkType> _pretended;
};
