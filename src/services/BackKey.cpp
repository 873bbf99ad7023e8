#include "services/BackKey.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "framework/dialogs/DialogManager.h"
#include "platform/display/Stage.h"

BackKey::BackKey(SystemManager& systemManager) : _systemManager(systemManager) {
    constexpr int BEFORE_ALL_OTHERS = 1000;
    _dialogListener = on(
        PRESSED, [this] { closeDialog(); }, BEFORE_ALL_OTHERS);
    if (Stage* stage = systemManager.stage())
        _keyListener = stage->on(Stage::KEY_DOWN, [this](const Key& key) {
            if (key.back)
                press();
        });
}

void BackKey::press() {
    constexpr double SHORTEST_SECONDS = 0.75; // one press must not close two things
    if (isHeld()) {
        Log::log(LOG, this, "held by", holders());
        return;
    }
    double now = _systemManager.clock().now();
    if (now < _nextPress)
        return;
    _nextPress = now + SHORTEST_SECONDS;
    dispatch(PRESSED);
}

// Nothing else hears the key while a dialog is open, whether it can be closed or not.
void BackKey::closeDialog() {
    Dialog* dialog = _systemManager.dialogManager()->currentDialog();
    if (!dialog)
        return;
    if (dialog->isShown() && dialog->isCloseable())
        dialog->hide();
    stopEvent();
}
