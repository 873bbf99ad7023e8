// Makes every gem of a board: from records, by type, by chance, and for the cells that a fall left empty.
#pragma once

#include "match3/board/BoardEvents.h"
#include "match3/board/gems/BaseGemModel.h"
#include "match3/board/gems/SpawnSetting.h"
#include "match3/board/level/LevelObjectiveVO.h"

#include <functional>
#include <optional>
#include <vector>

struct BoardContext;
class GameFieldModel;

class GemModelGenerator : public EventDispatcher {
public:
    explicit GemModelGenerator(GameFieldModel& board) : _board(board) {}

    // Takes the rules of the board's current screen; again whenever the board moved to another one.
    void init();

    // A gem exactly as the record says; none for the type of no gem.
    static GemPtr create(const GemRecord& record, BoardContext& context);
    GemPtr generateByData(const GemRecord& record);
    // A type that the level does not have gives a random colour; a negative one none.
    GemPtr generateByType(int type);
    // A random colour, never the one drawn last.
    GemPtr generate();
    // A colour by the level's weights.
    int getRandomChanceFromElementsEnabled();
    // The same among the colours that fit; none where no colour does.
    std::optional<int> drawFittingColor(const std::function<bool(int color)>& fits);
    int drawFittingColorOrAny(const std::function<bool(int color)>& fits);
    const std::vector<int>& enabledColors() const { return _colors; }

    // Once a move, these count what is on the board and decide what may drop in next.
    void recalculateLabelMechanics();
    void recalculateSpawnMechanics();
    void recalculateCocoonMechanics();

    // The three steps of a fall: which spawns may give, one row of new gems, and the end.
    void updateSpawns();
    // Nothing falls any more, so a spawn that is still empty waits for nothing.
    void openEmptySpawns();
    void fillEmptyCells(std::vector<GemPtr>& added);
    void clearSpawnList();

    const SpawnSetting* bugSpawnSettings() const { return _bugs ? &*_bugs : nullptr; }
    SpawnSetting* bugSpawnSettings() { return _bugs ? &*_bugs : nullptr; }

private:
    // An ingredient that entered through a spawn and hides until the last gem of the fall came through it.
    struct Waiting {
        CellModel* spawn;
        GemPtr gem;
    };

    void initSpawnSettings(const GeneratorRecord& rules);
    void initCocoons(const GeneratorRecord& rules);

    GemPtr createOfType(int type);
    int drawColor(int excluded);

    void checkBallSpawnsToActivate(CellModel& cell);
    GemPtr generateAtSpawn(CellModel& cell);
    GemPtr generateCollectable(CellModel& cell);
    GemPtr generateLabel(CellModel& cell);
    GemPtr generateCocoon(CellModel& cell);
    GemPtr generateAndTryChangeToIngredient(CellModel& cell);
    void tryAddBonusToGem(BaseGemModel& gem);
    void announce(CellModel& cell, const GemPtr& gem) {
        dispatch(GameFieldEvent::GAME_FIELD_GEM_ADDED, {&cell, gem});
    }

    SpawnSetting* collectable(int type);
    void findDueCollectables();
    void checkLabelRequirements();
    void checkCocoonRequirements();

    GameFieldModel& _board;
    std::vector<int> _colors; // that may come by chance
    std::vector<double> _weights;
    int _lastColor = 0;

    std::vector<SpawnSetting> _collectables; // those that can drop now are due
    std::vector<SpawnSetting> _timeBonuses;
    std::optional<SpawnSetting> _labels;
    std::optional<SpawnSetting> _cocoons;
    std::optional<SpawnSetting> _bugs;
    ObjectivePtr _cocoonObjective;
    std::vector<int> _cocoonTypes;
    bool _cocoonsFromCells = false; // at the top of any column instead of at their own spawns
    bool _hasSpawns = false;
    std::vector<Waiting> _waiting;
};
