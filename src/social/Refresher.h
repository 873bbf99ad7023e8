// What the game knows of others has an age: friends win levels and send letters, and another phone may play
// for the same account. This asks the game server again when the game comes back into sight, when a dialog
// opens that lives by it, and while the player waits for a letter.
#pragma once

#include "core/TypeKey.h"
#include "core/net/Attempts.h"

class GameServerManager;
class MailModel;
class SystemManager;

class Refresher {
public:
    static constexpr int64_t OLD = 300; // seconds

    // The server's connection, the player and the letters must be registered before.
    explicit Refresher(SystemManager& systemManager);

private:
    GameServerManager& server() const;
    void returned();
    void tick();
    bool isLifeAwaited() const;

    SystemManager& _systemManager;
    MailModel& _mail;
    Attempts _endedLetters{5}; // to learn what has become of letters whose time is over
    std::vector<Listener> _listeners;
};
