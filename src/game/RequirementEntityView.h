// The picture of a goal: what is to be collected.
#pragma once

#include "match3/board/level/LevelObjectiveVO.h"
#include "platform/display/Container.h"

class AssetManagerExt;

class RequirementEntityView : public Container {
public:
    // Takes up a square of this side.
    RequirementEntityView(const AssetManagerExt& pack, const LevelObjectiveVO& objective, float side);
};
