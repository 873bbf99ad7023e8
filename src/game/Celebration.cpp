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
#include "services/MobileController.h"

#include <nlohmann/json.hpp>

// A celebration lasts until these were read. Whatever else is open or waits, such as the next level's entry,
// is no part of it.
static const std::vector<TypeKey>& dialogsOfWin() {
    static const std::vector types{TypeKey::of<Victory>(),           TypeKey::of<HeroLevelUp>(),
                                   TypeKey::of<BoosterDiscovered>(), TypeKey::of<OvertakeFriend>(),
                                   TypeKey::of<BeatFriendRecord>(),  TypeKey::of<FinishLocation>()};
    return types;
}

Celebration::Celebration(SystemManager& systemManager, EventDispatcher& game)
    : _systemManager(systemManager),
      _game(game),
      _levelTop(std::make_shared<Json>(Json::array())) {
    _listeners.push_back(
        systemManager.screenManager()->on(DialogConstants::SHOW_COMPLETE, [this] { mapIsThere(); }));
    _listeners.push_back(
        systemManager.dialogManager()->on(DialogManager::DIALOG_QUEUE_IS_EMPTY, [this] { mapIsThere(); }));
    auto* mobile = systemManager.getController<MobileController>();
    if (!mobile)
        return;
    constexpr int AFTER_THE_MAP = -1;
    _listeners.push_back(mobile->mobile().on(SocialManager::INITIALIZED, [this] { playerLeaves(); }));
    _listeners.push_back(mobile->on(Mobile::MOBILE_AUTHORIZED, [this] { mapIsThere(); }, AFTER_THE_MAP));
}

int Celebration::playersLevel() const {
    return _systemManager.getController<PlayerController>()->mePlayerModel().level();
}

GameServerManager& Celebration::server() const {
    return _systemManager.getController<ServerConnection>()->gameServerManager();
}

void Celebration::playerCame() {
    // An account that goes on where the guest stands walks to the next level, and hears of all that the win
    // has opened.
    int& unlockLevel = _systemManager.getModel<LevelsModel>()->unlockLevel;
    if (playersLevel() != _winnersLevel) {
        unlockLevel = 0;
        _systemManager.dialogManager()->removeFromQueue(
            {TypeKey::of<FinishLocation>(), TypeKey::of<HeroLevelUp>(), TypeKey::of<BoosterDiscovered>()});
    }
    _win.reset();
    _levelTop = std::make_shared<Json>(Json::array());
    const std::optional<NewWin> win = NewWin::of(server());
    if (win && win->isFirst && win->level < LevelsModel::MIN_BONUS_LOCATION_LEVEL)
        unlockLevel = win->level + 1;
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
    // The latest scores may have come after the level's entry had closed.
    const auto latestTop = TopListService::knownLevelTop(_win->level);
    _levelTop = latestTop ? latestTop : std::move(levelTop);
    levels.unlockLevel = _win->isFirst ? _win->level + 1 : 0;
    _winnersLevel = 0; // until it is celebrated
    return *_win;
}

// On the first map after a win, whenever that is, also where its player comes to an open one, perhaps beside
// the last player's "YOU WIN!". While somebody logs in, the save is theirs already.
void Celebration::mapIsThere() {
    auto* mobile = _systemManager.getController<MobileController>();
    DialogManager& dialogs = *_systemManager.dialogManager();
    const std::optional<NewWin> win = NewWin::of(server());
    if (!win || _dialogListener.listening() || dialogs.checkShowing<Victory>() ||
        !_systemManager.screenManager()->staysOn<Lobby, EventLocation>() ||
        (mobile && !mobile->mobile().isPlayerThere()))
        return;
    _dialogListener = dialogs.on(DialogConstants::HIDE_COMPLETE, [this] { endWhenRead(); });
    _unseenListener = dialogs.on(DialogConstants::SHOW_START, [this](Dialog* shown) {
        if (shown->request().type() == TypeKey::of<Victory>())
            _unseenListener.stop();
    });
    const Victory victory = win->victory();
    dialogs.show(victory);
    _winnersLevel = playersLevel();
    const bool isLevelUp = win->isFirst && _winnersLevel == saveSections::levelAfter(victory.level);
    if (auto* heroes = isLevelUp ? _systemManager.getController<HeroesController>() : nullptr)
        heroes->checkForOpenedHero();
    if (auto* boosters = isLevelUp ? _systemManager.getController<BoostersController>() : nullptr)
        NewBoosters::checkForOpenedBooster(_systemManager, boosters->shopItems());
    if (victory.level <= LevelsModel::MIN_LEVEL)
        LevelStatistics::trackLevelUp(_winnersLevel);
    if (!isLevelUp || !AfterVictory::checkOvertake(_systemManager, *_levelTop))
        checkBeatFriend(victory);
    _game.dispatch(GameController::UPDATE_MAP, {{"user_level", {win->progress()}}});
    endWhenRead();
}

// Somebody logs in or out, also beside "YOU WIN!". The save is still that of the last player, who reads it
// when they come again if it had to wait until now. Nobody else hears of their friends.
void Celebration::playerLeaves() {
    if (!_dialogListener.listening())
        return;
    DialogManager& dialogs = *_systemManager.dialogManager();
    if (!_unseenListener.listening()) {
        dialogs.removeFromQueue({TypeKey::of<OvertakeFriend>(), TypeKey::of<BeatFriendRecord>()});
        return end();
    }
    stop();
    dialogs.removeFromQueue(dialogsOfWin());
}

void Celebration::checkBeatFriend(const Victory& victory) {
    PlayerController& players = *_systemManager.getController<PlayerController>();
    const std::string playerID = players.mePlayerModel().socialID();
    if (players.mePlayerModel().level() < AfterVictory::FIRST_LEVEL)
        return;
    const bool isBeaten = AfterVictory::isFriendBeaten(*_levelTop, victory.points, playerID);
    _game.dispatch(GameController::BEAT_FRIEND_RECORD_REQUESTED);
    TopListService::downloadLevelTop(
        victory.level,
        _underWay.guard([this, isBeaten, level = victory.level](std::shared_ptr<const Json> levelTop) {
            if (isBeaten)
                _systemManager.dialogManager()->show(BeatFriendRecord{level, std::move(levelTop)});
            _game.dispatch(GameController::BEAT_FRIEND_RECORD_RECEIVED);
        }));
}

void Celebration::endWhenRead() {
    const DialogManager& dialogs = *_systemManager.dialogManager();
    const auto isToCome = [&](TypeKey type) {
        return dialogs.checkShowing(type) || dialogs.isHeldBack(type);
    };
    if (std::ranges::none_of(dialogsOfWin(), isToCome))
        _unseenListener.listening() ? stop() : end();
}

// What was not read yet stays in the save, for the next map.
void Celebration::stop() {
    _unseenListener.stop();
    _dialogListener.stop();
    _underWay.reset();
}

void Celebration::end() {
    stop();
    NewWin::forget(server());
}
