/*
 * Lists a player's friends, whole or split by whether they are in the game, and sends news,
 * resource letters and invitations. Both filtered lists are cut from the full one, so they keep
 * its order and its friend at the front. An invitation goes through the network first; whom it
 * reached is then told to the game server, and the statistics hear of it only when that step
 * reports success.
 */
#include "attic/services/FriendQuestions.h"

#include "core/SystemManager.h"
#include "core/utils/StringUtil.h"
#include "framework/texts/LanguageManager.h"
#include "player/PlayerController.h"
#include "statistics/Statistics.h"

#include <nlohmann/json.hpp>

using Users = FriendsController::Users;

Users allFriendsModelVec(const PlayerController& players, const std::string& firstSocialID) {
    Users friends;
    // The friend with firstSocialID is inserted at the front, the others at the end: A, B, C with
    // B as the first becomes B, A, C. The pointers are borrowed from the player controller's list.
    for (const auto& user : players.sortedFriendsPlayerModelVec())
        friends.insert(user->socialID() == firstSocialID ? friends.begin() : friends.end(), user.get());
    return friends;
}

Users appPlayerModelVec(const PlayerController& players, const std::string& firstSocialID) {
    Users friends = allFriendsModelVec(players, firstSocialID);
    std::erase_if(friends, [](const PlayerModel* user) { return !user->isInGame; });
    return friends;
}

Users notAppPlayerModelVec(const PlayerController& players, const std::string& firstSocialID) {
    Users friends = allFriendsModelVec(players, firstSocialID);
    std::erase_if(friends, [](const PlayerModel* user) { return user->isInGame; });
    return friends;
}

void postNews(SocialPostings& postings, const std::string& title, const std::string& text,
              const std::string& imageID, const std::string& recipient, SocialPostings::Callback done) {
    postings.doCustomPosting(
        "news", {{"title", title}, {"text", text}, {"image_id", imageID}, {"recipient", recipient}},
        std::move(done));
}

void MoreRequests::sendResource(const PlayerModel& user, Done done) {
    sendLetter(user.socialID(), MailType::RESOURCE, RequestType::RESOURCE, "Resource sending message",
               std::move(done));
}

void MoreRequests::sendInvite(const PlayerModel& user, Done done) {
    const std::string message = _systemManager.languageManager()->getRange("post_invite");
    // The request is addressed by the network's token, the lock by the social id. Only that id is
    // captured, so the answer needs nothing more of user.
    _service.sendMultipleRequestOnly(
        {user.socialTokenOrigin()}, message, [=, this, id = user.socialID()](const auto& request) {
            // Without a request neither the server nor the statistics are told.
            if (!request)
                return done(false);
            const std::string invited = StringUtil::join(request->reached(), ",");
            const std::string requestID = request->requestID.value_or("");
            _service.tellServer("main/sendinvite", {{"user_to", invited}, {"soc_request_id", requestID}},
                                *request, lockingAfterwards(id, RequestType::INVITE, [=](bool isSent) {
                                    done(isSent);
                                    if (isSent)
                                        Statistics::trackInviteSent({invited}, requestID, message);
                                }));
        });
}
