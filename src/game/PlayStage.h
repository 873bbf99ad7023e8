// What boosters and heroes' skills need of the screen around the board. Places are those of the stage.
#pragma once

#include "core/Lock.h"
#include "platform/basics/Geometry.h"
#include "resource/AssetManagerExt.h"

#include <optional>

class PlayStage {
public:
    using Finder = std::function<PlayStage&()>; // finds the stage of the level that is being played

    virtual ~PlayStage() = default;

    virtual const Pack& pictures() const = 0;
    // Whether a touch is meant for the bar on which a booster is used or put back.
    virtual bool isBoosterTouch(Point place) const = 0;
    virtual bool isLessonRunning() const = 0;
    [[nodiscard]] virtual Hold greyOutBoosters() = 0;

    // None of these is known while the screen's view is built anew.
    virtual std::optional<Point> getBoosterButtonPositionByID(const std::string& id) const = 0;
    virtual std::optional<Point> usefulButtonPosition() const = 0;
    virtual std::optional<Rect> movesCounter() const = 0;
};
