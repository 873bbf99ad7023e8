// The map of a timed event, with the time that is left. It leads back to the lands when that time is over.
#pragma once

#include "map/MapScreen.h"
#include "player/DialogRequests.h"

class EventLocationScreen : public DialogFor<EventLocation, MapScreen> {
public:
    EventLocationScreen() {
        setViewClassNames("ScreenMap.ScreenMapV", "ScreenMap.ScreenMapH", "ScreenMap_NY");
    }

private:
    std::shared_ptr<MapLocationBased> createMapComponent() override;
    void checkForDialogsAtLevelEnd(int) override { offerReward(); }
    void playerChanged() override;

    void beginShowing() override;
    void assignView() override;
    void updateTexts() override;
    void onShowComplete() override;
    void placeParts() override;

    void showTime();
    void offerReward(); // of this win or an earlier one, until it is taken
    void tryToExitFromLocationIfExpired();
};
