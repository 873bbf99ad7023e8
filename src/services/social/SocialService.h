// One social network, as the game needs it. Each call calls back once, unless the service ends before.
#pragma once

#include "platform/basics/Event.h"
#include "platform/basics/Json.h"

#include <string>
#include <vector>

class SystemManager;
struct MobileConfigVO;

// Something to tell on the player's page, in the player's words.
struct Posting {
    std::string title, text, imageURL;
    std::string recipient;                // the friend on whose page it stands; empty for the player's own
    std::string storyAction, storyObject; // where it is a story on Facebook
};

class SocialService {
public:
    static constexpr const char* LOG = "SocialService";
    static constexpr const char* DIALOG_FAILED = "gvFbDialogFailed";

    using Done = std::function<void(const Json& answer)>;
    using IDs = std::vector<std::string>;

    // None for a network that the game doesn't know.
    static std::unique_ptr<SocialService> make(const std::string& network, SystemManager& systemManager,
                                               const MobileConfigVO& config);
    virtual ~SocialService() = default;

    // The token is empty when the player has refused or the login has failed.
    virtual void logIn(std::function<void(const std::string& accessToken)> done) = 0;
    virtual void resumeLogin(const std::string& accessToken) = 0; // of an earlier run
    virtual void logOut() = 0;
    virtual bool isPageShown() const { return false; } // the player is busy with a page of the network

    // Each answers null when it fails, and "loadMe" {"error": ...} when the login is no longer good. Users are
    // records as SocialUserModel reads them.
    virtual void loadMe(Done done) = 0;
    virtual void loadAppFriendIDs(Done done) = 0; // of those who play
    virtual void loadFriends(Done done) = 0;      // all of them

    // Both answer as `Social` describes.
    virtual void friendsRequest(const IDs& recipients, const std::string& message, Done done) = 0;
    virtual void post(const Posting& posting, Done done) = 0;
};
