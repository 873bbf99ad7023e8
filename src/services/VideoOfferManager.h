// The providers of videos that the player watches for a reward.
#pragma once

#include "platform/motion/Clock.h"
#include "platform/phone/PhoneServices.h"

#include <map>

class VideoOfferManager {
public:
    static constexpr double START_TIMEOUT = 7; // seconds in which a video must open

    explicit VideoOfferManager(Clock& clock) : _clock(clock) {}

    void registerConfiguredProviders();                                            // once, at the start
    void registerProvider(std::unique_ptr<RewardedVideos> provider, int priority); // kept if the phone has it
    bool hasProviders() const { return !_providers.empty(); }

    bool isVideoOfferAvailable() const { return readyProvider() != nullptr; }
    // Calls back once. The reason is empty when the video was watched to its end; else it is "Disabled",
    // "Internal Error", "Network Error", "Timeout", "Cancel" or "IO Error".
    void showVideoOffer(std::function<void(const std::string& reason)> done);

private:
    RewardedVideos* readyProvider() const;

    Clock& _clock;
    std::multimap<int, std::unique_ptr<RewardedVideos>, std::greater<>> _providers; // the most wanted first
    bool _isShowing = false;
    Alive _showing;
};
