// The picture of a goal: what is to be collected.
#pragma once

#include "match3/board/level/LevelObjectiveVO.h"
#include "platform/display/Container.h"

class AssetManagerExt;

class RequirementEntityView : public Container {
public:
    // Before a level, goals are told apart a little more finely than in its panel.
    enum class Place { PANEL, ENTRY };

    // Takes up a square of this side.
    RequirementEntityView(const AssetManagerExt& pack, const LevelObjectiveVO& objective, float side,
                          Place place = Place::PANEL);
};
