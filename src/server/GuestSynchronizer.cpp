/*
 * Sends the guest's save to the server and merges the answer into the guest's book, also while a
 * network's player is the current one. synchronizeSoon gathers news for three seconds and then
 * asks through _attempts; synchronize queues one request, whose letter is built when its turn
 * comes. The answer goes first to hearTime, which shifts the entries to the server's clock, and
 * then to take, which settles them.
 */
#include "server/GuestSynchronizer.h"

#include "core/config/URLConfig.h"
#include "core/net/InternetChecker.h"
#include "platform/machine/Machine.h"
#include "server/SaveSections.h"
#include "server/ServerSession.h"

#include <nlohmann/json.hpp>

using namespace saveSections;

GuestSynchronizer::GuestSynchronizer(GameServerTransport& transport, DeviceIntroduction& device,
                                     SaveBooks& books)
    : _transport(transport),
      _device(device),
      _books(books),
      _timeListener(device.on(DeviceIntroduction::ANSWERED, [this](const Json& data) { hearTime(data); })) {}

void GuestSynchronizer::synchronizeSoon() {
    const bool hasNews = _books.guest().isBehind() || (!_wasHeard && _books.current().isGuest());
    if (_timer != 0 || URLConfig::mobileAPIURL().empty() || !hasNews || _books.isMoving())
        return;
    constexpr double GATHER_SECONDS = 3;
    // The end of one attempt asks for the next, so that deeds done meanwhile go out too. A letter
    // holds at most 500 entries, so 1200 of them need three rounds, if the server confirms each.
    // Without internet the chain ends here.
    auto ended = _alive.guard([this](bool success) {
        success ? _attempts.succeeded() : _attempts.failed();
        if (InternetChecker::isInternetAvailable())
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
    if (URLConfig::mobileAPIURL().empty() || !InternetChecker::isInternetAvailable() || _books.isMoving())
        return done(false);

    // Filled when the letter is built and read when the answer comes, so that entries made in
    // between are not taken for confirmed.
    auto told = std::make_shared<std::vector<std::string>>();
    auto parameters = [this, told, rewrite, reset]() -> Json {
        if (_books.isMoving()) // since this letter waits for its turn
            return nullptr;
        SaveBook::Letter letter = _books.guest().letter();
        *told = std::move(letter.numbers);
        Json values = {{"save", toText(letter.save)}};
        if (rewrite)
            values["rewrite"] = 1;
        if (reset)
            values["reset"] = 1;
        return values;
    };
    auto answered = [this, done, told, isFinal = rewrite || reset](const Json* answer) {
        const bool isHeard = answer && ServerSession::hasData(*answer);
        _wasHeard = _wasHeard || isHeard;
        if (isHeard) {
            // The time comes first, since take applies the entries with the times that this
            // corrects.
            hearTime((*answer)["data"]);
            take(ObjectUtil::getValueByKeys(*answer, {"data", "save"}), *told, isFinal);
        }
        done(isHeard);
    };
    _transport.send("sync", URLConfig::mobileAPIURL(), std::move(parameters), std::move(answered));
}

// What was bought by a phone whose clock is wrong lasts as long as it should.
void GuestSynchronizer::hearTime(const Json& data) {
    if (const int64_t time = JsonReader(data, "the server's answer").longInteger("time", int64_t{0});
        time > 0)
        _books.guest().postponeEntries(
            Timestamp::setServerTime(time, SaveBook::GUEST, _transport.queue().answerTook()));
}

// Some servers keep just the save that was sent last. What they answer is that, or the one of an earlier
// installation, to which ours is added then.
void GuestSynchronizer::take(Json theirs, const std::vector<std::string>& told, bool isFinal) {
    SaveBook& book = _books.guest();
    const Json before = book.now();
    refuseWrong(theirs, "the server's save");
    if (ObjectUtil::valueOf(theirs, ENTRIES).is_array()) {
        book.take(theirs);
    } else {
        Json wins = ObjectUtil::valueOf(theirs, USER_LEVELS), nothing = Json::object();
        removeKnown(wins, ObjectUtil::valueOf(before, USER_LEVELS));
        const auto isNews = [&](const Json& order) { return !book.hasGot(ObjectUtil::toText(order)); };
        const bool hasMore =
            !wins.empty() || std::ranges::any_of(ObjectUtil::valueOf(theirs, STORE_ORDERS), isNews);
        const bool isOfEarlierGame = hasMore && !isFinal;
        if (isOfEarlierGame) {
            // The empty list says that this save counts none of our entries, so they stay and are
            // applied on top of it. The second request makes the server take the sum, and since
            // its answer is final, it can't start a third.
            theirs[ENTRIES] = Json::array();
            book.take(theirs);
            synchronize(nullptr, true, false);
        } else {
            // Either the server knows nothing new or it was told to take ours. Its save is left
            // aside, and the entries of the letter count as confirmed.
            book.take(nothing, told);
        }
    }
    if (book.now() != before)
        dispatch(MERGED);
}
