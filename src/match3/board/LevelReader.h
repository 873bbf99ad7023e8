// Reads a level file's record of one level.
#pragma once

#include "match3/board/FieldEditorVO.h"
#include "match3/board/LevelValues.h"

// Fills one level from one record and is meant for a single read(): the steps append to lists in
// the level, so a second run would add their entries again. It keeps references to both the record
// and the level, which must outlive it.
class LevelReader {
public:
    using Json = nlohmann::json;
    // Limit for the count of a cell feature, whether from cellFeatures or from a gem's thorn.
    static constexpr int LAYERS_MAX = 1000;

    LevelReader(const Json& json, FieldEditorVO& level)
        : _json(json),
          _level(level),
          _values(json, level.id) {}

    void read();

private:
    void readSize();
    void readScreens();
    void readCells(const Json& cells, const Json* spawns, const Json* gravity, ScreenRecord& screen);
    void readGems(const Json& entities, int screenIndex);
    GemRecord readGem(const Json& json);
    std::shared_ptr<const GemDetails> readDetails(const Json& json, int type);
    std::vector<ColorCount> readColors(const Json& json, const char* key, const char* colorKey);
    void readObjectives(const Json& list, ScreenRecord& screen);
    void readFeatures();
    void readDoors();
    void readBoss();
    void readGenerators();
    void readChances(const Json* list, GeneratorRecord& generator);
    std::optional<SpawnRule> readRule(const Json* json);
    std::vector<SpawnRule> readPairs(const Json* json);
    void readTimerBombs(const Json* json, TimerBombRecord& bombs);
    void readBalls();
    void readPlatforms();

    const Json& screenOf(const char* key, int screen) const;
    const Json* settingOf(const char* key, int screen, int depth) const;
    void checkGrid(const Json& grid, const char* key) const;
    CellPosition positionOnScreen(const Json& place, const char* row, const char* column) const;
    CellPosition readPair(const Json& pair) const;
    int screenIndex(const Json& place, const char* key) const;

    // Errors find their place by the address of a json value, so the helpers pass on references
    // into this record and not copies.
    const Json& _json;
    FieldEditorVO& _level;
    LevelValues _values;
    // Set by readSize. Until then screenOf, settingOf and screenIndex treat the level as having
    // one screen.
    bool _hasScreens = false;
};
