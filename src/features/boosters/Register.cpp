// The dialogs that give and sell boosters and charges of skills.
#include "core/SystemManager.h"
#include "features/boosters/BoosterDialogs.h"
#include "features/boosters/ChargingHeroSkillDialog.h"
#include "framework/dialogs/DialogManager.h"
#include "game/boosters/BoostersController.h"
#include "player/DialogRequests.h"
#include "player/Offerings.h"

// The offerings and the boosters controller are fetched at once, so both must be registered before
// this is called.
void registerBoosters(SystemManager& systemManager) {
    DialogManager& dialogs = *systemManager.dialogManager();
    dialogs.bind<ChargingHeroSkillDialog>();
    dialogs.bind<BoosterDiscoveredDialog>();
    dialogs.bind<BuyBoosterDialog>();

    Offerings& offerings = *systemManager.getModel<Offerings>();
    offerings.offer(Occasion::IDLE_IN_LEVEL, BuyBooster{},
                    [boosters = systemManager.getController<BoostersController>()] {
                        // Without an open booster BuyBoosterDialog would have an empty id to sell.
                        // The pointer is fetched once, so the controller must outlive this check.
                        return !boosters->getAvailableBoosterTypes().empty();
                    });
}
