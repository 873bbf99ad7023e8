/*
 * Creates the models and controllers of the map and hands them to the system manager, some under
 * an interface.
 */
#include "map/Register.h"

#include "core/SystemManager.h"
#include "hud/panels/MapInterfaces.h"
#include "map/Doorkeeper.h"
#include "map/FriendListPanelController.h"
#include "map/MapBranchesModel.h"
#include "map/MapController.h"
#include "map/MobileBackloadAssetsHelper.h"
#include "map/airship/AirShipModel.h"
#include "map/chests/TreasureChestModel.h"

void registerMap(SystemManager& systemManager) {
    // The constructor fetches the game and mobile controllers at once, so they must be registered
    // before this function runs.
    systemManager.registerController(std::make_shared<MobileBackloadAssetsHelper>(systemManager));
    systemManager.registerModel(std::make_shared<MapBranchesModel>(systemManager));
    systemManager.registerController<IDoorkeeper>(std::make_shared<Doorkeeper>(systemManager));
    // One object is registered under its own type and under the interface, so that both lookups
    // share one state. The map controller below is handled alike.
    const auto chests = std::make_shared<TreasureChestModel>(systemManager);
    systemManager.registerModel(chests);
    systemManager.registerModel<ITreasureChestModel>(chests);
    const auto map = std::make_shared<MapController>(systemManager);
    systemManager.registerController(map);
    systemManager.registerController<IMapController>(map);
    systemManager.registerController(std::make_shared<FriendListPanelController>(systemManager));
    systemManager.registerModel(std::make_shared<AirShipModel>());
}
