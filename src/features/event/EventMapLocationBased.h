// The map of a timed event. It is built anew for each phase.
#pragma once

#include "map/MapLocationBased.h"

class EventMapLocationBased : public MapLocationBased {
public:
    EventMapLocationBased() : MapLocationBased(DragAndMove::Kind::EVENT) {}

    void onAppResize() override;

private:
    void assignView() override;
    std::shared_ptr<SubLocationMap> createLocationMapComponent(const MapController::Shown& shown) override;
    void dragged() override;
    void dragStopped(Point offset) override;
    void bringPlayerIntoView();
    void followPhase();

    std::string _shownLand;
    std::optional<CallId> _dragTimeout;
};
