// What else could be asked of friends, or sent to them.
#pragma once

#include "social/FriendsController.h"
#include "social/RequestsService.h"
#include "social/SocialPostings.h"

// All friends, those who play, and those who don't. The one with this id comes first.
FriendsController::Users allFriendsModelVec(const PlayerController& players,
                                            const std::string& firstSocialID = {});
FriendsController::Users appPlayerModelVec(const PlayerController& players,
                                           const std::string& firstSocialID = {});
FriendsController::Users notAppPlayerModelVec(const PlayerController& players,
                                              const std::string& firstSocialID = {});

inline void lockUsersByIDs(FriendsController& friends, const FriendsController::IDs& ids) {
    friends.lockUsers(ids, RequestType::INVITE);
}

void postNews(SocialPostings& postings, const std::string& title, const std::string& text,
              const std::string& imageID, const std::string& recipient, SocialPostings::Callback done);

// From the top list of a level, from which only hearts are sent.
class MoreRequests : public RequestsService {
public:
    using RequestsService::RequestsService;

    void sendResource(const PlayerModel& user, Done done);
    void sendInvite(const PlayerModel& user, Done done);
};
