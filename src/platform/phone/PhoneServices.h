// What phones offer beside the screen: messages, purchases, adverts, networks of players. Each class behaves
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
class PushMessages : public EventDispatcher {
public:
    static constexpr Event<std::string> RECEIVED{"pushReceived"}; // the message's own data

    virtual bool supported() const { return false; }
    virtual void enroll(std::function<void(std::optional<std::string> token)> done) { done(std::nullopt); }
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
    virtual void buy(const std::string& /*productId*/,
                     std::function<void(StoreOutcome, const StorePurchase&)> done) {
        done(StoreOutcome::FAILED, {});
    }
    // Bought, but not yet given to the player, for instance because the game was killed.
    virtual void loadOpenPurchases(std::function<void(std::vector<StorePurchase>)> done) { done({}); }
    // The player has it and may buy the same again.
    virtual void close(const StorePurchase& /*purchase*/) {}
};

// A web page over the whole stage.
class WebView : public EventDispatcher {
public:
    static constexpr Event<> LOCATION_CHANGED{"locationChanged"};

    virtual bool supported() const { return false; }
    virtual void show(const std::string& /*address*/) {}
    virtual std::string address() const { return {}; }
};

// Asks the player to rate the game in the store.
class RatingPrompt {
public:
    virtual ~RatingPrompt() = default;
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
    virtual bool available() const { return false; }
    virtual void show(std::function<void()> /*opened*/, std::function<void(VideoOutcome)> closed) {
        closed(VideoOutcome::FAILED);
    }
};

// An advert along the edge of the screen.
class BannerAdverts {
public:
    virtual ~BannerAdverts() = default;
    virtual bool supported() const { return false; }
    virtual void show() {}
    virtual void hide() {}
};

// The phone maker's network of players.
class GamesNetwork {
public:
    virtual ~GamesNetwork() = default;
    virtual bool supported() const { return false; }
    virtual void signIn(std::function<void(bool success)> done) { done(false); }
    virtual void signOut() {}
    virtual bool signedIn() const { return false; }
    virtual std::string playerId() const { return {}; }
    virtual void unlockAchievement(const std::string& /*id*/, double /*percent*/) {}
    virtual void submitScore(const std::string& /*leaderboard*/, int64_t /*score*/) {}
    virtual bool showAchievements() { return false; }
    virtual bool showGiftInbox() { return false; }
};

// The Facebook program's bridge to the game. Answers are JSON text, none after a failure.
class FacebookBridge {
public:
    using Answer = std::function<void(std::optional<std::string> json)>;
    using Values = std::vector<std::pair<std::string, std::string>>;

    virtual ~FacebookBridge() = default;
    virtual bool supported() const { return false; }
    virtual void logIn(const std::vector<std::string>& /*permissions*/,
                       std::function<void(std::optional<std::string> accessToken)> done) {
        done(std::nullopt);
    }
    virtual void logOut() {}
    virtual void request(const std::string& /*path*/, const Values& /*parameters*/, bool /*post*/,
                         Answer done) {
        done(std::nullopt);
    }
    // The network's own window, such as "apprequests" or "feed".
    virtual void showDialog(const std::string& /*kind*/, const Values& /*parameters*/, Answer done) {
        done(std::nullopt);
    }
    virtual void logEvent(const std::string& /*name*/, const Values& /*parameters*/) {}
};

struct PhoneServices {
    std::unique_ptr<PushMessages> push = std::make_unique<PushMessages>();
    std::unique_ptr<LocalNotifications> notifications = std::make_unique<LocalNotifications>();
    std::unique_ptr<Purchases> purchases = std::make_unique<Purchases>();
    std::unique_ptr<RatingPrompt> rating = std::make_unique<RatingPrompt>();
    std::unique_ptr<BannerAdverts> banners = std::make_unique<BannerAdverts>();
    std::unique_ptr<GamesNetwork> games = std::make_unique<GamesNetwork>();
    std::unique_ptr<FacebookBridge> facebook = std::make_unique<FacebookBridge>();
    // By the provider's name; one that is missing is not on this phone.
    std::function<std::unique_ptr<RewardedVideos>(const std::string& provider)> videos =
        [](const std::string&) { return std::make_unique<RewardedVideos>(); };
    std::function<std::unique_ptr<WebView>()> webView = [] { return std::make_unique<WebView>(); };
};
