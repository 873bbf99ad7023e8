// The land of a timed event: the levels of its present phase, and snow that falls on all of them.
#pragma once

#include "framework/motion/SimpleAnimationComponentExt.h"
#include "map/LocationMap.h"

class EventMap : public LocationMap {
public:
    EventMap();

    float pointOfInterest(bool isForChest) const override;

private:
    void assignView() override;
    std::shared_ptr<MapPoint> nextPoint() const override;
    bool canEnterLevels() const override;

    Pack _weather;
    SimpleAnimationComponentExt _snow{"AnimEventLocation"};
    Alive _loading;
};
