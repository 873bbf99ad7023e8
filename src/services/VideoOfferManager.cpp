#include "services/VideoOfferManager.h"

#include "core/ScreenLog.h"
#include "core/config/AppConfig.h"
#include "core/net/InternetChecker.h"
#include "platform/machine/Machine.h"

void VideoOfferManager::registerConfiguredProviders() {
    const std::pair<std::string, const char*> known[] = {{"adcolony", "[AdColony]"}, {"vungle", "[Vungle]"}};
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

void VideoOfferManager::showVideoOffer(std::function<void(const std::string&)> done) {
    const Provider* provider = readyProvider();
    if (_isShowing)
        return done("Internal Error");
    if (!provider)
        return done("Disabled");
    if (!InternetChecker::isInternetAvailable())
        return done("Network Error");

    _isShowing = true;
    auto finish = _showing.guard(
        [this, channel = provider->channel, done = std::move(done)](const std::string& reason) {
            if (reason.empty())
                ScreenLog::getInstance().info(channel, "a video was watched");
            else
                ScreenLog::getInstance().error(channel, "a video was not watched:", reason);
            _showing.reset(); // one that was given up may still end some day
            _isShowing = false;
            done(reason);
        });
    const CallId timeout = _clock.call(START_TIMEOUT, [finish]() mutable { finish("Timeout"); });
    provider->videos->show(_showing.guard([this, timeout] { _clock.cancel(timeout); }),
                           [finish](VideoOutcome outcome) mutable {
                               finish(outcome == VideoOutcome::WATCHED        ? ""
                                      : outcome == VideoOutcome::CLOSED_EARLY ? "Cancel"
                                                                              : "IO Error");
                           });
}
