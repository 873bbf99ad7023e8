#include "game/VideoAdsController.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "core/config/AppConfig.h"
#include "core/net/InternetChecker.h"
#include "framework/dialogs/DialogManager.h"
#include "game/GameController.h"
#include "game/LevelsModel.h"
#include "hud/dialogs/SystemDialogs.h"
#include "player/DialogRequests.h"
#include "player/PlayerController.h"
#include "services/MobileController.h"

VideoAdsController::VideoAdsController(SystemManager& systemManager) : _systemManager(systemManager) {
    _startListener = systemManager.getController<GameController>()->on(GameController::TRACK_START_GAME,
                                                                       [this] { levelStarted(); });
}

// Each attempt may be saved by a video once. A counter that changes proves that no video is playing, so one
// that never reported its end is forgotten then.
void VideoAdsController::levelStarted() {
    _lookedLevels.erase(levelInPlay());
    if (const auto& board = _systemManager.getModel<LevelsModel>()->gameSessionFieldModel())
        _counterListener =
            board->on(BaseGameFieldEvent::GAME_COUNT_UI_UPDATE, [this] { _isShowing = false; });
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
    if (dialog == TypeKey::of<WheelOfFortune>())
        return true;
    if (dialog == TypeKey::of<BuyLife>())
        return !player.hasRealCashPayment() && !player.hasLife() && age >= VIDEO_ADS_TIMEOUT &&
               _lifeShowingCount < MAX_SHOWING_COUNT_IN_BUY_LIFE_DIALOG;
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

void VideoAdsController::showVideo(std::function<void()> reward, TypeKey dialog) {
    if (_isShowing)
        return;
    if (!InternetChecker::isInternetAvailable())
        return tellOfFailure();
    _isShowing = true;
    videos().showVideoOffer(
        _alive.guard([this, dialog, reward = std::move(reward)](const std::string& reason) {
            _isShowing = false;
            if (!reason.empty()) {
                Log::error(LOG, this, "Error Show Video Offer", reason);
                tellOfFailure();
            } else if (reward) {
                countWatched(dialog);
                reward();
            }
        }));
}

void VideoAdsController::tellOfFailure() const {
    if (!_systemManager.dialogManager()->checkShowing<Disconnected>())
        _systemManager.dialogManager()->show(Disconnected{});
}

void VideoAdsController::countWatched(TypeKey dialog) {
    if (dialog == TypeKey::of<OutOfMoves>())
        _lookedLevels.insert(levelInPlay());
    else if (dialog == TypeKey::of<BuyLife>())
        ++_lifeShowingCount;
}
