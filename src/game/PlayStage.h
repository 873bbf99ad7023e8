// What boosters and heroes' skills need of the screen around the board. Places are those of the stage.
#pragma once

#include "platform/basics/Geometry.h"
#include "resource/AssetManagerExt.h"

#include <functional>
#include <optional>

struct PlayStage {
    Pack pack; // with their puppets; none while no level is shown
    // Whether a touch is meant for the buttons that a booster or skill is used or given up with.
    std::function<bool(Point)> isOnButtons;
    std::function<std::optional<Point>(const std::string& id)> boosterButton;
    std::function<std::optional<Point>()> usefulSkillButton;
    std::function<std::optional<Rect>()> movesCounter;
};
