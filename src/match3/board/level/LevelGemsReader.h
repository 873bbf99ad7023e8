// Reads what a level says about its gems: those it starts with, those it asks for, and those that come later.
#pragma once

#include "match3/board/level/FieldEditorVO.h"
#include "platform/basics/Json.h"

class LevelGemsReader {
public:
    // The level has its size, its type and its kinds of gems already. What is wrong goes to the JSON reader.
    LevelGemsReader(const JsonReader& json, FieldEditorVO& level, bool hasScreens)
        : _json(json),
          _level(level),
          _hasScreens(hasScreens) {}

    void readBoss();
    void readGenerators();
    // Follows the generators, which give timer bombs their time, and the cells of that screen.
    void readGems(const std::vector<JsonReader>& gems, int screenIndex);
    static void readObjectives(const std::vector<JsonReader>& goals, ScreenRecord& screen);

private:
    GemRecord readGem(const JsonReader& json) const;
    void readChances(GeneratorRecord& generator, const std::optional<JsonReader>& list);
    void readTimerBombs(TimerBombRecord& bombs) const;
    std::optional<JsonReader> settingOf(const char* key, int screen, int depth) const;

    const JsonReader& _json;
    FieldEditorVO& _level;
    bool _hasScreens;
};
