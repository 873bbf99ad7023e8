// Makes every gem of a board: from records, by type, by chance, and for the cells that a fall left empty.
#pragma once

#include "match3/board/BaseGemModel.h"
#include "match3/board/BoardEvents.h"
#include "match3/board/SpawnSetting.h"

#include <optional>
#include <utility>

class GameFieldModel;

class GemModelGenerator : public EventDispatcher {
public:
    explicit GemModelGenerator(GameFieldModel& board);

    // Takes the rules of the board's current screen; again whenever the board moved to another one.
    void init();

    GemPtr generateByData(const GemRecord& record);
    // A type that the level does not have gives a random colour; a negative one none.
    GemPtr generateByType(int type);
    // A random colour, never the one drawn last.
    GemPtr generate();
    // A colour by the level's weights.
    int getRandomChanceFromElementsEnabled();
    const std::vector<int>& enabledColors() const { return _enabledTypes; }

    // Once a move.
    void recalculateLabelMechanics();
    void recalculateSpawnMechanics();
    void recalculateCocoonMechanics();

    // The three steps of a fall: which spawns may give, one row of new gems, and the end.
    void updateSpawns();
    void fillEmptyCells(std::vector<GemPtr>& added);
    void clearSpawnList();

    const SpawnSetting* bugSpawnSettings() const { return _bugs ? &*_bugs : nullptr; }
    SpawnSetting* bugSpawnSettings() { return _bugs ? &*_bugs : nullptr; }

private:
    GameFieldModel& _board;
    std::vector<int> _enabledTypes;
    std::vector<double> _weights; // of the enabled types
    double _totalWeight = 0;
    int _lastRandomType = 0;
    std::optional<SpawnSetting> _labels;
    std::optional<SpawnSetting> _cocoons;
    std::optional<SpawnSetting> _bugs;
    std::vector<SpawnSetting> _collectables;
    std::vector<SpawnSetting> _timeBonuses;
    // Ingredients that wait at their spawn for the last gem of the fall.
    std::vector<std::pair<CellModel*, std::vector<GemPtr>>> _spawnsList;
};
