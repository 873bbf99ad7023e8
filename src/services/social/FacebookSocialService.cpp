/*
 * Turns the game's social calls into requests and dialogs of the Facebook bridge, and the answers
 * into the game's own records. Loading goes through request, which waits ten seconds at most, and
 * recordOf, which makes null of a bad answer. Logins and dialogs go straight to the bridge without
 * that limit, since the player may take long over them. Loaders report a failure as null, while
 * postings and invitations report it in a record with "error" or "failed". A story needs a
 * permission first, so it can lead through a login before it is posted.
 */
#include "services/social/FacebookSocialService.h"

#include "core/AnswerInTime.h"
#include "core/Log.h"
#include "core/config/URLConfig.h"
#include "core/net/URLUtil.h"
#include "core/utils/StringUtil.h"
#include "platform/machine/Machine.h"

#include <nlohmann/json.hpp>

#include <cstdio>

namespace {

constexpr const char* PUBLISH = "publish_actions";

FacebookBridge& bridge() {
    return *Machine::current().phone.services.facebook;
}

// What needs no word of the player. A silent network counts as one that fails.
void request(const std::string& path, const FacebookBridge::Values& values, bool isPost,
             FacebookBridge::Answer answered) {
    constexpr double LONGEST_SECONDS = 10;
    bridge().request(path, values, isPost,
                     answeredInTime<FacebookAnswer>(LONGEST_SECONDS, {}, std::move(answered)));
}

// Null unless the bridge has answered with a record that tells of no error.
Json recordOf(const FacebookAnswer& answer) {
    std::string problem;
    const auto json =
        answer.outcome == FacebookAnswer::DONE ? parseJson(answer.text, "Facebook", &problem) : std::nullopt;
    // An answer that is no object, or one like {"error": {...}}, becomes null as well, so callers
    // have one kind of failure to check.
    return json && json->is_object() && !json->contains("error") ? *json : Json();
}

// "03/25/1990" is "1990-3-25".
std::string birthdayOf(const std::string& date) {
    int month = 0, day = 0, year = 0;
    // All three numbers are needed: "03/25" yields two and "1990" one, and both give "". Reading
    // them as decimal numbers also drops the leading zero of "03".
    if (std::sscanf(date.c_str(), "%2d/%2d/%4d", &month, &day, &year) != 3)
        return "";
    return std::to_string(year) + "-" + std::to_string(month) + "-" + std::to_string(day);
}

Json facebookUser(const Json& user) {
    using ObjectUtil::text, ObjectUtil::valueOf;
    const std::string id = text(user, "id"), token = text(user, "invite_token"),
                      locale = text(user, "locale"), gender = text(user, "gender"),
                      photo =
                          ObjectUtil::toText(ObjectUtil::getValueByKeys(user, {"picture", "data", "url"}));
    // A locale of five characters such as "en_US" gives the language "en" and the country "US";
    // one of another length gives no country. The token is the invite token where there is one,
    // else the id. Both photo sizes share one address, and a gender other than the two known words
    // is 0.
    return {{"id", id},
            {"token_origin", token.empty() ? id : token},
            {"first_name", text(user, "first_name")},
            {"last_name", text(user, "last_name")},
            {"photo_square", photo},
            {"photo_big", photo},
            {"gender", gender == "female" ? 1
                       : gender == "male" ? 2
                                          : 0},
            {"language", locale.substr(0, 2)},
            {"country", locale.size() == 5 ? locale.substr(3) : ""},
            {"birthday", birthdayOf(text(user, "birthday"))},
            {"online", ObjectUtil::isTrue(valueOf(user, "online"))},
            {"is_eligible_promo", ObjectUtil::isTrue(valueOf(user, "is_eligible_promo"))},
            {"token_for_business", text(user, "token_for_business")}};
}

// A posting is there when the network tells its id.
Json resultOfPosting(const FacebookAnswer& answer, const char* idKey) {
    const Json record = recordOf(answer);
    // An answer without an id is a failure even when its outcome is DONE. Only CANCELLED is told
    // apart from the rest.
    if (const std::string id = ObjectUtil::text(record, idKey); !id.empty())
        return {{"response", id}};
    return {
        {"error", answer.outcome == FacebookAnswer::CANCELLED ? "cancelled" : SocialService::DIALOG_FAILED}};
}

}

// ---- Stories

void ShareController::whenAllowed(std::function<void(bool)> done) {
    // The player is asked to log in only if the list does not show the permission as granted. A
    // failed request gives an empty list and so leads to the login, too.
    request("me/permissions", {}, false, _alive.guard([this, done](const FacebookAnswer& answer) {
        const Json record = recordOf(answer);
        for (const Json& permission : ObjectUtil::valueOf(record, "data"))
            if (ObjectUtil::text(permission, "permission") == PUBLISH &&
                ObjectUtil::text(permission, "status") == "granted")
                return done(true);
        bridge().logIn({PUBLISH}, _alive.guard([done](const FacebookAnswer& login) {
            done(login.outcome == FacebookAnswer::DONE);
        }));
    }));
}

void ShareController::shareStory(const Posting& posting, SocialService::Done done) {
    whenAllowed([this, posting, done = std::move(done)](bool isAllowed) {
        // Any login that does not end with DONE arrives here as false, so a failed one is also
        // told as "cancelled".
        if (!isAllowed)
            return done({{"error", "cancelled"}});
        // The story's object is an address that carries the title, text and image in its query.
        const std::string object = URLUtil::addGetParamsSuffix(
            URLConfig::mobileFacebookActionURL(),
            encodeForm(
                {{"title", posting.title}, {"description", posting.text}, {"image", posting.imageURL}}));
        // With the namespace "game" and the action "win" the path is "me/game:win", and the
        // object's address is the only value sent.
        request("me/" + URLConfig::getFacebookAppNamespace() + ":" + posting.storyAction,
                {{posting.storyObject, object}}, true,
                _alive.guard([done](const FacebookAnswer& answer) { done(resultOfPosting(answer, "id")); }));
    });
}

// ---- The login

void FacebookSocialService::logIn(std::function<void(const std::string&)> done) {
    bridge().logIn({"public_profile", "user_friends"},
                   _alive.guard([done = std::move(done)](const FacebookAnswer& answer) {
                       // Cancelled and failed logins both arrive as "", so the caller cannot tell
                       // them apart.
                       done(answer.outcome == FacebookAnswer::DONE ? answer.text : "");
                   }));
}

void FacebookSocialService::resumeLogin(const std::string& accessToken) {
    bridge().resumeLogin(accessToken);
}

void FacebookSocialService::logOut() {
    bridge().logOut();
}

// ---- People

void FacebookSocialService::loadMe(Done done) {
    constexpr const char* FIELDS =
        "id,first_name,last_name,picture,gender,locale,birthday,token_for_business,is_eligible_promo";
    request("me", {{"fields", FIELDS}}, false,
            _alive.guard([done = std::move(done)](const FacebookAnswer& answer) {
                // A refusal is kept apart from a network that fails: the first gives an error
                // record, the second null.
                if (answer.outcome == FacebookAnswer::CANCELLED)
                    return done({{"error", "login_refused"}});
                const Json me = recordOf(answer);
                done(me.is_null() ? me : facebookUser(me));
            }));
}

void FacebookSocialService::loadUsers(const char* path, Done done) {
    // No further page is asked for, so the limit bounds the whole list.
    request(path, {{"fields", "id,first_name,last_name,picture"}, {"limit", "5000"}}, false,
            _alive.guard([done = std::move(done)](const FacebookAnswer& answer) {
                // Kept as a copy, because the record it is read from is a temporary that ends with
                // this line.
                const Json list = ObjectUtil::valueOf(recordOf(answer), "data");
                // Null means that loading failed; an empty array means that there is nobody. The
                // callers below rely on the difference.
                if (!list.is_array())
                    return done(Json());
                Json users = Json::array();
                for (const Json& user : list)
                    users.push_back(facebookUser(user));
                done(users);
            }));
}

void FacebookSocialService::loadAppFriendIDs(Done done) {
    // Each record shrinks to its id, so [{"id": "7", ...}] becomes ["7"]. After a failure users is
    // null, the loop makes no step, and null is passed on.
    loadUsers("me/friends", [done = std::move(done)](Json users) {
        for (Json& user : users)
            user = Json(user["id"]);
        done(users);
    });
}

// Without the list of those who can be invited, the friends who play are still worth having.
void FacebookSocialService::loadFriends(Done done) {
    loadUsers("me/friends", [this, done = std::move(done)](const Json& playing) {
        if (playing.is_null())
            return done(playing);
        loadUsers("me/invitable_friends", [done, all = playing](const Json& others) mutable {
            // Null goes out only if the second load failed and nobody plays. Two players and a
            // failed second load still give those two, and two empty lists give an empty one.
            if (others.is_null() && all.empty())
                return done(others);
            for (const Json& user : others)
                all.push_back(user);
            done(all);
        });
    });
}

// ---- What the player tells them

void FacebookSocialService::friendsRequest(const IDs& recipients, const std::string& message, Done done) {
    const std::string ids = StringUtil::join(recipients, ",");
    auto answered = [recipients, ids, done = std::move(done)](const FacebookAnswer& answer) {
        // Cancelling counts as a failure for all recipients and lists their ids; other failures
        // give an "error" without ids.
        if (answer.outcome == FacebookAnswer::CANCELLED)
            return done({{"failed", ids}});
        const Json record = recordOf(answer);
        const Json& invited = ObjectUtil::valueOf(record, "to");
        if (!invited.is_array())
            return done({{"error", DIALOG_FAILED}});
        // "sent" repeats whom the game asked for, while "invited" holds those the network names in
        // its answer.
        done({{"sent", recipients},
              {"invited", invited},
              {"soc_request_id", ObjectUtil::text(record, "request")}});
    };
    bridge().showDialog("apprequests", {{"to", ids}, {"message", message}},
                        _alive.guard(std::move(answered)));
}

void FacebookSocialService::post(const Posting& posting, Done done) {
    // Only a posting with an action and no recipient becomes a story. One for a certain friend
    // opens the feed dialog even if it has an action.
    if (!posting.storyAction.empty() && posting.recipient.empty())
        return _stories.shareStory(posting, std::move(done));
    FacebookBridge::Values values = {{"name", posting.title},
                                     {"description", posting.text},
                                     {"picture", posting.imageURL},
                                     {"link", URLConfig::applicationFB()}};
    if (!posting.recipient.empty())
        values.emplace_back("to", posting.recipient);
    // The dialog names the new posting in "post_id", where a story's answer uses "id".
    bridge().showDialog("feed", values, _alive.guard([done = std::move(done)](const FacebookAnswer& answer) {
        done(resultOfPosting(answer, "post_id"));
    }));
}
