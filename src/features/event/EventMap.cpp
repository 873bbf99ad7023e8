/*
 * Builds the event's land under a name made from the controller's key, and plays the weather over
 * it once its pack has loaded. The next level's point also decides where the map looks.
 */
#include "features/event/EventMap.h"

#include "features/event/EventLocationController.h"
#include "framework/dialogs/ScreenManager.h"
#include "player/DialogRequests.h"
#include "resource/ResourceManager.h"

// This runs before the base class is built, so it goes through the SystemManager instance and not
// through the map's own getController().
static std::string nameOfLand() {
    const auto& event = *SystemManager::getInstance()->getController<EventLocationController>();
    return "LocationEvent" + event.getLocationUniqueKeyId();
}

EventMap::EventMap() : LocationMap(nameOfLand()) {}

void EventMap::assignView() {
    LocationMap::assignView();
    _weather = resourceManager()->getAssetManagerByPackName("AnimEventLocation");
    _weather->load(_loading.guard([this] {
        _snow.initialize(_weather, displayContainer());
        _snow.play("AnimEventLocation", "action");
        if (const auto& snow = _snow.displayObject())
            snow->setTouchable(false);
    }));
}

// After the last level it is that one.
std::shared_ptr<MapPoint> EventMap::nextPoint() const {
    const int next = getController<EventLocationController>()->getEventLastCompletedLevel() + 1;
    const auto point = points().getPointByLevelId(next);
    return point || points().points().empty() ? point : points().points().back();
}

bool EventMap::canEnterLevels() const {
    // Levels open only while the event's screen is shown and time is left.
    return screenManager()->shows<EventLocation>() && getModel<EventLocationModel>()->isAvailable();
}

float EventMap::pointOfInterest(bool) const {
    const auto point = nextPoint();
    // Without any points the place is 0.
    return point ? middleOf(*point) : 0;
}
