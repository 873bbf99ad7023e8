/*
 * Checks that the social network can be reached before something is shared, and sends postings
 * whose results go to the log and the statistics. The check and the posting are separate steps:
 * post itself doesn't ask whether the network is there.
 */
#include "hud/friends/Sharing.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "framework/dialogs/DialogManager.h"
#include "services/MobileController.h"
#include "services/Online.h"
#include "social/SocialPostings.h"
#include "statistics/Statistics.h"

namespace Sharing {

void whenReachable(const std::function<void()>& callback) {
    const SystemManager& systemManager = *SystemManager::getInstance();
    const SocialManager& social = systemManager.getController<MobileController>()->mobile().socialManager();
    if (social.isSocOffline() || social.isSocOfflineAndNoInitializing())
        systemManager.dialogManager()->showConnectionErrorDialogServer();
    else
        whenOnline(callback);
}

// The pointer whenPosted is kept until the result arrives, so its text must live that long, as a
// string literal does.
void post(const std::string& key, const Json& values, const char* whenPosted) {
    SystemManager::getInstance()->getController<SocialPostings>()->doCustomPosting(
        key, values, [whenPosted](const Json& result) {
            // A failed posting leaves no line in the log, but the statistics still get its result.
            if (whenPosted && !result.contains("error"))
                Log::log("Sharing", "Sharing", whenPosted);
            Statistics::trackPostSent(result);
        });
}

}
