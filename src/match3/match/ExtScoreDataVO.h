// Says that a booster or a hero's skill made a combination, which then scores and hurts a boss as theirs.
#pragma once

#include <string>

struct ExtScoreDataVO {
    std::string id;
    bool isBooster = false;
    bool isSkill = false;
};
