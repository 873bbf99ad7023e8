#include "services/VideoOfferManager.h"

#include "core/AppConfig.h"
#include "core/InternetChecker.h"
#include "platform/machine/Machine.h"

void VideoOfferManager::registerConfiguredProviders() {
    for (const std::string name : {"adcolony", "vungle"})
        if (const int priority = AppConfig::integer({"enable_video_" + name}))
            registerProvider(Machine::current().phone.services.videos(name), priority);
}

void VideoOfferManager::registerProvider(std::unique_ptr<RewardedVideos> provider, int priority) {
    if (!provider->supported())
        return;
    provider->initialize();
    _providers.emplace(priority, std::move(provider));
}

RewardedVideos* VideoOfferManager::readyProvider() const {
    for (const auto& [priority, provider] : _providers)
        if (provider->available())
            return provider.get();
    return nullptr;
}

void VideoOfferManager::showVideoOffer(std::function<void(const std::string&)> done) {
    RewardedVideos* provider = readyProvider();
    if (_isShowing)
        return done("Internal Error");
    if (!provider)
        return done("Disabled");
    if (!InternetChecker::isInternetAvailable())
        return done("Network Error");

    _isShowing = true;
    auto finish = _showing.guard([this, done = std::move(done)](const char* reason) {
        _showing.reset(); // one that was given up may still end some day
        _isShowing = false;
        done(reason);
    });
    const CallId timeout = _clock.call(START_TIMEOUT, [finish]() mutable { finish("Timeout"); });
    provider->show(_showing.guard([this, timeout] { _clock.cancel(timeout); }),
                   [finish](VideoOutcome outcome) mutable {
                       finish(outcome == VideoOutcome::WATCHED        ? ""
                              : outcome == VideoOutcome::CLOSED_EARLY ? "Cancel"
                                                                      : "IO Error");
                   });
}
