/*
 * Opens the event's screen on a click and shows the time left on it, following its controller once
 * the view is assigned.
 */
#include "event/EventLocationButton.h"

#include "event/EventLocationController.h"
#include "framework/ScreenManager.h"
#include "platform/Text.h"
#include "player/DialogRequests.h"

EventLocationButton::EventLocationButton() {
    click([] { screenManager()->show(EventLocation{}); });
}

void EventLocationButton::assignView() {
    auto& event = *getController<EventLocationController>();
    keep(event.on(EventLocationController::TIME_CHANGE, [this] { showTime(); }));
    keep(event.on(EventLocationController::AVAILABLE_STATUS_CHANGE,
                  [this] { viewObject()->setVisible(false); }));
    // The listener above hears later changes, so the first text is set here.
    showTime();
}

void EventLocationButton::showTime() {
    text("tfTimer").setText(getController<EventLocationController>()->getTimeLeft());
}
