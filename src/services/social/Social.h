// What features ask of the player's network, whichever it is. Each call calls back in time. For a guest,
// without a connection and where the network says nothing that is {"error": ...}.
#pragma once

#include "core/Lock.h"
#include "services/social/SocialManager.h"

#include <map>

class BillingService;

class Social : public EventDispatcher {
public:
    static constexpr const char* LOG = "Social";
    // Around each request and posting; the end is told before the callback runs.
    static constexpr Event<> REQUEST_BEGIN{"event_request_begin"}, REQUEST_DONE{"event_request_done"};
    static constexpr Event<std::string> REQUEST_ERROR{"event_request_error"};

    using Done = SocialService::Done;

    Social(SystemManager& systemManager, SocialManager& socialManager, BillingService& billing);

    const std::string& name() const { return _socialManager.socialNetwork(); }
    std::string fbGetTokenForBusiness() const;

    // A request or a posting is under way. No dialog opens meanwhile.
    bool isApiInProcess() const;
    void stopWaiting(); // they end with an error

    // {"sent": [id], "soc_request_id"}, on Facebook also "invited": [id]. {"failed": "id,id"} when the player
    // has thought better of it or the network has refused, and {"error": ...} when its window has failed.
    // A request that seemed lost may have gone out after all: then this is called a second time.
    void friendsRequest(const SocialService::IDs& recipients, const std::string& message, Done done);
    // {"response": its id}, with "sent": [id] where it has a recipient; or {"error": ...}.
    void post(const Posting& posting, Done done);

    // A purchase in the store, whose goods the callback gives: {"orderID"}, or {"error", "isTimeOut"}.
    void showOrderBox(const std::string& item, const std::string& placeName, Done done);

    // Only the pages of networks in a browser have these. On a phone each answers with an error.
    void friendsInvite(const Json& parameters, const Done& done);
    void showPayPromotionBox(const std::string& item, const std::string& placeName, const Done& done);
    void fbOrderBoxSMS(double payerAmount, double usdExchangeInverse, const std::string& pricepointID,
                       const std::string& placeName, const Done& done);
    void fbGetPaymentInfo(const Done& done);
    void fbCheckPermission(const std::string& permission, const Done& done);
    void fbAskForPermission(const std::string& scope, const Done& done);

private:
    void call(const std::function<void(SocialService&, Done)>& ask, Done done);
    void ended(const Json& answer);

    SystemManager& _systemManager;
    SocialManager& _socialManager;
    BillingService& _billing;
    int _lastCall = 0;
    std::map<int, Done> _calls; // under way
    Hold _dialogsHold;
    Alive _alive;
    Listener _internetListener, _networkListener;
};
