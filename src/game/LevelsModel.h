// The levels of the game, the board that is being played, and how far the player has come.
#pragma once

#include "core/types/ILevelModel.h"
#include "match3/board/GameFieldModel.h"
#include "match3/board/level/LevelCatalogue.h"
#include "platform/basics/Json.h"
#include "player/DialogRequests.h"
#include "server/SaveBook.h"

#include <map>

class SystemManager;

class LevelsModel final : public ILevelModel {
public:
    static constexpr const char* LOG = "LevelsModel";
    static constexpr int MIN_LEVEL = LevelCatalogue::MIN_LEVEL; // above it lie the secret branches
    static constexpr int MIN_BONUS_LOCATION_LEVEL = 1000000000; // above it those of event locations
    static constexpr Event<Json> USER_LEVELS{"event_user_passed_level"};

    explicit LevelsModel(SystemManager& systemManager);

    void readLevels();                                   // those that the levels manager has loaded
    void completeLoadLevelsModel(const Json& levelFile); // its levels take the place of all others
    void addLevels(const Json& levels) override;

    std::shared_ptr<const FieldEditorVO> getLevelById(int id) { return _levels.getLevelById(id); }
    int getLevelTypeById(int id) override;
    // A villain's level has its own. Whoever has no life is offered one first.
    ShowRequest entryDialogOf(int id);
    const std::vector<int>& ids() const { return _levels.ids(); }
    static int convertLevelID(int id) { return id > MIN_LEVEL ? id % MIN_LEVEL : id; } // within its branch

    // A fresh board of the level, and from now on the one that is being played. None for an unknown level.
    std::shared_ptr<GameFieldModel> generateGameSessionModel(int level);
    void clearGameSessionModel() { _gameSession.reset(); }
    const std::shared_ptr<GameFieldModel>& gameSessionFieldModel() const { return _gameSession; }
    Random random; // each board's chance comes from here

    // Records of won levels, {"level", "score"}: of each level the best one stays.
    bool setPassedLevelVOVec(const Json& records); // false, and nothing changes, where one is wrong
    std::vector<LevelInfoVO> passedLevelVOVec();   // in the order of their ids
    std::optional<LevelInfoVO> getLevelProgressByLevel(int level) override;
    std::map<int, int> passedLevels() override;
    bool isLevelCompleted(int level) { return getLevelProgressByLevel(level).has_value(); }
    int getStars(int level, int score);

    int unlockLevel = 0; // opened by the last win and not yet shown on the map

    // How often a level was played again without a win, in this run of the game.
    int getLevelReplayAmount(int level) const;
    void increaseLevelReplayAmountByOne(int level) { ++_replays[level]; }
    void resetLevelReplayAmount(int level) { _replays.erase(level); }

private:
    void levelsPushed(const Json& records);

    SystemManager& _systemManager;
    LevelCatalogue _levels;
    std::shared_ptr<GameFieldModel> _gameSession;
    std::map<int, int> _scores; // of won levels, also of those that are not known yet
    std::map<int, int> _replays;
    PlayerID _player; // whose wins they are
    Listener _userLevelsListener;
};
