// Tells the server what a network's player has done without it, again until the server has confirmed it.
#pragma once

#include "server/ServerSession.h"

class PlayerSynchronizer : public EventDispatcher {
public:
    static constexpr Event<> SYNCHRONIZED{"synchronized"}; // the server has taken the save

    PlayerSynchronizer(ServerSession& session, SaveBook& book);

    // False when there is nothing to send or no connection.
    bool synchronize();
    void synchronizeSoon(); // also when the server gives no answer now
    void changePlayer() { _state = State::IDLE; }

private:
    void synchronizeLater();
    void answered(const Json* answer, const std::optional<SaveBook::Letter>& letter);

    ServerSession& _session;
    SaveBook& _book;
    enum class State { IDLE, WAITING, SENT } _state = State::IDLE;
    static constexpr double FIRST_PAUSE_SECONDS = 10;
    double _pause = FIRST_PAUSE_SECONDS; // until the next attempt
    CallId _timer = 0;
    Listener _sessionListener;
    Alive _alive;
};
