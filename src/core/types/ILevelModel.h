// What maps, events and chests may ask of the catalogue of levels.
#pragma once

#include "platform/basics/Json.h"

#include <map>
#include <optional>

// A level that was won.
struct LevelInfoVO {
    int level = 0;
    int score = 0; // the best one
    int stars = 1; // 1 to 3
};

class ILevelModel {
public:
    virtual ~ILevelModel() = default;

    virtual int getLevelTypeById(int id) = 0;       // -1 where there is no such level
    virtual void addLevels(const Json& levels) = 0; // more of them, such as an event's
    virtual std::map<int, int> passedLevels() = 0;  // the stars of each level that was won
    virtual std::optional<LevelInfoVO> getLevelProgressByLevel(int level) = 0;
};
