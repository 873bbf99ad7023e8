#include "features/event/EventLocationController.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "core/utils/ObjectUtil.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/dialogs/ScreenManager.h"
#include "framework/texts/LanguageManager.h"
#include "game/LevelsModel.h"
#include "map/MapBranchesModel.h"
#include "platform/machine/Machine.h"
#include "player/DialogRequests.h"
#include "player/PlayerController.h"
#include "resource/LevelsManager.h"
#include "server/GameServerManager.h"

#include <nlohmann/json.hpp>

static constexpr int PHASE = EventLocationModel::LEVELS_IN_LOCATION_COUNT;

EventLocationController::EventLocationController(SystemManager& systemManager)
    : _systemManager(systemManager),
      _model(*systemManager.getModel<EventLocationModel>()) {
    _listeners.push_back(_model.on(EventLocationModel::DATA_UPDATE, [this] {
        _wasAvailable = true; // one that is over already is told of, too
        loadLevels();
    }));
    _listeners.push_back(systemManager.on(SystemManager::TIMER_EVERY_SECOND, [this] { tick(); }));
    _listeners.push_back(systemManager.getController<PlayerController>()->on(PlayerController::PLAYER_CHANGED,
                                                                             [this] { playerChanged(); }));
    _listeners.push_back(
        systemManager.screenManager()->on(DialogConstants::SHOW_START, [this] { checkIsInEventLocation(); }));
}

// The same player may log in again, also while a level of the event is played. Two networks may know
// different people by the same id.
void EventLocationController::playerChanged() {
    const PlayerID& player = _systemManager.getController<ServerConnection>()->gameServerManager().player();
    if (std::exchange(_player, player) != player)
        _model.forget();
}

LevelsModel& EventLocationController::levels() const {
    return *_systemManager.getModel<LevelsModel>();
}

void EventLocationController::tick() {
    const bool isAvailable = _model.isAvailable(), wasAvailable = std::exchange(_wasAvailable, isAvailable);
    if (wasAvailable && !isAvailable)
        dispatch(AVAILABLE_STATUS_CHANGE);
    if (wasAvailable || isAvailable)
        dispatch(TIME_CHANGE);
}

// Only the two maps change the flag: a level and the heroes' home count as part of the map that led to them.
void EventLocationController::checkIsInEventLocation() {
    const ScreenManager& screens = *_systemManager.screenManager();
    if (screens.shows<EventLocation, Lobby>())
        _model.setIsInEventLocation(screens.shows<EventLocation>());
}

// Levels

// Once for each event. A download for another one is given up.
void EventLocationController::loadLevels() {
    const std::pair wanted(_model.eventId(), _model.levelsConfigUrl());
    if (_levelCounts.contains(wanted.first) || wanted.second.empty() ||
        (_transfer.running() && _asked == wanted))
        return;
    if (std::exchange(_asked, wanted) != wanted)
        _attempts.forget();
    _attempts.make([this] {
        const auto [event, url] = _asked;
        _transfer = Machine::current().http.send(
            {.url = url}, [this, event](const HttpAnswer& answer) { levelsLoaded(answer, event); });
    });
}

// What can't be read may be the page of a network that asks for a login first.
void EventLocationController::levelsLoaded(const HttpAnswer& answer, int eventId) {
    const auto file = answer.ok() && !answer.body.empty() ? LevelsManager::decode(answer) : nullptr;
    if (file && file->is_object())
        return addLevels(*file, eventId);
    Log::warn(LOG, this, "(loadLevels) failed:", answer.problem);
    loadLevels();
}

int EventLocationController::levelCount() const {
    const auto found = _levelCounts.find(_model.eventId());
    return found == _levelCounts.end() ? 0 : found->second;
}

// The catalogue takes the event's levels only after it has read the game's own, so they may have to wait.
void EventLocationController::addLevels(const Json& file, int eventId) {
    if (eventId != _model.eventId()) // another event has begun meanwhile
        return;
    if (levels().ids().empty())
        return void(_systemManager.clock().call(
            1, _alive.guard([this, file, eventId] { addLevels(file, eventId); })));
    const Json& listed = ObjectUtil::valueOf(file, "levels");
    Json records = listed.is_array() ? listed : Json::array();
    int count = 0;
    for (Json& record : records)
        if (record.is_object())
            record["id"] = _model.getEventLevelId(++count);
    _levelCounts[eventId] = count;
    _systemManager.getModel<ILevelModel>()->addLevels(records);
}

int EventLocationController::getEventLastCompletedLevel() const {
    return _systemManager.getModel<MapBranchesModel>()->getEventLastCompletedLevel(_model.getEventLevelId(1));
}

// Phases

int EventLocationController::getCurrentPhase() const {
    const int phases = (levelCount() + PHASE - 1) / PHASE;
    if (phases <= 1)
        return 0;
    const int last = getEventLastCompletedLevel(), won = _model.getNormalLevelId(last);
    // A player who has finished a phase stays in it until its reward is taken.
    const bool isRewardOpen =
        won > 0 && won % PHASE == 0 && _model.getRewardsForLevel(last) && !_model.isAlreadyGotRewards(last);
    return std::min(phases, won / PHASE + (isRewardOpen ? 0 : 1));
}

std::string EventLocationController::getLocationUniqueKeyId() const {
    const int phase = getCurrentPhase();
    return std::to_string(_model.eventId()) + (phase > 0 ? "_" + std::to_string(phase) : "");
}

bool EventLocationController::isNextPhaseAvailable(int level) const {
    return _model.isAvailable() && getCurrentPhase() > 0 && level < finalLevel();
}

void EventLocationController::goToNextPhase() {
    if (getCurrentPhase() > 0)
        dispatch(PHASE_CHANGED);
}

// What the player is told

bool EventLocationController::canShowEventDialog() const {
    return _model.isAvailable() && levelCount() > 0 && !_model.isAlreadyGotRewards(finalLevel());
}

std::string EventLocationController::getTimeLeft() const {
    constexpr int MINUTE = 60, HOUR = 60 * MINUTE, DAY = 24 * HOUR;
    const auto words = [this](int count, const char* unit, bool isFirst) {
        return (isFirst || count > 9 ? "" : "0") + std::to_string(count) +
               _systemManager.languageManager()->get(unit) + " ";
    };
    const int seconds = _model.expires(), hours = seconds / HOUR % 24, minutes = seconds / MINUTE % 60;
    if (seconds >= DAY)
        return words(seconds / DAY, "days_text_1", true) + words(hours, "hours_text_1", false) +
               words(minutes, "minutes_text_1", false);
    return words(hours, "hours_text_1", true) + words(minutes, "minutes_text_1", false) +
           words(seconds % MINUTE, "seconds_text_1", false);
}

int EventLocationController::levelWithReward() const {
    for (int number = 1; number <= levelCount(); ++number)
        if (const int level = _model.getEventLevelId(number); levels().isLevelCompleted(level) &&
                                                              _model.getRewardsForLevel(level) &&
                                                              !_model.isAlreadyGotRewards(level))
            return level;
    return 0;
}

bool EventLocationController::showAwardDialog(int level) {
    if (_model.isAlreadyGotRewards(level) || !_model.getRewardsForLevel(level))
        return false;
    _model.getStatus(_alive.guard([this, level](const ServerAnswer&) {
        if (_model.isRewardsAwaiting(level))
            _systemManager.dialogManager()->show(EventAward{level});
    }));
    return true;
}
