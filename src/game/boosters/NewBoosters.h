// Boosters open with the player's level. Each one that has just opened is a present, and is announced.
#pragma once

#include "shop/StuffShopModel.h"

class SystemManager;

namespace NewBoosters {

bool isOpen(const SystemManager& systemManager, const StuffItemVO& booster);
// After a win that raised the player's level.
void checkForOpenedBooster(SystemManager& systemManager, const StuffShopModel::Items& boosters);
// Each player gets each of them once.
void updateCountForOpenedBoosters(const SystemManager& systemManager, const std::vector<StuffItem>& boosters);

}
