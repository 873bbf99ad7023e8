#include "game/VideoAdsController.h"

#include "core/AppConfig.h"
#include "core/InternetChecker.h"
#include "core/Log.h"
#include "core/SystemManager.h"
#include "framework/dialogs/DialogManager.h"
#include "game/GameController.h"
#include "game/GameScreen.h"
#include "game/LevelsModel.h"
#include "hud/SystemDialogs.h"
#include "platform/machine/Machine.h"
#include "player/DialogRequests.h"
#include "player/PlayerController.h"

VideoAdsController::VideoAdsController(SystemManager& systemManager) : _systemManager(systemManager) {
    // Each play of a level may be saved by a video once.
    auto& game = *systemManager.getController<GameController>();
    auto forget = [this] { _lookedLevels.erase(levelInPlay()); };
    _startListener = game.on(GameController::GAME_STARTED, forget);
    _restartListener = game.on(GameController::RESTART_GAME, forget);
}

int VideoAdsController::levelInPlay() const {
    const auto& board = _systemManager.getModel<LevelsModel>()->gameSessionFieldModel();
    return board ? board->id() : 0;
}

bool VideoAdsController::isOn() {
    return AppConfig::integer({"enable_video_ad"}) != 0;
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
    Log::error(LOG, "(canShowInDialog) Method not implemented for dialogType:", dialog);
    return false;
}

// The configuration tells which providers there are, and how much each is wanted.
VideoAdsController::Providers& VideoAdsController::providers() {
    if (!_providers.empty())
        return _providers;
    std::vector<std::pair<int, const char*>> wanted;
    for (const char* name : {"adcolony", "vungle"})
        if (const int priority = AppConfig::integer({"enable_video_" + std::string(name)}))
            wanted.emplace_back(-priority, name);
    std::ranges::sort(wanted);
    for (const auto& [priority, name] : wanted)
        _providers.push_back(Machine::current().phone.services.videos(name));
    return _providers;
}

RewardedVideos* VideoAdsController::readyProvider() {
    for (const auto& provider : providers())
        if (provider->available())
            return provider.get();
    return nullptr;
}

bool VideoAdsController::checkAvailableVideo() {
    return isOn() && InternetChecker::isInternetAvailable() && readyProvider();
}

void VideoAdsController::showVideo(std::function<void()> reward) {
    if (std::exchange(_isShowing, true))
        return;
    _reward = std::move(reward);
    RewardedVideos* provider = InternetChecker::isInternetAvailable() ? readyProvider() : nullptr;
    if (!provider)
        return finish(VideoOutcome::FAILED);
    const CallId timeout =
        _systemManager.clock().call(START_TIMEOUT, _showing.guard([this] { finish(VideoOutcome::FAILED); }));
    provider->show(_showing.guard([this, timeout] { _systemManager.clock().cancel(timeout); }),
                   _showing.guard([this, timeout](VideoOutcome outcome) {
                       _systemManager.clock().cancel(timeout);
                       finish(outcome);
                   }));
}

void VideoAdsController::finish(VideoOutcome outcome) {
    _showing.reset(); // one that was given up may still end some day
    _isShowing = false;
    const std::function<void()> reward = std::exchange(_reward, nullptr);
    if (outcome == VideoOutcome::WATCHED && reward) {
        countWatched();
        reward();
    }
    if (outcome != VideoOutcome::FAILED)
        return;
    Log::error(LOG, "Error Show Video Offer");
    if (!_systemManager.dialogManager()->checkShowing<Disconnected>())
        _systemManager.dialogManager()->show(Disconnected{});
}

void VideoAdsController::countWatched() {
    const Dialog* dialog = _systemManager.dialogManager()->currentDialog();
    const TypeKey type = dialog ? dialog->request().type() : TypeKey();
    if (type == TypeKey::of<OutOfMoves>())
        _lookedLevels.insert(levelInPlay());
    else if (type == TypeKey::of<BuyLife>())
        ++_lifeShowingCount;
}
