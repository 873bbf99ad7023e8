// Leads to the event from a screen that has a place for it, and tells how long it goes on.
#pragma once

#include "framework/widgets/ZButton.h"

class EventLocationButton : public ZButton {
public:
    EventLocationButton();

private:
    void assignView() override;
    void unassignView() override { _timeListener.stop(); }
    void showTime();

    Listener _timeListener; // until the event is over
};
