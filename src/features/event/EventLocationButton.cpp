/*
 * Opens the event's map on a click and shows the time left, read anew from the controller at each
 * TIME_CHANGE. Once the event is over, the button hides.
 */
#include "features/event/EventLocationButton.h"

#include "features/event/EventLocationController.h"
#include "framework/dialogs/ScreenManager.h"
#include "platform/text/Text.h"
#include "player/DialogRequests.h"

EventLocationButton::EventLocationButton() {
    click([] { screenManager()->show(EventLocation{}); });
}

void EventLocationButton::assignView() {
    auto& event = *getController<EventLocationController>();
    keep(event.on(EventLocationController::TIME_CHANGE, [this] { showTime(); }));
    keep(event.on(EventLocationController::AVAILABLE_STATUS_CHANGE,
                  [this] { viewObject()->setVisible(false); }));
    // Fills the timer at once instead of waiting for the next tick.
    showTime();
}

void EventLocationButton::showTime() {
    text("tfTimer").setText(getController<EventLocationController>()->getTimeLeft());
}
