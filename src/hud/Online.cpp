/*
 * Hands the callback to the connection check, together with a function that shows the server
 * connection error dialog instead.
 */
#include "hud/Online.h"

#include "core/InternetConnectionManager.h"
#include "core/SystemManager.h"
#include "framework/dialogs/DialogManager.h"

void whenOnline(const std::function<void()>& callback) {
    auto* systemManager = SystemManager::getInstance();
    systemManager->internetConnectionManager()->check(
        [&] { systemManager->dialogManager()->showConnectionErrorDialogServer(); }, callback);
}
