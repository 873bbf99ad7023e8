// The land of a timed event: the levels of its present phase, and the down of shaken beds that falls on all
// of them.
#pragma once

#include "framework/motion/SimpleAnimationComponentExt.h"
#include "map/SubLocationMap.h"

class EventLocationMapSub : public SubLocationMap {
public:
    EventLocationMapSub();

private:
    static constexpr const char* WEATHER = "AnimEventLocation";
    static constexpr Point WEATHER_OFFSET{0, 25}; // from the middle of the land

    void assignView() override;
    std::shared_ptr<MapPoint> pointOf(int level) const override;
    bool mayWalk() const override;

    Pack _weather;
    SimpleAnimationComponentExt _snow{WEATHER};
};
