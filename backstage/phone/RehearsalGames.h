// A network of players that has one player. Its two windows, the trophies and the presents, close with
// "BtnRehearsalClose".
#pragma once

#include "backstage/phone/Service.h"
#include "backstage/phone/Sheet.h"
#include "platform/phone/PhoneServices.h"

namespace backstage {

// Keeps {"achievements": {id: percent}, "scores": {leaderboard: best}} in "games/USER.json".
class RehearsalGames : public GamesNetwork, Service {
public:
    RehearsalGames(Traffic& traffic, Folder& folder, const Folder& content, std::string user)
        : Service(traffic),
          _folder(folder),
          _content(content),
          _user(std::move(user)),
          _file("games/" + _user + ".json") {}

    bool supported() const override { return !_traffic.isGone("games/signin"); }
    void signIn(std::function<void(bool success)> done) override;
    void cancelSignIn() override { _isSigningIn = false; }
    bool signedIn() const override { return _isSignedIn; }
    std::string playerId() const override { return _isSignedIn ? "games-" + _user : ""; }
    void unlockAchievement(const std::string& id, double percent) override;
    void submitScore(const std::string& leaderboard, int64_t score) override;
    bool showAchievements() override;
    bool showGiftInbox() override;

private:
    bool note(const std::string& name, const Json& values); // false while nobody is signed in
    void keepBest(const char* list, const std::string& id, int64_t value);
    bool showWindow(const std::string& name, const std::string& title, const std::string& text);

    Folder& _folder;
    const Folder& _content;
    std::string _user, _file;
    bool _isSigningIn = false, _isSignedIn = false;
    std::unique_ptr<Sheet> _window;
};

}
