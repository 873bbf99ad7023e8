/*
 * Plays a games network whose results live in one JSON file per user. Sign-in comes first: while
 * nobody is signed in, note(), the gate for scores, achievements and windows, turns them away
 * unlogged. Results that pass go to keepBest(), and showAchievements() counts the trophies from
 * the file.
 */
#include "backstage/phone/RehearsalGames.h"

#include "backstage/JsonFile.h"
#include "core/Log.h"
#include "platform/display/Stage.h"

namespace backstage {

void RehearsalGames::signIn(std::function<void(bool)> done) {
    _isSigningIn = true;
    auto answer = [this, done](Fault::Kind fault) {
        // The flag is taken down whatever the fault is. If cancelSignIn() has cleared it
        // meanwhile, even a good answer counts as a no, and `done` still hears it.
        _isSignedIn = std::exchange(_isSigningIn, false) && fault == Fault::NONE;
        done(_isSignedIn);
    };
    answerLater("games/signin", Json::object(), answer, 0); // the start screen doesn't wait for it
}

void RehearsalGames::unlockAchievement(const std::string& id, double percent) {
    // The cast cuts off the fraction: 99.9 is kept as 99, so it isn't counted as a trophy, which
    // takes exactly 100.
    if (note("games/achievement", {{"id", id}, {"percent", percent}}))
        keepBest("achievements", id, static_cast<int64_t>(percent));
}

void RehearsalGames::submitScore(const std::string& leaderboard, int64_t score) {
    if (note("games/score", {{"leaderboard", leaderboard}, {"score", score}}))
        keepBest("scores", leaderboard, score);
}

void RehearsalGames::keepBest(const char* list, const std::string& id, int64_t value) {
    Json kept = readJsonFile(_folder, _file);
    if (!kept[list].is_object())
        kept[list] = Json::object();
    // A first value finds null here and is kept. After that only a higher one writes the file:
    // with 300 kept, 250 changes nothing.
    if (Json& best = kept[list][id]; !best.is_number() || best < value) {
        best = value;
        _folder.write(_file, toText(kept));
    }
}

bool RehearsalGames::note(const std::string& name, const Json& values) {
    if (!_isSignedIn)
        return false;
    Log::log("backstage", name, toText(values));
    _traffic.pass(name, values);
    return true;
}

bool RehearsalGames::showAchievements() {
    constexpr int WHOLE = 100;
    const Json kept = readJsonFile(_folder, _file).value("achievements", Json::object());
    const auto won = std::ranges::count_if(kept, [](const Json& percent) { return percent == WHOLE; });
    return showWindow("trophies", Sheet::translate("rehearsal_trophies_title"),
                      Sheet::translate("rehearsal_trophies_text", std::to_string(won)));
}

bool RehearsalGames::showGiftInbox() {
    return showWindow("gifts", Sheet::translate("rehearsal_gifts_title"),
                      Sheet::translate("rehearsal_gifts_text"));
}

bool RehearsalGames::showWindow(const std::string& name, const std::string& title, const std::string& text) {
    // note() stands last, so a window refused for either of the first two reasons isn't logged.
    if (_window || !Stage::current() || !note("games/screen", {{"name", name}}))
        return false;
    auto close = [this] { _window.reset(); };
    _window = std::make_unique<Sheet>(*Stage::current(), _content, name, close);
    _window->addTitle({170, 44, 660, 96}, title);
    _window->addSentence({110, 502, 780, 120}, text);
    _window->addButton("BtnRehearsalClose", "yes", {500, 694}, Sheet::translate("rehearsal_close"), close);
    return true;
}

}
