// The map of a timed event. It always begins at its left edge, and is built anew for each phase.
#pragma once

#include "map/MapLocationBased.h"

class EventMapLocationBased : public MapLocationBased {
public:
    EventMapLocationBased() : MapLocationBased(DragAndMove::Kind::EVENT) {}

private:
    void assignView() override;
    std::shared_ptr<SubLocationMap> createLocationMapComponent(const MapController::Shown& shown) override;
    void dragged() override;
    void dragStopped(Point offset) override;

    std::optional<CallId> _dragTimeout;
};
