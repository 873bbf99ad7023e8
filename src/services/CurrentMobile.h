// The phone with its networks and its player, for screens and dialogs. Services get theirs from the registry.
#pragma once

#include "core/SystemManager.h"
#include "services/MobileController.h"

inline Mobile& mobile() {
    return SystemManager::getInstance()->getController<MobileController>()->mobile();
}
