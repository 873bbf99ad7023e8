// Sends the airship to the level that comes next, and after the player when the map is moved away from it.
// Its view is the land.
#pragma once

#include "map/airship/AirShipModel.h"
#include "map/airship/AirShipView.h"
#include "map/points/MapPoints.h"

class AirShipController : public Component {
public:
    static constexpr const char* LOG = "AirShipController";

    // It covers neither the points nor the landmarks, and keeps to the window: the part of the land that is
    // seen.
    AirShipController(const MapPoints& points, std::vector<Rect> landmarks, Rect window);

    void setWindow(Rect window); // after a drag or a resize

private:
    void assignView() override;
    void createAirShip();
    Rect airspace() const;
    void survey();
    void calculateNewPosition();
    void move();

    const MapPoints& _points;
    const std::vector<Rect> _landmarks;
    Rect _window;
    AirShipModel& _model;
    Pack _pictures;
    std::shared_ptr<AirShipView> _ship; // none until its pictures are there
    Listener _dialogListener;
};
