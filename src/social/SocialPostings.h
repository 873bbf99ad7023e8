// Tells the player's friends what has happened in the game, in the player's own name. The words come from the
// server, as templates like those in content/online/postings.json.
#pragma once

#include "core/net/URLRequester.h"
#include "platform/basics/Json.h"

#include <map>

class SystemManager;

class SocialPostings {
public:
    static constexpr const char* LOG = "SocialPostings";

    // Called once. What went wrong stands under "error".
    using Callback = std::function<void(const Json& result)>;

    // The phone's services must be registered before.
    explicit SocialPostings(SystemManager& systemManager);

    // A posting by its key, with the values that its template needs; with a "recipient" it goes to that
    // friend. The result tells "postingKey" and "postingID", and to whom it was "sent".
    void doCustomPosting(const std::string& key, const Json& values, Callback done = nullptr);

    void postAskSpin(const std::string& firstName, const std::string& friendID, Callback done);

private:
    using Texts = std::map<std::string, std::string>; // by language
    struct Template {
        std::vector<std::string> needs;
        Texts title, text;
        std::string image, storyAction, storyObject;
    };

    void download();
    void readTemplates(ByteView file);

    SystemManager& _systemManager;
    std::map<std::string, Template> _templates;
    URLRequester _requester;
    Listener _internetListener;
};
