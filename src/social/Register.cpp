/*
 * Creates the social controllers and the mail model and hands them to the system manager, in an
 * order on which their constructors rely.
 */
#include "social/Register.h"

#include "core/SystemManager.h"
#include "social/FriendsController.h"
#include "social/InviteFriendsService.h"
#include "social/MailModel.h"
#include "social/Refresher.h"
#include "social/RequestsService.h"
#include "social/SmartViralQueueController.h"
#include "social/SocialPostings.h"

void registerSocial(SystemManager& systemManager) {
    // SmartViralQueueController's constructor dereferences the registered LockController, so the
    // locks come first.
    systemManager.registerController(std::make_shared<LockController>(systemManager));
    systemManager.registerController(std::make_shared<SmartViralQueueController>(systemManager));
    systemManager.registerController(std::make_shared<SocialPostings>(systemManager));
    systemManager.registerModel(std::make_shared<MailModel>(systemManager));
    // Refresher's constructor binds a reference to the registered MailModel, which therefore has
    // to stand above it.
    systemManager.registerController(std::make_shared<Refresher>(systemManager));
    systemManager.registerController(std::make_shared<FriendsController>(systemManager));
    systemManager.registerController(std::make_shared<RequestsService>(systemManager));
    systemManager.registerController(std::make_shared<InviteFriendsService>(systemManager));
}
