/*
 * Reports the start and end of a level to the event's model while the player is in an event
 * location, and otherwise to the server. endGame also keeps the count behind loseCount.
 */
#include "game/GameModel.h"

#include "core/SystemManager.h"

#include <nlohmann/json.hpp>

bool GameModel::isInEventLocation() const {
    // The event's model may be missing, which counts as no event; startGame and endGame use it
    // only after this check.
    const auto* event = _systemManager.getModel<IEventLocationModel>();
    return event && event->isInEventLocation();
}

Json GameModel::getStartGameRequestData(int level, const Json& levelTop) {
    return {{"id", level}, {"level_top", levelTop}};
}

void GameModel::startGame(int level, const Json& levelTop, ServerConnection::Callback callback) {
    if (isInEventLocation())
        _systemManager.getModel<IEventLocationModel>()->startLevel(level, std::move(callback));
    else
        _systemManager.getController<ServerConnection>()->apiRequest(
            LEVEL_START, getStartGameRequestData(level, levelTop), std::move(callback));
}

Json LevelEnd::result() const {
    return {{"score", score},
            {"stars", stars},
            {"complete", isComplete ? 1 : 0},
            {"skill_id", skillIDs},
            {"count", skillCharges}};
}

void GameModel::endGame(const LevelEnd& end, ServerConnection::Callback callback) {
    if (isInEventLocation()) {
        // An event level restarts the count, and only a lost one arms it: two ordinary defeats
        // afterwards give 2. An ordinary win leaves it unchanged.
        _loseCount = 0;
        _didLoseInEventLocation = !end.isComplete;
        _systemManager.getModel<IEventLocationModel>()->endLevel(end, std::move(callback));
        return;
    }
    if (!end.isComplete && _didLoseInEventLocation)
        ++_loseCount;
    Json parameters = end.result();
    parameters["id"] = end.level;
    _systemManager.getController<ServerConnection>()->apiRequest(LEVEL_END, parameters, std::move(callback));
}
