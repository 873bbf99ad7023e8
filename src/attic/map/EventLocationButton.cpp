/*
 * The button shows the event's remaining time at once, on each time change and on a click, before
 * the event's screen opens.
 */
#include "attic/map/EventLocationButton.h"

#include "features/event/EventLocationController.h"
#include "framework/dialogs/ScreenManager.h"
#include "platform/text/Text.h"
#include "player/DialogRequests.h"

EventLocationButton::EventLocationButton() {
    click([this] {
        showTime();
        screenManager()->show(EventLocation{});
    });
}

void EventLocationButton::assignView() {
    auto& event = *getController<EventLocationController>();
    _timeListener = event.on(EventLocationController::TIME_CHANGE, [this] { showTime(); });
    // A change of availability, whatever the new status, ends the countdown and hides the button.
    keep(event.on(EventLocationController::AVAILABLE_STATUS_CHANGE, [this] {
        _timeListener.stop();
        viewObject()->setVisible(false);
    }));
    showTime();
}

void EventLocationButton::showTime() {
    text("tfTimer").setText(getController<EventLocationController>()->getTimeLeft());
}
