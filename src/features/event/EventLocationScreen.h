// The map of a timed event, with the time that is left. It leads back to the great map when that time is
// over.
#pragma once

#include "map/MapScreen.h"
#include "player/DialogRequests.h"

class EventLocationScreen : public DialogFor<EventLocation, MapScreen> {
private:
    void assignView() override;
    void updateTexts() override;
    void onShowComplete() override;
    void centerDialog() override;

    void showTime();
    void showPhase();
    void levelWon(const Json& answer);
    void leaveWhenOver();
};
