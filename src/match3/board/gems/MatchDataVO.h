// What hit a gem or a cell feature.
#pragma once

#include <optional>

class BaseGemModel;
class CellFeatureModel;
class CellModel;

struct MatchDataVO {
    struct Booster {
        std::optional<int> count; // the charge that a gun takes
        bool bySpecial = false;
        bool destroy = false; // a witch gun loses its protection
    };
    struct Parameters {
        bool bySpecial = false; // the blast of a special gem
        int type = 0;           // a gun's bullet
    };

    // At most one of these caused the hit.
    CellModel* cell = nullptr;
    BaseGemModel* entity = nullptr;
    CellFeatureModel* cellFeature = nullptr;

    std::optional<Booster> booster;
    std::optional<Parameters> parameters;
    int combinationType = 0;

    // The gem behind the hit: the cell's own where a cell caused it.
    BaseGemModel* gem() const;
};
