// The dialogs that invite friends and ask them for help.
#include "core/SystemManager.h"
#include "features/friends/FriendDialogs.h"
#include "framework/dialogs/DialogManager.h"
#include "player/DialogRequests.h"
#include "player/Offerings.h"
#include "social/SmartViralQueueController.h"

// The dialog manager and Offerings are dereferenced without a check, so both must exist before
// this is called.
void registerFriends(SystemManager& systemManager) {
    DialogManager& dialogs = *systemManager.dialogManager();
    dialogs.bind<InviteFriendDialog>();
    dialogs.bind<AskLifeFriendDialog>();
    dialogs.bind<AskResourceFriendDialog>();

    Offerings& offerings = *systemManager.getModel<Offerings>();
    // The queue is fetched once, now, and kept in the condition. The list of users is read anew at
    // each call, so an empty one holds the offer back.
    offerings.offer(Occasion::IDLE_ON_MAP, InviteFriends{},
                    [queue = systemManager.getController<SmartViralQueueController>()] {
                        return !queue->getAllInviteUsers(RequestType::INVITE).empty();
                    });
}
