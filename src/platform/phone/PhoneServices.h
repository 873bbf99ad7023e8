// What phones offer beside the screen: messages, purchases, videos, networks of players. Each class behaves
// as a phone does that lacks the service; a phone that has it overrides them. Whatever calls back does so
// once.
#pragma once

#include "platform/basics/Event.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

// Messages that a server sends to the phone.
class PushMessages {
public:
    virtual ~PushMessages() = default;
    virtual bool supported() const { return false; }
    // The token is the phone's address for that sender.
    virtual void enroll(const std::string& /*senderId*/,
                        std::function<void(std::optional<std::string> token)> done) {
        done(std::nullopt);
    }
};

// Messages that the phone shows by itself at a given time, also while the game doesn't run.
class LocalNotifications {
public:
    virtual ~LocalNotifications() = default;
    virtual bool supported() const { return false; }
    virtual void schedule(int /*id*/, const std::string& /*title*/, const std::string& /*text*/,
                          double /*secondsFromNow*/) {}
    virtual void cancel(int /*id*/) {}
    virtual void cancelAll() {}
};

struct StoreProduct {
    std::string id;
    std::string title;
    int64_t priceMicros = 0; // millionths of the currency
    std::string currency;    // "USD"
};

struct StorePurchase {
    std::string productId;
    std::string orderId;
    std::string receipt; // what the store signed
    std::string signature;
    std::string buyer = {}; // as `buy` was told; empty for a code that was redeemed in the store
};

enum class StoreOutcome { BOUGHT, CANCELLED, FAILED };

// The store's purchases for real money.
class Purchases {
public:
    virtual ~Purchases() = default;
    virtual bool supported() const { return false; }
    virtual void loadProducts(const std::vector<std::string>& /*ids*/,
                              std::function<void(std::optional<std::vector<StoreProduct>>)> done) {
        done(std::nullopt);
    }
    // The store keeps with the order who has bought it, in up to 32 characters.
    virtual void buy(const std::string& /*productId*/, const std::string& /*buyer*/,
                     std::function<void(StoreOutcome, const StorePurchase&)> done) {
        done(StoreOutcome::FAILED, {});
    }
    // Bought and not closed yet, on any phone.
    virtual void loadOpenPurchases(std::function<void(std::vector<StorePurchase>)> done) { done({}); }
    // The player has got it. A store pays back what nobody acknowledges within some days.
    virtual void acknowledge(const StorePurchase& /*purchase*/) {}
    // It can't be lost any more, and the same can be bought again.
    virtual void close(const StorePurchase& /*purchase*/) {}
};

// A web page over the game. It goes from the screen when this object is destroyed, which a listener may do.
class WebView : public EventDispatcher {
public:
    static constexpr Event<> LOCATION_CHANGED{"locationChanged"}; // once for each address that it reaches

    virtual bool supported() const { return false; }
    virtual void setViewport(int /*x*/, int /*y*/, int /*width*/, int /*height*/) {} // in the stage's pixels
    virtual void show(const std::string& /*address*/) {}
    virtual bool assignFocus() { return false; } // of the keyboard
    virtual std::string address() const { return {}; }
};

// The store's own question whether the player likes the game.
class RatingPrompt : public EventDispatcher {
public:
    static constexpr Event<> RATED{"rated"}, NEVER{"never"}; // what the player has answered

    virtual bool supported() const { return false; }
    virtual bool ratedThisVersion() const { return false; }
    virtual void resetConditions() {}
    virtual void countLaunch() {}
};

enum class VideoOutcome { WATCHED, CLOSED_EARLY, FAILED };

// Videos that the player watches for a reward; there may be several providers.
class RewardedVideos {
public:
    virtual ~RewardedVideos() = default;
    virtual bool supported() const { return false; }
    virtual void initialize() {} // begins to load the first video
    virtual bool available() const { return false; }
    virtual void show(std::function<void()> /*opened*/, std::function<void(VideoOutcome)> closed) {
        closed(VideoOutcome::FAILED);
    }
    virtual void cancel() {} // one that has not opened yet doesn't open any more, and calls nobody
};

// The phone maker's network of players.
class GamesNetwork {
public:
    virtual ~GamesNetwork() = default;
    virtual bool supported() const { return false; }
    virtual void signIn(std::function<void(bool success)> done) { done(false); }
    virtual void cancelSignIn() {}
    virtual bool signedIn() const { return false; }
    virtual std::string playerId() const { return {}; }
    virtual void unlockAchievement(const std::string& /*id*/, double /*percent*/) {}
    virtual void submitScore(const std::string& /*leaderboard*/, int64_t /*score*/) {}
    virtual bool showAchievements() { return false; }
    virtual bool showGiftInbox() { return false; }
};

struct FacebookAnswer {
    enum Outcome { DONE, CANCELLED, FAILED };

    Outcome outcome = FAILED;
    std::string text; // when it is done: JSON, or the access token of a login
};

// The Facebook program's bridge to the game. docs/server.md lists what the game asks and what it expects.
class FacebookBridge {
public:
    using Answer = std::function<void(const FacebookAnswer&)>;
    using Values = std::vector<std::pair<std::string, std::string>>;

    virtual ~FacebookBridge() = default;
    virtual bool supported() const { return false; }
    // Asks the player. For somebody who is logged in it asks for more permissions.
    virtual void logIn(const std::vector<std::string>& /*permissions*/, Answer done) { done({}); }
    // Goes on with the login of an earlier run. Requests are CANCELLED if its token is no longer good.
    virtual void resumeLogin(const std::string& /*accessToken*/) {}
    virtual void logOut() {}
    virtual void request(const std::string& /*path*/, const Values& /*parameters*/, bool /*post*/,
                         Answer done) {
        done({});
    }
    // The network's own window: "apprequests" or "feed".
    virtual void showDialog(const std::string& /*kind*/, const Values& /*parameters*/, Answer done) {
        done({});
    }
    virtual void logEvent(const std::string& /*name*/, const Values& /*parameters*/) {}
};

struct PhoneServices {
    std::unique_ptr<PushMessages> push = std::make_unique<PushMessages>();
    std::unique_ptr<LocalNotifications> notifications = std::make_unique<LocalNotifications>();
    std::unique_ptr<Purchases> purchases = std::make_unique<Purchases>();
    std::unique_ptr<RatingPrompt> rating = std::make_unique<RatingPrompt>();
    std::unique_ptr<GamesNetwork> games = std::make_unique<GamesNetwork>();
    std::unique_ptr<FacebookBridge> facebook = std::make_unique<FacebookBridge>();
    // By the provider's name; one that is missing is not on this phone.
    std::function<std::unique_ptr<RewardedVideos>(const std::string& provider)> videos =
        [](const std::string&) { return std::make_unique<RewardedVideos>(); };
    std::function<std::unique_ptr<WebView>()> webView = [] { return std::make_unique<WebView>(); };
};
