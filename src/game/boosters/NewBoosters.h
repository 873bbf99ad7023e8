// Boosters open with the player's level. Each one that has just opened is a present, and is announced.
#pragma once

#include "shop/StuffShopModel.h"

class SystemManager;

namespace NewBoosters {

bool isOpen(const SystemManager& systemManager, const StuffItemVO& booster);
// After a win that raised the player's level.
void checkForOpenedBooster(SystemManager& systemManager, const StuffShopModel::Items& boosters);
// A new account goes on with the wins of this phone's guest, and so beyond the levels that open boosters.
void giveThoseOfGuest(SystemManager& systemManager, const StuffShopModel::Items& boosters);
// Each player gets each of them once.
void updateCountForOpenedBoosters(const SystemManager& systemManager, const std::vector<StuffItem>& boosters);

}
