/*
 * Hands the callback to the slow operations of Mobile, so MobileController must be registered
 * before.
 */
#include "services/Online.h"

#include "core/SystemManager.h"
#include "services/MobileController.h"

void whenOnline(const std::function<void()>& callback) {
    Mobile& mobile = SystemManager::getInstance()->getController<MobileController>()->mobile();
    mobile.slowOperations().tryConnectionShowFailDialogOrCallback(callback);
}
