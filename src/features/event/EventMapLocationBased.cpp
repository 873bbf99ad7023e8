#include "features/event/EventMapLocationBased.h"

#include "core/config/Device.h"
#include "features/event/EventLocationController.h"
#include "features/event/EventLocationMapSub.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/layouts/ResizeManager.h"

void EventMapLocationBased::assignView() {
    keep(getController<EventLocationController>()->on(EventLocationController::PHASE_CHANGED, [] {
        getController<MapController>()->showLatestLocation();
    }));
    keep(getModel<EventLocationModel>()->on(EventLocationModel::DATA_UPDATE, [this] {
        dialogManager()->whenNothingIsOpen(forView([this] { followPhase(); }));
    }));
    keep(on(READY, [this] { bringPlayerIntoView(); }));
    MapLocationBased::assignView();
}

void EventMapLocationBased::onAppResize() {
    MapLocationBased::onAppResize();
    bringPlayerIntoView();
}

// The invitation leads to the next phase, unless the server's word that the reward was taken came too late.
void EventMapLocationBased::followPhase() {
    auto& event = *getController<EventLocationController>();
    if (event.getLocationAssetName() != _shownLand)
        event.goToNextPhase();
}

// The map rests at its left edge, unless the player's level would be at the window's rim or beyond it.
void EventMapLocationBased::bringPlayerIntoView() {
    const float rim = 250 * Device::qualityCoeff();
    const auto player = currentLocation() ? currentLocation()->playerX() : std::nullopt;
    if (!player)
        return;
    const float window = static_cast<float>(resizeManager()->stageWidth()) / viewObject()->scaleX();
    const float offset =
        *player + rim <= window ? 0 : std::min(*player - window / 2, drag().furthestOffset());
    drag().setViewXPosition(static_cast<int>(offset));
    drag().reset();
}

std::shared_ptr<SubLocationMap>
EventMapLocationBased::createLocationMapComponent(const MapController::Shown&) {
    _shownLand = getController<EventLocationController>()->getLocationAssetName();
    return makeComponent<EventLocationMapSub>();
}

// This map may have no room to move in, so a drag is told from a tap by how long it lasts.
void EventMapLocationBased::dragged() {
    constexpr double TAP_SECONDS = 0.065;
    if (!_dragTimeout)
        _dragTimeout = clock().call(TAP_SECONDS, forView([this] { ignoreTap(); }));
}

void EventMapLocationBased::dragStopped(Point offset) {
    if (const auto timeout = std::exchange(_dragTimeout, std::nullopt))
        clock().cancel(*timeout);
    MapLocationBased::dragStopped(offset);
}
