/*
 * Chooses the moments at which to ask the player for a rating. Wins, defeats and turns of the
 * wheel arrive as events. Wins and defeats are counted here, and RateService keeps a separate
 * count of actions. A good moment leads to showRateGameDialog(), which has the last word and
 * starts the counters again only when it has really asked.
 */
#include "features/prompts/RateGameController.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "core/net/InternetChecker.h"
#include "framework/dialogs/DialogManager.h"
#include "game/GameController.h"
#include "player/DialogRequests.h"
#include "player/PlayerController.h"
#include "server/GameServerManager.h"
#include "server/Timestamp.h"
#include "services/MobileController.h"
#include "shop/WheelModel.h"

#include <nlohmann/json.hpp>

RateGameController::RateGameController(SystemManager& systemManager, Rule rule)
    : _systemManager(systemManager),
      _mobile(systemManager.getController<MobileController>()->mobile()),
      _rule(rule) {
    auto& game = *systemManager.getController<GameController>();
    _listeners.push_back(game.on(GameController::TRACK_WIN_GAME, [this](const Json& facts) {
        // A missing count is read as -1, which lies outside any range of moves that starts at 0 or
        // above.
        const JsonReader won(facts, "a won level");
        onGameWin(won.integer("lastLevelPlayed"), won.integer("countAfterWin", -1));
    }));
    // Starting a level again and leaving it both count as a defeat.
    _listeners.push_back(game.on(GameController::RESTART_GAME, [this] { onGameLose(); }));
    _listeners.push_back(game.on(GameController::EXIT_GAME, [this] { onGameLose(); }));
    _listeners.push_back(
        systemManager.getModel<WheelModel>()->on(WheelModel::ROLL_WHEEL_SUCCESS, [this] { wheelRolled(); }));
}

bool RateGameController::hasPlayedEnough() const {
    const int level = _systemManager.getController<PlayerController>()->mePlayerModel().level();
    return level >= _rule.levelRequiredToShowDialog &&
           _mobile.rateService().getActionCounter() >=
               _mobile.gameServerManager().config().rateboxActionsCountRequired;
}

void RateGameController::onGameWin(int level, int countAfterWin) {
    RateService& rating = _mobile.rateService();
    // The win is counted before anything is checked, so it can itself be the one that makes the
    // count sufficient.
    rating.incrementActionCounter();
    ++_winCounter;
    if (_playerRated || !(level == _rule.shortcutLevel || hasPlayedEnough()))
        return Log::log(LOG, this, "not now; wins:", rating.getActionCounter(), "rated:", _playerRated);
    // Only the shortcut level can arrive here with too low a count, which is then filled up: with
    // 10 required and 4 counted, six are added. This happens even if none of the conditions below
    // is met.
    while (rating.getActionCounter() < _mobile.gameServerManager().config().rateboxActionsCountRequired)
        rating.incrementActionCounter();
    // One condition is enough, and their order only decides which reason is logged. The range of
    // moves includes both ends.
    const auto [fewest, most] = _rule.conditionMovesRemain;
    if (_loseCounter >= _rule.conditionLoseCount)
        showRateGameDialog("a win after defeats");
    else if (_winCounter >= _rule.conditionWinCount)
        showRateGameDialog("wins in a row");
    else if (countAfterWin >= fewest && countAfterWin <= most)
        showRateGameDialog("a narrow win");
    else
        Log::log(LOG, this, "not now: an ordinary win");
}

void RateGameController::onGameLose() {
    // Defeats add up across wins, while one defeat ends a row of wins. After defeat, win, defeat
    // there are two defeats and no wins in the row.
    ++_loseCounter;
    _winCounter = 0;
}

void RateGameController::wheelRolled() {
    constexpr const char* MIRROR = "2";
    const PrizeItemVO& prize = *_systemManager.getModel<WheelModel>()->prizeAtOffline();
    // Coins and services always count as good, but of the boosters only the one with this id does.
    const bool isGoodPrize =
        prize.type == "coins" || prize.type == "service" || (prize.type == "booster" && prize.id == MIRROR);
    if (!_playerRated && hasPlayedEnough() && isGoodPrize)
        showRateGameDialog("a good prize of the wheel");
}

// Each refusal returns before the counters are touched. A player who was offline at a good moment
// therefore keeps the wins and defeats, and the next win can ask again.
void RateGameController::showRateGameDialog(const char* reason) {
    RateService& rating = _mobile.rateService();
    const int64_t registered =
        _systemManager.getController<PlayerController>()->mePlayerModel().registrationTimestamp();
    if (!InternetChecker::isInternetAvailable())
        return Log::log(LOG, this, "not now: offline");
    if (Timestamp::time() - registered < _rule.registeredTimeSecondsRequired)
        return Log::log(LOG, this, "not now: the player is new");
    if (!rating.isCanRate() || rating.isDidRate())
        return Log::log(LOG, this, "never: the player has rated or declined");
    Log::log(LOG, this, "asks the player after", reason);
    _systemManager.dialogManager()->show(RateGame{});
    rating.resetRateBoxConditions();
    // Both counts begin anew after the question, so the same row of wins cannot bring it up again
    // at the next level.
    _winCounter = _loseCounter = 0;
}

void RateGameController::onCloseRateDialog() {
    // hasPlayedEnough() needs this count, so after closing the player has to gather the required
    // actions again.
    _mobile.rateService().resetActionCounter();
}

void RateGameController::showRateBox() {
    RateService& rating = _mobile.rateService();
    // This way to the rating depends only on the service being ready. The connection, the age of
    // the account and earlier ratings are not checked here as they are in showRateGameDialog().
    if (!rating.isInitialized())
        return;
    rating.showRatingDialog(rating.getActionCounter());
    rating.resetRateBoxConditions();
}
