/*
 * Picks the class that serves a network by the network's name. Any other name, such as a guest's,
 * gives null, which `SocialManager` reads as "no network". Only OK and MM need the config, for
 * their secret keys.
 */
#include "services/social/SocialService.h"

#include "core/config/Device.h"
#include "services/social/FacebookSocialService.h"
#include "services/social/WebSocialServices.h"

std::unique_ptr<SocialService> SocialService::make(const std::string& network, SystemManager& systemManager,
                                                   const MobileConfigVO& config) {
    if (network == SocialNetwork::FB)
        return std::make_unique<FacebookSocialService>();
    if (network == SocialNetwork::VK)
        return std::make_unique<VKSocialService>(systemManager);
    if (network == SocialNetwork::OK)
        return std::make_unique<OKSocialService>(systemManager, config);
    if (network == SocialNetwork::MM)
        return std::make_unique<MMSocialService>(systemManager, config);
    return nullptr;
}
