/*
 * Answers the game's Facebook calls from the cast. Logins, requests and dialogs go through call(),
 * which lets the fault decide first and does the work only when there is none. The set of
 * permissions is the whole login state: logIn() and resumeLogin() fill it, and reading, posting
 * and dialogs look at it when their answer is made, not when they are asked.
 */
#include "backstage/phone/RehearsalFacebook.h"

#include "core/utils/ObjectUtil.h"

#include <sstream>

namespace backstage {

namespace {

Json toObject(const FacebookBridge::Values& values) {
    return std::map<std::string, std::string>(values.begin(), values.end());
}

std::optional<std::string> asText(const std::optional<Json>& json) {
    return json ? std::optional(toText(*json)) : std::nullopt;
}

}

RehearsalFacebook::RehearsalFacebook(Traffic& traffic, const Seal& seal, std::string user,
                                     std::string address)
    : Service(traffic),
      _seal(seal),
      _user(std::move(user)),
      _address(std::move(address)) {}

void RehearsalFacebook::call(const std::string& name, const Json& values, Answer done,
                             std::function<std::optional<std::string>()> work) {
    answerLater("facebook/" + name, values, [this, done, work](Fault::Kind fault) {
        if (fault == Fault::CANCELLED)
            return done({FacebookAnswer::CANCELLED});
        // Broken off in the middle, so that it can't be parsed although the outcome says DONE.
        if (fault == Fault::NONSENSE)
            return done({FacebookAnswer::DONE, "[\"once upon\", "});
        if (fault != Fault::NONE)
            return done({FacebookAnswer::FAILED});
        if (const std::optional<std::string> text = work())
            return done({FacebookAnswer::DONE, *text});
        // No text from `work` counts as a failure while somebody is logged in, and as a refusal by
        // the player otherwise.
        const bool isLoggedIn = !_permissions.empty();
        done({isLoggedIn ? FacebookAnswer::FAILED : FacebookAnswer::CANCELLED});
    });
}

void RehearsalFacebook::logIn(const std::vector<std::string>& permissions, Answer done) {
    call("login", {{"permissions", permissions}}, std::move(done), [this, permissions] {
        // Adds to what was granted before, so a later login for one more permission keeps the
        // earlier ones.
        _permissions.insert("public_profile");
        _permissions.insert(permissions.begin(), permissions.end());
        return _seal.accessToken("fb", _user);
    });
}

// Clears first, so a token that isn't this user's leaves nobody logged in. The right one brings
// back two permissions only; "publish_actions" takes a new logIn().
void RehearsalFacebook::resumeLogin(const std::string& accessToken) {
    _permissions.clear();
    if (accessToken == _seal.accessToken("fb", _user))
        _permissions = {"public_profile", "user_friends"};
}

void RehearsalFacebook::request(const std::string& path, const Values& parameters, bool post, Answer done) {
    call(path, toObject(parameters), std::move(done), [this, path, post] {
        if (!post)
            return asText(read(path));
        // The one kind of post that succeeds is a story: a path such as "me/game:win", and only
        // with "publish_actions".
        const bool isStory = path.starts_with("me/") && path.find(':') != std::string::npos;
        return isStory && _permissions.contains("publish_actions") ? asText(Json{{"id", nextId()}})
                                                                   : std::nullopt;
    });
}

std::optional<Json> RehearsalFacebook::read(const std::string& path) const {
    if (_permissions.empty())
        return std::nullopt;
    if (path == "me") {
        // The user must be one of the cast, or there is no record to give.
        Json me = record(*findPerson(_user));
        me.update(
            {{"locale", "en_US"}, {"birthday", "03/25/1990"}, {"token_for_business", "business-" + _user}});
        return me;
    }
    Json list = Json::array();
    if (path == "me/permissions") {
        for (const std::string& permission : _permissions)
            list.push_back({{"permission", permission}, {"status", "granted"}});
    } else if (path == "me/friends" || path == "me/invitable_friends") {
        // One comparison serves both lists: "me/friends" takes people of level 1 and up, the other
        // those of level 0. Without "user_friends" the list is empty, which is not a failure.
        for (const Person& person : CAST)
            if (person.id != _user && person.plays() == (path == "me/friends") &&
                _permissions.contains("user_friends"))
                list.push_back(record(person));
    } else {
        return std::nullopt;
    }
    return Json{{"data", list}};
}

Json RehearsalFacebook::record(const Person& person) const {
    Json user = {{"id", person.id},
                 {"first_name", person.firstName},
                 {"last_name", person.lastName},
                 {"gender", person.isWoman ? "female" : "male"},
                 {"online", person.trait == Person::ONLINE},
                 {"picture", {{"data", {{"url", person.faceAddress(_address)}}}}}};
    if (!person.plays())
        user["invite_token"] = std::string(INVITE_PREFIX) + person.id;
    return user;
}

void RehearsalFacebook::showDialog(const std::string& kind, const Values& parameters, Answer done) {
    const Json values = toObject(parameters);
    call(kind, values, std::move(done), [this, kind, values] { return asText(dialog(kind, values)); });
}

std::optional<Json> RehearsalFacebook::dialog(const std::string& kind, const Json& values) {
    std::vector<std::string> recipients;
    std::istringstream named(ObjectUtil::text(values, "to"));
    // Turns invitation tokens back into ids: "hansel,invite-kai" becomes ["hansel", "kai"]. One
    // unknown name, even an empty one between two commas, fails the whole dialog.
    for (std::string id; std::getline(named, id, ',');) {
        if (!findRecipient(id))
            return std::nullopt;
        recipients.push_back(findRecipient(id)->id);
    }
    if (_permissions.empty())
        return std::nullopt;
    if (kind == "apprequests" && !recipients.empty() && !ObjectUtil::text(values, "message").empty())
        return Json{{"request", nextId()}, {"to", recipients}};
    if (kind == "feed" && !ObjectUtil::text(values, "name").empty())
        return Json{{"post_id", nextId()}};
    return std::nullopt;
}

// Needs no login, and a fault set for it changes nothing here, because the result of pass() is
// dropped.
void RehearsalFacebook::logEvent(const std::string& name, const Values& parameters) {
    _traffic.pass("facebook/event", {{"name", name}, {"parameters", toObject(parameters)}});
}

}
