// The phone's services that have nothing to show: they keep what they are told and write it into the log.
#pragma once

#include "backstage/phone/Service.h"
#include "platform/machine/Http.h"
#include "platform/phone/PhoneServices.h"

namespace backstage {

// A browser without a picture. It loads a page and goes where that page sends it.
class RehearsalWebView : public WebView {
public:
    explicit RehearsalWebView(std::string user) : _user(std::move(user)) {}

    bool supported() const override { return true; }
    void show(const std::string& address) override;
    bool assignFocus() override { return true; }
    std::string address() const override { return _address; }

private:
    std::string _user, _address;
    HttpTransfer _page;
};

class RehearsalNotifications : public LocalNotifications {
public:
    struct Notice {
        std::string title, text;
        double seconds;
    };

    explicit RehearsalNotifications(Traffic& traffic) : _traffic(traffic) {}

    bool supported() const override { return true; }
    void schedule(int id, const std::string& title, const std::string& text, double seconds) override;
    void cancel(int id) override { _scheduled.erase(id); }
    void cancelAll() override { _scheduled.clear(); }

    const std::map<int, Notice>& scheduled() const { return _scheduled; }

private:
    Traffic& _traffic;
    std::map<int, Notice> _scheduled;
};

class RehearsalGames : public GamesNetwork, Service {
public:
    RehearsalGames(Traffic& traffic, std::string user) : Service(traffic), _user(std::move(user)) {}

    bool supported() const override { return !_traffic.isGone("games/signin"); }
    void signIn(std::function<void(bool success)> done) override;
    void cancelSignIn() override { _isSigningIn = false; }
    bool signedIn() const override { return _isSignedIn; }
    std::string playerId() const override { return _isSignedIn ? "games-" + _user : ""; }
    void unlockAchievement(const std::string& id, double percent) override;
    void submitScore(const std::string& leaderboard, int64_t score) override;
    bool showAchievements() override { return keep("games/screen", {{"name", "achievements"}}); }
    bool showGiftInbox() override { return keep("games/screen", {{"name", "gifts"}}); }

private:
    bool keep(const std::string& name, const Json& values);

    std::string _user;
    bool _isSigningIn = false, _isSignedIn = false;
};

class RehearsalPush : public PushMessages, Service {
public:
    explicit RehearsalPush(Traffic& traffic) : Service(traffic) {}

    bool supported() const override { return true; }
    void enroll(const std::string& senderId, std::function<void(std::optional<std::string>)> done) override;
};

class RehearsalRating : public RatingPrompt {
public:
    bool supported() const override { return true; }
};

}
