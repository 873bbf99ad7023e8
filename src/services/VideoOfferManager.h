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
    // Calls back once. The reason is empty when the video was watched to its end; else it is "Disabled",
    // "Internal Error", "Network Error", "Timeout", "Cancel" or "IO Error".
    void showVideoOffer(std::function<void(const std::string& reason)> done);

private:
    struct Provider {
        const char* channel; // of its lines in the screen log
        std::unique_ptr<RewardedVideos> videos;
    };

    void registerProvider(Provider provider, int priority); // kept if the phone has it
    const Provider* readyProvider() const;

    Clock& _clock;
    std::multimap<int, Provider, std::greater<>> _providers; // the most wanted first
    bool _isShowing = false;
    Alive _showing;
};
