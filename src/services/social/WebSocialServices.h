// VK, Odnoklassniki and Mail.ru. The player logs in and shares on their web pages, and the game calls them
// over HTTP. No button offers them yet.
#pragma once

#include "core/net/URLRequester.h"
#include "services/social/MobileWebBrowser.h"
#include "services/social/SocialService.h"

class WebSocialService : public SocialService {
public:
    // What one network calls the things that all have.
    struct Dialect {
        const char* network;
        const char* meMethod;
        const char *idKey, *photoKey, *bigPhotoKey, *onlineKey;
    };

    void logIn(std::function<void(const std::string& accessToken)> done) override;
    void resumeLogin(const std::string& accessToken) override { _accessToken = accessToken; }
    void logOut() override { _accessToken.clear(); }
    bool isPageShown() const override { return _browser != nullptr; }

    void loadMe(Done done) override;
    void loadAppFriendIDs(Done done) override;
    void loadFriends(Done done) override;
    void post(const Posting& posting, Done done) override; // on the share page

protected:
    // Calls are signed where there is a secret.
    WebSocialService(SystemManager& systemManager, Dialect dialect, std::string secret);

    // Answers with {"response": ...} or {"error": ...}, or with null where there was no answer.
    void ask(const std::string& method, HttpValues values, Done done, std::string url = {});
    // Answers with the "response", or with null.
    void call(const std::string& method, HttpValues values, Done done, std::string url = {});
    // Such a message reaches only the first of the recipients.
    void sendMessage(const char* method, const IDs& recipients, const std::string& message, Done done);

private:
    // Answers with what the page's last address says under `key`, or with "".
    void showPage(const std::string& address, const char* key, std::function<void(const std::string&)> done);
    Json userOf(const Json& record) const;

    SystemManager& _systemManager;
    Dialect _dialect;
    std::string _secret, _accessToken;
    URLRequesterQueue _requester;
    std::unique_ptr<MobileWebBrowser> _browser;
    Listener _locationListener, _closedListener;
};

class VKSocialService : public WebSocialService {
public:
    explicit VKSocialService(SystemManager& systemManager);
    void friendsRequest(const IDs& recipients, const std::string& message, Done done) override;
};

class OKSocialService : public WebSocialService {
public:
    OKSocialService(SystemManager& systemManager, const MobileConfigVO& config);
    void friendsRequest(const IDs& recipients, const std::string& message, Done done) override;
    void post(const Posting& posting, Done done) override;
};

class MMSocialService : public WebSocialService {
public:
    MMSocialService(SystemManager& systemManager, const MobileConfigVO& config);
    void friendsRequest(const IDs& recipients, const std::string& message, Done done) override;
};
