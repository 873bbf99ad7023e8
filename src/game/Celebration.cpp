#include "game/Celebration.h"

#include "core/SystemManager.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/dialogs/ScreenManager.h"
#include "game/AfterVictory.h"
#include "game/GameController.h"
#include "game/LevelStatistics.h"
#include "game/LevelsModel.h"
#include "game/boosters/BoostersController.h"
#include "game/boosters/NewBoosters.h"
#include "heroes/HeroesController.h"
#include "player/PlayerController.h"
#include "player/TopListService.h"
#include "server/GameServerManager.h"
#include "server/SaveSections.h"

#include <nlohmann/json.hpp>

Celebration::Celebration(SystemManager& systemManager, EventDispatcher& game)
    : _systemManager(systemManager),
      _game(game),
      _levelTop(std::make_shared<Json>(Json::array())) {
    _mapListener = systemManager.screenManager()->on(DialogConstants::SHOW_COMPLETE, [this] {
        if (_systemManager.screenManager()->shows<Lobby, EventLocation>())
            celebrate();
    });
}

GameServerManager& Celebration::server() const {
    return _systemManager.getController<ServerConnection>()->gameServerManager();
}

void Celebration::playerCame() {
    _queueListener.stop();
    _answerToWin.reset();
    _win.reset();
    _levelTop = std::make_shared<Json>(Json::array());
    const std::optional<NewWin> win = NewWin::of(server());
    const bool hasOpenedLevel = win && win->isFirst && win->level < LevelsModel::MIN_BONUS_LOCATION_LEVEL;
    _systemManager.getModel<LevelsModel>()->unlockLevel = hasOpenedLevel ? win->level + 1 : 0;
}

// Whether it is the first win is known only when the goals are reached.
const NewWin& Celebration::noteWin(int points, int stars, std::shared_ptr<const Json> levelTop) {
    LevelsModel& levels = *_systemManager.getModel<LevelsModel>();
    const GameFieldModel& board = *levels.gameSessionFieldModel();
    if (!_win)
        _win = {.level = board.id(),
                .isBoss = board.checkIsBossLevel(),
                .isFirst = !levels.isLevelCompleted(board.id())};
    _win->points = points;
    _win->stars = stars;
    _win->keep(server());
    _levelTop = std::move(levelTop);
    levels.unlockLevel = _win->isFirst ? _win->level + 1 : 0;
    return *_win;
}

void Celebration::answered(const Json& answer) {
    _answerToWin = std::make_shared<Json>(answer);
}

// On the first map after a win, whenever that is.
void Celebration::celebrate() {
    const std::optional<NewWin> win = NewWin::of(server());
    if (!win || _queueListener.listening())
        return;
    DialogManager& dialogs = *_systemManager.dialogManager();
    const Victory victory = win->victory();
    dialogs.show(victory);
    const int playersLevel = _systemManager.getController<PlayerController>()->mePlayerModel().level();
    const bool isLevelUp = win->isFirst && playersLevel == saveSections::levelAfter(victory.level);
    if (auto* heroes = isLevelUp ? _systemManager.getController<HeroesController>() : nullptr)
        heroes->checkForOpenedHero();
    if (auto* boosters = isLevelUp ? _systemManager.getController<BoostersController>() : nullptr)
        NewBoosters::checkForOpenedBooster(_systemManager, boosters->shopItems());
    if (victory.level <= LevelsModel::MIN_LEVEL)
        LevelStatistics::trackLevelUp(playersLevel);
    if (!AfterVictory::checkOvertake(_systemManager))
        checkBeatFriend(victory);

    const auto answer = std::exchange(_answerToWin, nullptr);
    Json data = answer ? *answer : Json::object();
    data["user_level"] = Json::array({win->progress()});
    _game.dispatch(GameController::UPDATE_MAP, data);

    const auto celebrated = [this] {
        _queueListener.stop();
        NewWin::forget(server());
    };
    if (dialogs.checkShowing<Victory>())
        _queueListener = dialogs.on(DialogConstants::DIALOGS_QUEUE_COMPLETE, celebrated);
    else
        celebrated();
}

void Celebration::checkBeatFriend(const Victory& victory) {
    PlayerController& players = *_systemManager.getController<PlayerController>();
    const std::string playerID = players.mePlayerModel().socialID();
    if (players.mePlayerModel().level() < AfterVictory::FIRST_LEVEL)
        return;
    const bool isBeaten = AfterVictory::isFriendBeaten(*_levelTop, victory.points, playerID);
    _game.dispatch(GameController::BEAT_FRIEND_RECORD_REQUESTED);
    TopListService::downloadLevelTop(victory.level, _alive.guard([this, isBeaten, level = victory.level](
                                                                     std::shared_ptr<const Json> levelTop) {
        if (isBeaten)
            _systemManager.dialogManager()->show(BeatFriendRecord{level, std::move(levelTop)});
        _game.dispatch(GameController::BEAT_FRIEND_RECORD_RECEIVED);
    }));
}
