#include "features/prompts/RateGameController.h"

#include "core/InternetChecker.h"
#include "core/Log.h"
#include "core/SystemManager.h"
#include "framework/dialogs/DialogManager.h"
#include "game/GameController.h"
#include "player/DialogRequests.h"
#include "player/PlayerController.h"
#include "server/Timestamp.h"
#include "services/MobileController.h"
#include "shop/WheelModel.h"

#include <nlohmann/json.hpp>

RateGameController::RateGameController(SystemManager& systemManager)
    : _systemManager(systemManager),
      _rating(systemManager.getController<MobileController>()->mobile().rateService()) {
    auto& game = *systemManager.getController<GameController>();
    _listeners.push_back(
        game.on(GameController::TRACK_WIN_GAME, [this](const Json& won) { onGameWin(won); }));
    // What celebrates the win comes first.
    _listeners.push_back(game.on(GameController::UPDATE_MAP, [this] {
        if (std::exchange(_isWaitingForMap, false))
            _systemManager.dialogManager()->show(RateGame{});
    }));
    _listeners.push_back(game.on(GameController::RESTART_GAME, [this] { onGameLose(); }));
    _listeners.push_back(game.on(GameController::EXIT_GAME, [this] { onGameLose(); }));
    _listeners.push_back(
        systemManager.getModel<WheelModel>()->on(WheelModel::ROLL_WHEEL_SUCCESS, [this] { wheelRolled(); }));
}

// The player has come far enough, and has played enough since the last time.
bool RateGameController::isPatientEnough() const {
    return _systemManager.getController<PlayerController>()->mePlayerModel().level() >= FIRST_LEVEL &&
           _rating.getActionCounter() >= ACTIONS_REQUIRED;
}

void RateGameController::onGameWin(const Json& game) {
    const JsonReader won(game, "a won level");
    _rating.incrementActionCounter();
    ++_winCounter;
    const bool isFirstTime = won.integer("lastLevelPlayed") == FIRST_LEVEL;
    if (_playerRated || !(isFirstTime || isPatientEnough()))
        return;
    while (_rating.getActionCounter() < ACTIONS_REQUIRED)
        _rating.incrementActionCounter();
    const int left = won.integer("countAfterWin", -1);
    const bool wasNarrow = left >= 0 && left <= 5;
    if (_loseCounter >= 2 || _winCounter >= 3 || wasNarrow)
        _isWaitingForMap = mayAsk();
}

void RateGameController::onGameLose() {
    ++_loseCounter;
    _winCounter = 0;
}

void RateGameController::wheelRolled() {
    const PrizeItemVO& prize = *_systemManager.getModel<WheelModel>()->prize();
    const bool isDear = prize.type != "booster" || prize.id == "2";
    if (!_playerRated && isPatientEnough() && isDear && mayAsk())
        _systemManager.dialogManager()->enqueueAsLast(RateGame{}); // the wheel has still to turn
}

bool RateGameController::mayAsk() {
    constexpr int64_t DAY = 86400;
    const int64_t registered =
        _systemManager.getController<PlayerController>()->mePlayerModel().registrationTimestamp();
    if (!InternetChecker::isInternetAvailable() || Timestamp::time() - registered < DAY ||
        !_rating.isCanRate() || _rating.isDidRate())
        return false;
    Log::log(LOG, "asks the player");
    _winCounter = _loseCounter = 0;
    _rating.resetRateBoxConditions();
    return true;
}

void RateGameController::onCloseRateDialog() {
    _rating.resetActionCounter();
}

void RateGameController::showRateBox() {
    if (!_rating.isInitialized())
        return;
    _rating.showRatingDialog(_systemManager.getController<PlayerController>()->mePlayerModel().level());
    _rating.resetRateBoxConditions();
}
