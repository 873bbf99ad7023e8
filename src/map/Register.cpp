#include "map/Register.h"

#include "core/SystemManager.h"
#include "hud/TopPanel.h"
#include "map/MapBranchesModel.h"
#include "map/MapController.h"
#include "map/TreasureChestModel.h"

void registerMap(SystemManager& systemManager) {
    systemManager.registerModel(std::make_shared<MapBranchesModel>(systemManager));
    const auto chests = std::make_shared<TreasureChestModel>(systemManager);
    systemManager.registerModel(chests);
    systemManager.registerModel<ITreasureChestModel>(chests);
    const auto map = std::make_shared<MapController>(systemManager);
    systemManager.registerController(map);
    systemManager.registerController<IMapController>(map);
}
