// What was found since the last `clear`, each gem and feature as it was just after its combination.
#pragma once

#include <vector>

class GemCombinationModel;

struct CombinationEntityInfo {
    bool isGem = false;
    int type = 0;
    int subType = -1; // gems only
};

struct CombinationInfo {
    int type = 0;
    bool isMatchCombination = false; // else the blast of a special gem
    std::vector<CombinationEntityInfo> entities;
};

struct CombinationsInfo {
    int matchCombinationsCount = 0;
    int totalCombinationsCount = 0;
    std::vector<CombinationInfo> combinations;

    void addCombination(const GemCombinationModel& combination);
    void clear();
};
