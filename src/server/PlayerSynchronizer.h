// Tells the server what a network's player has done without it, again until the server has confirmed it.
#pragma once

#include "server/ServerSession.h"

class PlayerSynchronizer : public EventDispatcher {
public:
    static constexpr Event<> SYNCHRONIZED{"synchronized"}; // the server has taken the save

    PlayerSynchronizer(ServerSession& session, SaveBooks& books);

    void synchronize();     // at once, before another request
    void synchronizeSoon(); // more and more seldom while the server gives no answer
    void changePlayer() {
        _state = State::IDLE;
        _attempts.forget();
    }

private:
    bool canSynchronize();
    void answered(const Json* answer, const std::optional<SaveBook::Letter>& letter);

    ServerSession& _session;
    SaveBooks& _books;
    enum class State { IDLE, WAITING, SENT } _state = State::IDLE;
    Attempts _attempts{3};
    Listener _sessionListener;
};
