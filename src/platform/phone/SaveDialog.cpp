/*
 * Asks the player through an alert that shows the full path, and writes the text to storage if the
 * first button is chosen.
 */
#include "platform/phone/SaveDialog.h"

#include "platform/machine/Machine.h"

void offerToSave(const std::string& fileName, std::string text) {
    constexpr int SAVE = 0;
    Machine& machine = Machine::current();
    auto answered = [&machine, fileName, text = std::move(text)](int button) {
        if (button == SAVE)
            machine.storage.write(fileName, text);
    };
    if (!machine.phone.supportsAlerts())
        return answered(SAVE);
    // Closing the system's window counts as the last button, so with "Cancel" last it writes
    // nothing.
    machine.phone.alert({.title = "Save as",
                         .text = (machine.storage.root() / fileName).string(),
                         .buttons = {"Save", "Cancel"},
                         .done = std::move(answered)});
}
