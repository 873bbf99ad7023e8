#include "features/event/EventMapLocationBased.h"

#include "features/event/EventLocationController.h"
#include "features/event/EventLocationMapSub.h"

void EventMapLocationBased::assignView() {
    keep(getController<EventLocationController>()->on(EventLocationController::PHASE_CHANGED, [] {
        getController<MapController>()->showLatestLocation();
    }));
    MapLocationBased::assignView();
}

std::shared_ptr<SubLocationMap>
EventMapLocationBased::createLocationMapComponent(const MapController::Shown&) {
    return makeComponent<EventLocationMapSub>();
}

// This map may have no room to move in, so a drag is told from a tap by how long it lasts.
void EventMapLocationBased::dragged() {
    constexpr double TAP_SECONDS = 0.065;
    if (!_dragTimeout)
        _dragTimeout =
            clock().call(TAP_SECONDS, forView([] { getController<MapController>()->mapIsMoved = true; }));
}

void EventMapLocationBased::dragStopped(Point offset) {
    if (const auto timeout = std::exchange(_dragTimeout, std::nullopt))
        clock().cancel(*timeout);
    MapLocationBased::dragStopped(offset);
}
