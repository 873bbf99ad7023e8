/*
 * Shows the event's land and lays a falling-weather animation over it. The land's name is taken
 * from the controller once, at construction, so another phase needs a new object. The animation is
 * put in place only when its pack has loaded.
 */
#include "features/event/EventLocationMapSub.h"

#include "core/config/Device.h"
#include "features/event/EventLocationController.h"
#include "resource/ResourceManager.h"

EventLocationMapSub::EventLocationMapSub()
    : SubLocationMap(getController<EventLocationController>()->getLocationAssetName()) {}

void EventLocationMapSub::assignView() {
    SubLocationMap::assignView();
    _weather = resourceManager()->getAssetManagerByPackName(WEATHER);
    _weather->load(forView([this] {
        _snow.initialize(_weather, displayContainer());
        _snow.play(WEATHER, "action");
        if (const auto& snow = _snow.displayObject()) {
            snow->setPosition(size().center() + WEATHER_OFFSET * Device::qualityCoeff());
            snow->setTouchable(false);
        }
    }));
}

// Whatever the player's level in the lands is, here it is the event's next one, or else the phase's last.
std::shared_ptr<MapPoint> EventLocationMapSub::pointOf(int) const {
    const int next = getController<EventLocationController>()->getEventLastCompletedLevel() + 1;
    const auto point = points().getPointByLevelId(next);
    // A next level that has no point here gives way to the last point. Without points at all the
    // result is null, since back() of an empty list must not be called.
    return point || points().points().empty() ? point : points().points().back();
}

bool EventLocationMapSub::mayWalk() const {
    return getModel<EventLocationModel>()->isAvailable();
}
