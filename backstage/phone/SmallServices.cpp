#include "backstage/phone/SmallServices.h"

#include "backstage/JsonFile.h"
#include "core/Log.h"
#include "core/utils/DateUtil.h"
#include "platform/machine/Machine.h"

namespace backstage {

void RehearsalWebView::show(const std::string& address) {
    auto loaded = [this, address](const HttpAnswer& page) {
        constexpr std::string_view REDIRECT = "; url=";
        const std::string_view html = page.text();
        const size_t start = html.find(REDIRECT), end = html.rfind('"');
        if (page.ok() && start < end && end != std::string_view::npos)
            _address = html.substr(start + REDIRECT.size(), end - start - REDIRECT.size());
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
    Json kept = readJsonFile(_folder, _file);
    kept[std::to_string(id)] = {
        {"title", title}, {"text", text}, {"due", DateUtil::unixTime() + static_cast<int64_t>(seconds)}};
    _folder.write(_file, toText(kept));
}

void RehearsalNotifications::cancel(int id) {
    Json kept = readJsonFile(_folder, _file);
    if (kept.erase(std::to_string(id)) > 0)
        _folder.write(_file, toText(kept));
}

void RehearsalNotifications::cancelAll() {
    _folder.remove(_file);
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
    if (note("games/achievement", {{"id", id}, {"percent", percent}}))
        keepBest("achievements", id, static_cast<int64_t>(percent));
}

void RehearsalGames::submitScore(const std::string& leaderboard, int64_t score) {
    if (note("games/score", {{"leaderboard", leaderboard}, {"score", score}}))
        keepBest("scores", leaderboard, score);
}

void RehearsalGames::keepBest(const char* list, const std::string& id, int64_t value) {
    const std::string file = "games/" + _user + ".json";
    Json kept = readJsonFile(_folder, file);
    if (!kept[list].is_object())
        kept[list] = Json::object();
    if (Json& best = kept[list][id]; !best.is_number() || best < value) {
        best = value;
        _folder.write(file, toText(kept));
    }
}

bool RehearsalGames::note(const std::string& name, const Json& values) {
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
