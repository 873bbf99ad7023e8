#include "server/GuestSynchronizer.h"

#include "core/config/URLConfig.h"
#include "core/net/InternetChecker.h"
#include "platform/machine/Machine.h"
#include "server/SaveSections.h"
#include "server/ServerSession.h"

#include <nlohmann/json.hpp>

// Else it is the save that the server has just taken.
bool GuestSynchronizer::hasUnknownWins(const Json& theirs) {
    Json wins = ObjectUtil::valueOf(theirs, saveSections::USER_LEVELS);
    saveSections::removeKnown(wins, ObjectUtil::valueOf(_book.save(), saveSections::USER_LEVELS));
    return !wins.empty();
}

void GuestSynchronizer::synchronizeSoon() {
    if (_timer != 0 || URLConfig::mobileAPIURL().empty())
        return;
    constexpr double GATHER_SECONDS = 3;
    auto ended = _alive.guard([this](bool success) {
        if (success)
            _attempts.succeeded();
        else if (_book.isGuest() && InternetChecker::isInternetAvailable())
            synchronizeSoon();
    });
    _timer = Machine::current().clock.call(GATHER_SECONDS, _alive.guard([this, ended] {
        _timer = 0;
        _attempts.make([this, ended] { synchronize(ended, false, false); });
    }));
}

void GuestSynchronizer::synchronize(std::function<void(bool)> done, bool rewrite, bool reset) {
    if (!done)
        done = [](bool) {};
    _device.introduce();
    if (URLConfig::mobileAPIURL().empty() || !InternetChecker::isInternetAvailable() || !_book.isGuest())
        return done(false);

    auto numbers = std::make_shared<std::vector<std::string>>();
    auto parameters = [this, numbers, rewrite, reset]() -> Json {
        if (!_book.isGuest())
            return nullptr;
        SaveBook::Letter letter = _book.letter();
        *numbers = std::move(letter.numbers);
        Json values = {{"save", toText(letter.save)}};
        if (rewrite)
            values["rewrite"] = 1;
        if (reset)
            values["reset"] = 1;
        return values;
    };
    auto answered = [this, done, numbers, isFinal = rewrite || reset](const Json* answer) {
        if (!answer || !ServerSession::hasData(*answer) || !_book.isGuest())
            return done(false);
        const Json& theirs = ObjectUtil::getValueByKeys(*answer, {"data", "save"});
        if (!isFinal && hasUnknownWins(theirs)) {
            merge(theirs);
        } else if (!numbers->empty()) {
            Json nothing = Json::object();
            _book.take(nothing, *numbers);
        }
        done(true);
    };
    _transport.send("sync", URLConfig::mobileAPIURL(), std::move(parameters), std::move(answered));
}

void GuestSynchronizer::sendForLater() {
    const std::optional<Json> save = _book.guestsNews();
    if (save && !URLConfig::mobileAPIURL().empty())
        _transport.send("sync", URLConfig::mobileAPIURL(), {{"save", toText(*save)}}, [](const Json*) {});
}

// The server knew another save of this guest, from before the game was installed anew. It is the older one,
// so what was done since lies on top. The server then takes both as one.
void GuestSynchronizer::merge(Json theirs) {
    saveSections::refuseWrong(theirs, "the server's save");
    _book.take(theirs);
    synchronize(nullptr, true, false);
    dispatch(MERGED);
}
