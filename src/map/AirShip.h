// A paper airship that floats over the land beside the level that comes next.
#pragma once

#include "framework/components/Component.h"
#include "map/MapPoint.h"

class Armature;

class AirShip : public Component {
public:
    explicit AirShip(std::shared_ptr<const MapPoints> points) : _points(std::move(points)) {}

    // The middle of a free place of `size` beside `level`, inside `land`; none where it is crowded.
    static std::optional<Point> placeBeside(const Rect& level, Point size, const std::vector<Rect>& taken,
                                            const Rect& land);

private:
    void assignView() override; // of the land
    void unassignView() override;
    void appear();
    std::optional<Point> placeBeside(int level) const;
    Point middle() const; // of the ship, as it sees itself
    void floatUpAndDown();

    std::shared_ptr<const MapPoints> _points;
    Pack _pictures;
    std::shared_ptr<Armature> _puppet;
    std::shared_ptr<DisplayObject> _ship, _shadow;
};
