#include "backstage/phone/SmallServices.h"

#include "core/Log.h"
#include "platform/machine/Machine.h"

namespace backstage {

void RehearsalWebView::show(const std::string& address) {
    auto loaded = [this, address](const HttpAnswer& page) {
        constexpr std::string_view ONWARDS = "; url=";
        const std::string_view html = page.text();
        const size_t start = html.find(ONWARDS), end = html.rfind('"');
        if (page.ok() && start < end && end != std::string_view::npos)
            _address = html.substr(start + ONWARDS.size(), end - start - ONWARDS.size());
        else
            _address = address + "#error=unreachable";
        dispatch(LOCATION_CHANGED);
    };
    _page = Machine::current().http.send({.url = address, .headers = {{"Cookie", "user=" + _user}}}, loaded);
}

void RehearsalNotifications::schedule(int id, const std::string& title, const std::string& text,
                                      double seconds) {
    Log::log("backstage", "a notification in", seconds, "seconds:", text);
    _traffic.pass("notification", {{"id", id}, {"title", title}, {"text", text}, {"seconds", seconds}});
    _scheduled[id] = {title, text, seconds};
}

void RehearsalGames::signIn(std::function<void(bool)> done) {
    _isSigningIn = true;
    auto answer = [this, done](Fault::Kind fault) {
        _isSignedIn = std::exchange(_isSigningIn, false) && fault == Fault::NONE;
        done(_isSignedIn);
    };
    answerLater("games/signin", Json::object(), answer, 0); // the start screen doesn't wait for it
}

void RehearsalGames::unlockAchievement(const std::string& id, double percent) {
    keep("games/achievement", {{"id", id}, {"percent", percent}});
}

void RehearsalGames::submitScore(const std::string& leaderboard, int64_t score) {
    keep("games/score", {{"leaderboard", leaderboard}, {"score", score}});
}

bool RehearsalGames::keep(const std::string& name, const Json& values) {
    if (!_isSignedIn)
        return false;
    Log::log("backstage", name, toText(values));
    _traffic.pass(name, values);
    return true;
}

void RehearsalPush::enroll(const std::string& senderId,
                           std::function<void(std::optional<std::string>)> done) {
    answerLater("push", {{"sender", senderId}}, [senderId, done](Fault::Kind fault) {
        done(fault == Fault::NONE && !senderId.empty() ? std::optional("push-" + senderId) : std::nullopt);
    });
}

}
