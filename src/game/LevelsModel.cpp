/*
 * Keeps the level catalogue, the board in play and the best score of each won level. Levels must
 * be read before further ones can be added; wins come in through setPassedLevelVOVec, called
 * directly or by the server's push. Stars and progress aren't stored but worked out on each query
 * from score and catalogue, so a win of a level that isn't loaded yet waits in _scores and appears
 * once the level is added. Others share the current board through gameSessionFieldModel.
 */
#include "game/LevelsModel.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "core/utils/ObjectUtil.h"
#include "game/GameController.h"
#include "resource/LevelsManager.h"
#include "server/GameServerManager.h"
#include "server/ServerConnection.h"

#include <nlohmann/json.hpp>

#include <random>

LevelsModel::LevelsModel(SystemManager& systemManager)
    : random(std::random_device()()),
      _systemManager(systemManager) {
    // Without a server connection nothing is pushed, and wins arrive only by direct calls of
    // setPassedLevelVOVec.
    if (auto* server = systemManager.getController<ServerConnection>()) {
        server->registerServiceEvent("user_levels", USER_LEVELS);
        _userLevelsListener = server->on(USER_LEVELS, [this](const Json& records) { levelsPushed(records); });
    }
}

void LevelsModel::readLevels() {
    if (const Json* levels = _systemManager.levelsManager()->levels()) {
        _levels.read(levels->dump());
        const std::string version =
            levels->contains("levels") ? ObjectUtil::text(*levels, "editor_version") : "";
        Log::info(LOG, this, "editor_version:", version.empty() ? "None versioned" : version);
    }
    if (ids().empty())
        Log::error(LOG, this, "(readLevels) there are no levels");
}

void LevelsModel::completeLoadLevelsModel(const Json& levelFile) {
    // Reading adds to what the catalogue holds, so it is emptied first.
    _levels = {};
    _levels.read(levelFile.dump());
}

void LevelsModel::addLevels(const Json& levels) {
    if (ids().empty())
        Log::error(LOG, this, "The regular levels are not deserialized");
    else
        _levels.read(levels.dump());
}

int LevelsModel::getLevelTypeById(int id) {
    auto level = getLevelById(id);
    return level ? level->levelType : -1;
}

std::shared_ptr<GameFieldModel> LevelsModel::generateGameSessionModel(int id) {
    // Dropped before the lookup, so that an unknown id leaves no board at all rather than the
    // previous one.
    _gameSession.reset();
    auto level = getLevelById(id);
    if (!level) {
        Log::error(LOG, this, "(generateGameSessionModel) there is no level", id);
        return nullptr;
    }
    BoardContext context(random.next(), &_systemManager.clock());
    context.log = [](LogLevel level, std::string_view channel, std::string_view line) {
        if (level == LogLevel::Error)
            Log::error(channel, line);
        else if (level == LogLevel::Warning)
            Log::warn(channel, line);
        else if (level == LogLevel::Log)
            Log::log(channel, line);
        else
            Log::info(channel, line);
    };
    return _gameSession = std::make_shared<GameFieldModel>(std::move(level), std::move(context));
}

// The list is whole: the save puts in what the server doesn't know yet.
void LevelsModel::levelsPushed(const Json& records) {
    if (ids().empty())
        Log::warn(LOG, this, "LevelsService not init _parsedCallback  levels  parsedLevelsVO");
    auto& manager = _systemManager.getController<ServerConnection>()->gameServerManager();
    // The old scores are taken out because setPassedLevelVOVec merges into what is there, while a
    // pushed list has to replace it.
    std::map<int, int> known = std::exchange(_scores, {});
    // The exchange stores the current player and yields the former one, which tells whether the
    // old scores were this player's.
    const bool isSamePlayer = std::exchange(_player, manager.player()) == manager.player();
    // A refused list brings the old scores back only for the same player; after a change of player
    // they are dropped, so that nobody inherits another's wins. The call has to stand first in the
    // condition, or the list of a new player would never be read.
    if (!setPassedLevelVOVec(records) && isSamePlayer)
        _scores = std::move(known);
}

bool LevelsModel::setPassedLevelVOVec(const Json& records) {
    JsonReader reader(records, "won levels");
    std::vector<std::pair<int, int>> scores;
    for (const JsonReader& record : reader.list())
        scores.emplace_back(record.integer("level"), record.integer("score"));
    // Nothing has touched _scores up to here, so one bad record refuses the whole list without
    // leaving half of it behind.
    if (!reader.ok()) {
        Log::error(LOG, this, "refused:", reader.problem());
        return false;
    }
    for (auto [level, score] : scores) {
        // emplace yields the entry already there if the level is known, so 300 followed by 200
        // stays 300, in whatever order the records come.
        int& best = _scores.emplace(level, score).first->second;
        best = std::max(best, score);
    }
    return true;
}

std::vector<LevelInfoVO> LevelsModel::passedLevelVOVec() {
    std::vector<LevelInfoVO> levels;
    for (const auto& [level, score] : _scores)
        if (auto info = getLevelProgressByLevel(level))
            levels.push_back(*info);
    return levels;
}

std::map<int, int> LevelsModel::passedLevels() {
    std::map<int, int> stars;
    for (const LevelInfoVO& passed : passedLevelVOVec())
        stars[passed.level] = passed.stars;
    return stars;
}

std::optional<LevelInfoVO> LevelsModel::getLevelProgressByLevel(int level) {
    auto found = _scores.find(level);
    if (found == _scores.end() || !_levels.hasLevel(level))
        return std::nullopt;
    return LevelInfoVO{level, found->second, getStars(level, found->second)};
}

int LevelsModel::getStars(int id, int score) {
    auto level = getLevelById(id);
    if (!level || level->scoreTargets.size() < 3)
        return 1;
    // The first target isn't asked for, as any win earns one star: with targets 100, 200 and 300,
    // a score of 250 gives 2 and one of 50 still gives 1.
    return score >= level->scoreTargets[2] ? 3 : score >= level->scoreTargets[1] ? 2 : 1;
}

int LevelsModel::getLevelReplayAmount(int level) const {
    auto found = _replays.find(level);
    return found == _replays.end() ? 0 : found->second;
}

ShowRequest LevelsModel::entryDialogOf(int id) {
    const int type = getLevelTypeById(id);
    // Asked before the type, so that a boss level without a life also leads to the offer of lives.
    if (!_systemManager.getController<GameController>()->canPay())
        return BuyLife{id, type};
    if (type == LevelType::ERA_OF_TRANSITION)
        return EnterBossLevel{id};
    return EnterLevel{id};
}
