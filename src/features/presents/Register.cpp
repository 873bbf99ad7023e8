// The daily present, news and other rewards.
#include "core/SystemManager.h"
#include "features/presents/DailyRewardDialog.h"
#include "features/presents/DailyRewardModel.h"
#include "features/presents/NewsDialog.h"
#include "features/presents/ViralQuest.h"
#include "framework/dialogs/DialogManager.h"
#include "player/DialogRequests.h"
#include "player/Offerings.h"
#include "server/GameServerManager.h"

// Sets up the models and dialogs of the presents, and says when the daily present and the news
// offer themselves. The server connection, the player controller, the dialog manager and Offerings
// must be there already, as they are fetched at once or by the models' constructors.
void registerPresents(SystemManager& systemManager) {
    systemManager.registerModel(std::make_shared<DailyRewardModel>(systemManager));
    systemManager.registerModel(std::make_shared<ViralModel>(systemManager));

    DialogManager& dialogs = *systemManager.dialogManager();
    dialogs.bind<DailyRewardDialog>();
    dialogs.bind<NewsDialog>();
    dialogs.bind<ViralDialog>();

    Offerings& offerings = *systemManager.getModel<Offerings>();
    // The present of a player who has logged out is not the guest's.
    offerings.offer(Occasion::EVERY_MAP, DailyReward{.isDue = true}, [&systemManager] {
        // Asked when the occasion comes, not now, so it sees the player and ladder of that moment.
        return systemManager.getModel<DailyRewardModel>()->isPossible() &&
               !systemManager.getController<ServerConnection>()->gameServerManager().isGuest();
    });
    offerings.offer(Occasion::FIRST_MAP, News{}, NewsDialog::hasNews);
}
