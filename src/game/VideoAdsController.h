// Decides where a video may be watched for a reward, and plays one at a time:
//
//     part("BtnVideo").setVisible(videos->canShowInDialog<BuyLife>() && videos->checkAvailableVideo());
//     attach<ZButton>("BtnVideo").click([=] { videos->showVideo([] { giveLife(); }); });
#pragma once

#include "core/TypeKey.h"
#include "platform/basics/Event.h"

#include <array>
#include <set>

class GameController;
class SystemManager;
class VideoOfferManager;

class VideoAdsController {
public:
    static constexpr const char* LOG = "VideoAdsController";
    static constexpr int VIDEO_ADS_TIMEOUT = 172800; // seconds after which a new player is offered the first
    static constexpr int MAX_SHOWING_COUNT_IN_BUY_LIFE_DIALOG = 5; // in one run of the game
    // What a video is worth during a level: moves, seconds, or percent of damage to a villain.
    static constexpr int MOVES_BONUS = 3, TIME_BONUS = 15, DAMAGE_BONUS = 5;

    // The player and the game must be registered before.
    explicit VideoAdsController(SystemManager& systemManager);

    // Whether this dialog may offer one to this player.
    template <class Shown> bool canShowInDialog() const { return canShowInDialog(TypeKey::of<Shown>()); }
    bool canShowInDialog(TypeKey dialog) const;

    bool checkAvailableVideo(); // whether there is one to be seen now

    // The reward is given when it was watched to its end, to whoever has asked for it. Some dialogs may offer
    // only so many.
    template <class Shown>
    void showVideo(std::function<void()> reward, std::function<void()> givenUp = nullptr) {
        showVideo(std::move(reward), TypeKey::of<Shown>(), std::move(givenUp));
    }
    void showVideo(std::function<void()> reward, TypeKey dialog = {},
                   std::function<void()> givenUp = nullptr);
    // One may take long to open. Whoever has no use for its reward any more isn't shown it, and may ask for
    // another. It is given up by itself when the player goes on from the place that has offered it.
    void cancelVideo();

private:
    bool isOn() const;
    VideoOfferManager& videos() const;
    void awaitGoingOn();
    void tellOfFailure() const;
    void countWatched(TypeKey dialog);
    int levelInPlay() const; // 0 for none

    SystemManager& _systemManager;
    int _lifeShowingCount = 0;
    std::set<int> _lookedLevels; // where the player has already come back by a video
    Listener _startListener;
    std::function<void()> _givenUp;            // whoever has asked for the last video hears of it
    std::array<Listener, 5> _goingOnListeners; // since then
    Alive _alive;
};
