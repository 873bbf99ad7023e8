/*
 * Decides where a reward video may be offered and follows one from its opening to the reward or to
 * being given up. canShowInDialog holds the rules for each dialog, checkAvailableVideo tells
 * whether a video can be had right now, and showVideo starts it with listeners that cancel the
 * opening when the player moves on. A rewarded video is counted by countWatched, and
 * canShowInDialog reads those counts for its next answer.
 */
#include "game/VideoAdsController.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "core/config/AppConfig.h"
#include "core/net/InternetChecker.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/dialogs/ScreenManager.h"
#include "game/GameController.h"
#include "game/LevelsModel.h"
#include "hud/dialogs/SystemDialogs.h"
#include "player/DialogRequests.h"
#include "player/PlayerController.h"
#include "server/ServerConnection.h"
#include "services/MobileController.h"

VideoAdsController::VideoAdsController(SystemManager& systemManager) : _systemManager(systemManager) {
    // Each attempt may be saved by a video once.
    _startListener = systemManager.getController<GameController>()->on(
        GameController::TRACK_START_GAME, [this] { _lookedLevels.erase(levelInPlay()); });
}

int VideoAdsController::levelInPlay() const {
    const auto& board = _systemManager.getModel<LevelsModel>()->gameSessionFieldModel();
    return board ? board->id() : 0;
}

bool VideoAdsController::isOn() const {
    return AppConfig::flag({"enable_video_ad"}) && videos().hasProviders();
}

bool VideoAdsController::canShowInDialog(TypeKey dialog) const {
    if (!isOn() || dialog == TypeKey::of<PlayLevel>())
        return false;
    const MePlayerModel& player = _systemManager.getController<PlayerController>()->mePlayerModel();
    const int age = player.timeSinceRegistrationSec();
    // The wheel needs only videos to be on: neither payments nor the player's age matter.
    if (dialog == TypeKey::of<WheelOfFortune>())
        return true;
    // Only for players who have never paid, have no life left and registered at least 172800
    // seconds, or two days, ago.
    if (dialog == TypeKey::of<BuyLife>())
        return !player.hasRealCashPayment() && !player.hasLife() && age >= VIDEO_ADS_TIMEOUT &&
               _lifeShowingCount < MAX_SHOWING_COUNT_IN_BUY_LIFE_DIALOG;
    // Depends on the level in play as well: once a video has been watched there, none is offered
    // until a new start of that level clears the entry.
    if (dialog == TypeKey::of<OutOfMoves>())
        return !player.hasRealCashPayment() && !_lookedLevels.contains(levelInPlay()) &&
               age > VIDEO_ADS_TIMEOUT;
    Log::error(LOG, this, "(canShowInDialog) Method not implemented for dialogType:", dialog);
    return false;
}

VideoOfferManager& VideoAdsController::videos() const {
    return _systemManager.getController<MobileController>()->mobile().videoOfferManager();
}

bool VideoAdsController::checkAvailableVideo() {
    return isOn() && InternetChecker::isInternetAvailable() && videos().isVideoOfferAvailable();
}

void VideoAdsController::showVideo(std::function<void()> reward, TypeKey dialog,
                                   std::function<void()> givenUp) {
    // A second request during an opening is dropped, and neither of its callbacks is called.
    if (videos().isOpening())
        return;
    // Returns before givenUp is stored, so without internet the caller isn't told; the player sees
    // the dialog instead.
    if (!InternetChecker::isInternetAvailable())
        return tellOfFailure();
    auto ended = [this, dialog, reward = std::move(reward)](const std::string& reason) {
        // An empty reason means that the video was watched to its end; any other text is an error
        // and earns nothing.
        if (!reason.empty()) {
            Log::error(LOG, this, "Error Show Video Offer", reason);
            tellOfFailure();
        } else if (reward) {
            // Counted before the reward runs, so that a dialog refreshed by the reward already
            // sees the new count.
            countWatched(dialog);
            reward();
        }
    };
    _givenUp = std::move(givenUp);
    awaitGoingOn();
    const auto& server = _systemManager.getController<ServerConnection>()->gameServerManager();
    videos().showVideoOffer(server.whilePlaying().guard(_alive.guard(std::move(ended))));
}

// A video belongs to the place that has offered it. It doesn't open over what covers that place or was opened
// from it, nor for the next player.
void VideoAdsController::awaitGoingOn() {
    DialogManager& dialogs = *_systemManager.dialogManager();
    ScreenManager& screens = *_systemManager.screenManager();
    const auto cancel = [this] { cancelVideo(); };
    // The place is fixed when the video is asked for: the open dialog, or the screen if there is
    // none. The hiding of anything else passes by this handler.
    const auto hidden = [this, place = dialogs.currentDialog() ? dialogs.currentDialog()
                                                               : screens.currentScreen()](Dialog* left) {
        if (left == place)
            cancelVideo();
    };
    // Replaces the listeners of the video before. They stay on after the opening, when cancelVideo
    // finds nothing to do.
    _goingOnListeners = {
        dialogs.on(DialogManager::CURRENT_CHANGED, cancel), dialogs.on(DialogConstants::HIDE_START, hidden),
        screens.on(DialogConstants::HIDE_START, hidden),
        _systemManager.getController<MobileController>()->mobile().on(Mobile::SOCIAL_CONNECT_BEGIN, cancel),
        _systemManager.getController<PlayerController>()->on(PlayerController::PLAYER_CHANGED, cancel)};
}

void VideoAdsController::cancelVideo() {
    // Only an opening can be cancelled; a video that is already running goes on and may still earn
    // its reward.
    if (!videos().isOpening())
        return;
    videos().cancelOpening();
    // Emptied before the call, so that it is told once at most, and a new showVideo from within it
    // can store its own callback.
    if (const auto tell = std::exchange(_givenUp, nullptr))
        tell();
}

void VideoAdsController::tellOfFailure() const {
    // Several failures in a row don't pile up the same dialog.
    if (!_systemManager.dialogManager()->checkShowing<Disconnected>())
        _systemManager.dialogManager()->show(Disconnected{});
}

void VideoAdsController::countWatched(TypeKey dialog) {
    // The first limit is per level and is lifted by a new start, while the count for lives only
    // grows. Videos from other places, or with no dialog named, count towards neither.
    if (dialog == TypeKey::of<OutOfMoves>())
        _lookedLevels.insert(levelInPlay());
    else if (dialog == TypeKey::of<BuyLife>())
        ++_lifeShowingCount;
}
