#include "platform/machine/Network.h"

#include <arpa/inet.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <unistd.h>

constexpr double LOOK_SECONDS = 3;

std::vector<Network::Interface> Network::interfaces() {
    std::vector<Interface> found;
    ifaddrs* first = nullptr;
    if (getifaddrs(&first) != 0)
        return found;
    for (ifaddrs* entry = first; entry; entry = entry->ifa_next) {
        int family = entry->ifa_addr ? entry->ifa_addr->sa_family : AF_UNSPEC;
        bool up = (entry->ifa_flags & IFF_RUNNING) && !(entry->ifa_flags & IFF_LOOPBACK);
        if (!up || (family != AF_INET && family != AF_INET6))
            continue;
        const void* address =
            family == AF_INET ? static_cast<void*>(&reinterpret_cast<sockaddr_in*>(entry->ifa_addr)->sin_addr)
                              : &reinterpret_cast<sockaddr_in6*>(entry->ifa_addr)->sin6_addr;
        char text[INET6_ADDRSTRLEN];
        if (inet_ntop(family, address, text, sizeof text))
            found.push_back({entry->ifa_name, text});
    }
    freeifaddrs(first);
    return found;
}

Network::Network(Clock& clock) : _clock(clock) {
    look();
    _timer = _clock.repeat(LOOK_SECONDS, [this] { look(); });
}

Network::~Network() {
    _clock.cancel(_timer);
}

void Network::pretend(std::optional<NetworkType> type) {
    _pretended = type;
    look();
}

void Network::look() {
    // A computer has no data volume to spare: its cable counts as Wi-Fi, only a modem as a mobile network.
    NetworkType type = NetworkType::NONE;
    for (const Interface& interface : interfaces())
        if (!interface.name.starts_with("wwan") && !interface.name.starts_with("ppp"))
            type = NetworkType::WIFI;
        else if (type == NetworkType::NONE)
            type = NetworkType::MOBILE;
    type = _pretended.value_or(type);
    if (std::exchange(_type, type) != type)
        dispatch(CHANGED, type);
}
