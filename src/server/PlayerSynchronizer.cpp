/*
 * Sends the current player's save when it is behind and the session is open, and hands the answer
 * to the session. _state keeps a second request out of the queue while one is WAITING; once its
 * letter is SENT, another may queue up for newer deeds. synchronizeSoon and the failures go
 * through _attempts, which spaces them out.
 */
#include "server/PlayerSynchronizer.h"

#include "core/config/URLConfig.h"
#include "core/net/InternetChecker.h"

#include <nlohmann/json.hpp>

PlayerSynchronizer::PlayerSynchronizer(ServerSession& session, SaveBooks& books)
    : _session(session),
      _books(books),
      _sessionListener(session.on(ServerSession::OPENED, [this] { synchronize(); })) {}

void PlayerSynchronizer::synchronizeSoon() {
    if (canSynchronize())
        _attempts.make([this] { synchronize(); });
}

bool PlayerSynchronizer::canSynchronize() {
    return !_session.isGuest() && _books.current().isBehind() && InternetChecker::isInternetAvailable();
}

void PlayerSynchronizer::synchronize() {
    if (!canSynchronize() || _state == State::WAITING)
        return; // it takes along whatever is in the book when its turn comes
    _session.openIfMissing();
    if (_session.isMissing())
        return _attempts.again([this] { synchronize(); });
    _state = State::WAITING;
    auto letter = std::make_shared<std::optional<SaveBook::Letter>>();
    // The count marks whose request this is. When the player changes before the letter is built,
    // nothing is sent, and an answer that comes after the change is dropped.
    const int player = _session.playerCount();
    auto parameters = [this, letter, player]() -> Json {
        if (player != _session.playerCount() || !_books.current().isBehind())
            return nullptr; // the save of whoever has gone waits for their return
        _state = State::SENT;
        *letter = _books.current().letter();
        return {{"save", toText((*letter)->save)}};
    };
    _session.send("mobile-sync/online", URLConfig::mobileSocialMainURL(), std::move(parameters),
                  [this, letter, player](const Json* answer) {
                      if (player == _session.playerCount())
                          answered(answer, *letter);
                  });
}

void PlayerSynchronizer::answered(const Json* answer, const std::optional<SaveBook::Letter>& letter) {
    // Without a letter the request left the queue unsent, so nothing waits any more. With one,
    // WAITING belongs to a later request and has to stay, or a third could queue beside it.
    if (!letter || _state == State::SENT) // else the next one waits already
        _state = State::IDLE;
    if (!letter)
        return;
    if (!answer || !ServerSession::hasData(*answer))
        return _attempts.again([this] { synchronize(); });
    _attempts.succeeded();
    _session.take(*answer, letter->numbers);
    dispatch(SYNCHRONIZED);
    synchronizeSoon(); // a letter may hold no more than the oldest entries
}
