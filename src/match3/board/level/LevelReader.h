// Reads a level file's record of one level.
#pragma once

#include "match3/board/level/FieldEditorVO.h"
#include "platform/basics/Json.h"

class LevelReader {
public:
    LevelReader(const JsonReader& json, FieldEditorVO& level) : _json(json), _level(level) {}

    // What was wrong is in the JSON reader.
    void read();

private:
    static constexpr int LAYERS_MAX = 1000;

    // The cells of one screen, row by row; none where the level does not have as many as it should.
    using Grid = std::vector<JsonReader>;

    bool readSize();
    void readPlaces();
    void readScreens();
    void readCells(int screenIndex);
    void readGems(int screenIndex);
    GemRecord readGem(const JsonReader& json);
    std::shared_ptr<const GemDetails> readDetails(const JsonReader& json, int type);
    std::vector<ColorCount> readColors(const JsonReader& json, const char* key, const char* colorKey);
    void readObjectives(const std::vector<JsonReader>& goals, ScreenRecord& screen);
    void readFeatures();
    void readDoors();
    void readDoor(const JsonReader& group, const JsonReader& color, const JsonReader& border,
                  const JsonReader& pose);
    void readBoss();
    void readGenerators();
    void readChances(GeneratorRecord& generator, const std::optional<JsonReader>& list);
    std::optional<SpawnRule> readRule(std::optional<JsonReader> json);
    std::vector<SpawnRule> readPairs(const std::optional<JsonReader>& json);
    void readTimerBombs(TimerBombRecord& bombs);
    void readBalls();
    void readPlatforms();

    Grid gridOf(const char* key, int screen) const;
    std::optional<JsonReader> settingOf(const char* key, int screen, int depth) const;
    static std::vector<int> integersOf(const JsonReader& list);
    // A value that may be missing but not beyond these.
    static int within(const JsonReader& json, const char* key, int otherwise, int lowest, int highest);
    CellPosition placeOnScreen(const JsonReader& json, const char* row, const char* column) const;
    int screenIndex(const JsonReader& json, const char* key) const;

    const JsonReader& _json;
    FieldEditorVO& _level;
    bool _hasScreens = false;
};
