// The conversation with the player's game server: a login opens a session, and whatever the server says goes
// into the book. A server that has forgotten the session is told the login again.
#pragma once

#include "core/net/Attempts.h"
#include "server/GameServerTransport.h"
#include "server/SaveBooks.h"

// Who a network says the player is.
struct ServerLogin {
    std::string network = SaveBook::GUEST, socialID;
    std::string accessToken;            // the proof of it; never logged
    std::vector<std::string> friendIDs; // of those who play
};

class ServerSession : public EventDispatcher {
public:
    static constexpr Event<> OPENED{"sessionOpened"};
    // The same of a player who was answered from the save so far. Carries what the server said.
    static constexpr Event<Json> OPENED_LATE{"sessionOpenedLate"};
    // It doesn't let such a player in. Carries why.
    static constexpr Event<std::string> REFUSED_LATE{"sessionRefusedLate"};

    ServerSession(GameServerTransport& transport, SaveBooks& books) : _transport(transport), _books(books) {}

    void changePlayer(ServerLogin login);
    const ServerLogin& login() const { return _login; }
    bool isGuest() const { return _transport.network() == SaveBook::GUEST; }
    int playerCount() const { return _playerCount; } // tells whether the player of an answer still plays

    // Sends "auth". Calls back with null where the server said nothing that can be understood, and not at all
    // when somebody else plays by then.
    void open(std::function<void(const Json& response)> done);
    void openAgain(std::vector<std::string> friendIDs, std::function<void()> done);
    // Seldom, where a server lets the player in and then doesn't know the session.
    void openIfMissing();
    // Sends "auth" in an open session where the server's last answer to it is at least so old: another phone
    // may have played for the account since, and friends have. Once at a time, and seldom. Whatever goes
    // wrong changes nothing.
    void refresh(int64_t seconds = 0);
    bool isRefreshing() const { return _isRefreshing; } // nobody waits for that answer
    bool isMissing() const { return !isGuest() && _state == State::NONE; }

    // A request that needs the session. Without an answer there is nothing in `done`.
    void send(const std::string& method, const std::string& url, GameServerTransport::Parameters parameters,
              GameServerQueue::Done done, const std::string& number = "") {
        send(method, url, std::move(parameters), std::move(done), number, true);
    }

    // Everything that the server says passes here once, before the save or anybody else sees it.
    Json take(Json response, const std::vector<std::string>& confirmed = {},
              const SaveBook::Edit& deed = nullptr);
    static bool hasData(const Json& response);

private:
    void send(const std::string& method, const std::string& url, GameServerTransport::Parameters parameters,
              GameServerQueue::Done done, const std::string& number, bool mayRepeat);
    GameServerTransport::Parameters whilePlaying(GameServerTransport::Parameters parameters);
    bool isOpen() const { return _state == State::OPEN || _state == State::REFRESHING; }

    GameServerTransport& _transport;
    SaveBooks& _books;
    ServerLogin _login;
    enum class State { NONE, OPENING, OPEN, REFRESHING } _state = State::NONE;
    int64_t _toldAt = 0; // when "auth" was answered last, by the clock that nobody can set
    bool _isRefreshing = false;
    int _playerCount = 0;
    Attempts _logins{10}, _refreshes{10};
};
