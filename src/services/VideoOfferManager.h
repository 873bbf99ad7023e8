// The providers of videos that the player watches for a reward.
#pragma once

#include "platform/motion/Clock.h"
#include "platform/phone/PhoneServices.h"

#include <map>

class VideoOfferManager {
public:
    static constexpr double START_TIMEOUT = 7; // seconds in which a video must open

    explicit VideoOfferManager(Clock& clock) : _clock(clock) {}

    void registerConfiguredProviders(); // once, at the start
    bool hasProviders() const { return !_providers.empty(); }

    bool isVideoOfferAvailable() const { return readyProvider() != nullptr; }
    // Only then must others wait. Whoever can ask for one sees none, so one that never ends blocks nothing.
    bool isOpening() const { return _isOpening; }
    // The reason is empty when the video was watched to its end; else it is "Disabled", "Internal Error",
    // "Network Error", "Timeout", "Cancel" or "IO Error". A phone may open one after its "Timeout" all the
    // same; whoever watches it calls back a second time.
    void showVideoOffer(std::function<void(const std::string& reason)> done);
    void cancelOpening(); // nobody wants to see it any more, and nobody is called

private:
    struct Provider {
        const char* channel; // of its lines in the screen log
        std::unique_ptr<RewardedVideos> videos;
    };

    void registerProvider(Provider provider, int priority); // kept if the phone has it
    const Provider* readyProvider() const;

    Clock& _clock;
    std::multimap<int, Provider, std::greater<>> _providers; // the most wanted first
    bool _isOpening = false;
    std::function<void()> _giveUp; // the one that was asked for last
    Alive _alive;
};
