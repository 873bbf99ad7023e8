// Facebook, through the bridge of its program on the phone.
#pragma once

#include "services/social/SocialService.h"

// Tells stories, which the player must have allowed once.
class ShareController {
public:
    void shareStory(const Posting& posting, SocialService::Done done);

private:
    void whenAllowed(std::function<void(bool isAllowed)> done);

    Alive _alive;
};

class FacebookSocialService : public SocialService {
public:
    void logIn(std::function<void(const std::string& accessToken)> done) override;
    void resumeLogin(const std::string& accessToken) override;
    void logOut() override;

    void loadMe(Done done) override;
    void loadAppFriendIDs(Done done) override;
    void loadFriends(Done done) override;

    void friendsRequest(const IDs& recipients, const std::string& message, Done done) override;
    void post(const Posting& posting, Done done) override;

private:
    void loadUsers(const char* path, Done done);

    ShareController _stories;
    Alive _alive;
};
