// All levels of a location: a point for each place that its group "Points" has drawn.
#pragma once

#include "map/points/MapPoint.h"

class MapPoints : public Component {
public:
    explicit MapPoints(Pack pictures) : _pictures(std::move(pictures)) {}

    std::shared_ptr<MapPoint> getPointByLevelId(int level) const; // none where another location has it
    const std::vector<std::shared_ptr<MapPoint>>& points() const { return _points; }
    std::vector<Rect> getListOfPointsBounds(const DisplayObject& space) const;
    void update();

    // The secret path comes to light, one level after the other.
    void hideBonusPoints();
    void revealBonusPoints(std::function<void()> onComplete);

private:
    void assignView() override;
    void unassignView() override { _points.clear(); }

    const Pack _pictures;
    std::vector<std::shared_ptr<MapPoint>> _points;
};
