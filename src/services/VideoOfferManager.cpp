/*
 * Keeps the video providers sorted by priority and shows a video through the first one that has
 * any available. Each showing has its own shared state, which begins as OPENING; the callbacks for
 * opening, timeout and outcome look at it to decide which of them may still act. A refusal is told
 * at once, and what happens later goes through finish.
 */
#include "services/VideoOfferManager.h"

#include "core/ScreenLog.h"
#include "core/config/AppConfig.h"
#include "core/net/InternetChecker.h"
#include "platform/machine/Machine.h"

void VideoOfferManager::registerConfiguredProviders() {
    const std::pair<std::string, const char*> known[] = {{"adcolony", "[AdColony]"}, {"vungle", "[Vungle]"}};
    // A priority of 0 leaves the provider out.
    for (const auto& [name, channel] : known)
        if (const int priority = AppConfig::integer({"enable_video_" + name}))
            registerProvider({channel, Machine::current().phone.services.videos(name)}, priority);
}

void VideoOfferManager::registerProvider(Provider provider, int priority) {
    if (!provider.videos->supported())
        return ScreenLog::getInstance().warn(provider.channel, "is not supported");
    provider.videos->initialize();
    ScreenLog::getInstance().info(provider.channel, "is initialized with the priority", priority);
    _providers.emplace(priority, std::move(provider));
}

const VideoOfferManager::Provider* VideoOfferManager::readyProvider() const {
    for (const auto& [priority, provider] : _providers)
        if (provider.videos->available())
            return &provider;
    return nullptr;
}

void VideoOfferManager::cancelOpening() {
    if (_isOpening)
        _giveUp();
}

void VideoOfferManager::showVideoOffer(std::function<void(const std::string&)> done) {
    // The callbacks below keep this pointer after the method has returned. That works because
    // entries of a multimap stay in place when others are added, and none is removed here.
    const Provider* provider = readyProvider();
    if (_isOpening)
        return done("Internal Error");
    if (!provider)
        return done("Disabled");
    if (!InternetChecker::isInternetAvailable())
        return done("Network Error");

    _isOpening = true;
    auto finish = [channel = provider->channel, done = std::move(done)](const std::string& reason) {
        if (reason.empty())
            ScreenLog::getInstance().info(channel, "a video was watched");
        else
            ScreenLog::getInstance().error(channel, "a video was not watched:", reason);
        done(reason);
    };
    enum class State { OPENING, OPEN, GIVEN_UP, OVER };
    const auto state = std::make_shared<State>(State::OPENING);
    // The state changes before cancel, so an outcome that cancel sets off already finds GIVEN_UP.
    // The caller is not told here: the timeout does that itself, and cancelOpening stays silent.
    _giveUp = [=, this] {
        *state = State::GIVEN_UP;
        _isOpening = false;
        provider->videos->cancel();
    };
    const CallId timeout = _clock.call(START_TIMEOUT, _alive.guard([=, this] {
        // cancelOpening leaves this call on the clock, so it can come when the state has moved on.
        if (*state != State::OPENING)
            return;
        _giveUp();
        finish("Timeout");
    }));
    auto opened = [=, this] {
        if (*state != State::OPENING)
            return;
        *state = State::OPEN;
        _isOpening = false;
        _clock.cancel(timeout);
    };
    provider->videos->show(_alive.guard(opened), _alive.guard([=](VideoOutcome outcome) {
        opened(); // it may have failed before
        const State last = std::exchange(*state, State::OVER);
        const char* reason = outcome == VideoOutcome::WATCHED        ? ""
                             : outcome == VideoOutcome::CLOSED_EARLY ? "Cancel"
                                                                     : "IO Error";
        // After a "Timeout" the state is GIVEN_UP: CLOSED_EARLY is then dropped, since the caller
        // has its answer, but WATCHED calls done again with "". A repeated outcome finds OVER and
        // is dropped.
        if (last == State::OPEN || (last == State::GIVEN_UP && outcome == VideoOutcome::WATCHED))
            finish(reason);
    }));
}
