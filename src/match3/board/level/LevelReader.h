// Reads a level file's record of one level.
#pragma once

#include "match3/board/level/FieldEditorVO.h"
#include "platform/basics/Json.h"

class LevelGemsReader;

class LevelReader {
public:
    LevelReader(const JsonReader& json, FieldEditorVO& level) : _json(json), _level(level) {}

    // What was wrong is in the JSON reader.
    void read();

private:
    // The cells of one screen, row by row; none where the level does not have as many as it should.
    using Grid = std::vector<JsonReader>;

    bool readSize();
    void readPlaces();
    void readScreens(LevelGemsReader& gems);
    void readCells(int screenIndex);
    void readFeatures();
    void readDoors();
    void readDoor(const JsonReader& group, const JsonReader& color, const JsonReader& border,
                  const JsonReader& pose);
    void readBalls();
    void readPlatforms();

    Grid gridOf(const char* key, int screen) const;
    CellPosition placeOnScreen(const JsonReader& json, const char* row, const char* column) const;
    int screenIndex(const JsonReader& json, const char* key) const;

    const JsonReader& _json;
    FieldEditorVO& _level;
    bool _hasScreens = false;
};
