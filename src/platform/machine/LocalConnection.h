// Messages between two programs of the same user on this machine. Each listens under a name, a socket in a
// folder that both know, and one message is one JSON value.
#pragma once

#include "platform/basics/Event.h"
#include "platform/basics/Json.h"
#include "platform/motion/Clock.h"

#include <filesystem>

class LocalConnection : public EventDispatcher {
public:
    static constexpr Event<Json> DATA{"onIncomingData"};  // from a step of the clock
    static constexpr Event<std::string> STATUS{"status"}; // how a sending ended, or why something was refused
    static constexpr size_t LONGEST_MESSAGE = 128 * 1024; // bytes

    LocalConnection(Clock& clock, std::filesystem::path folder);
    LocalConnection(const LocalConnection&) = delete;
    ~LocalConnection() override;

    bool connect(const std::string& name); // listens from now on; false where somebody else does already
    void send(const std::string& name, const Json& message);

private:
    void receive();
    bool fail(const std::string& problem);

    Clock& _clock;
    std::filesystem::path _folder, _ownPath;
    int _socket;
    CallId _timer = 0;
};
