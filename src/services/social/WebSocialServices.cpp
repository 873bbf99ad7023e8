/*
 * Reaches three networks through their web pages and their HTTP calls; a `Dialect` holds the names
 * in which they differ. `logIn` and the common `post` go through `showPage`, which opens a browser
 * and waits until it arrives at the callback address with the wanted value. The other calls go
 * through `ask`, which adds the common values and the signature and parses the answer, and mostly
 * through `call`, which passes on just its "response". `ask` sends `_accessToken` each time, so a
 * login has to come first.
 */
#include "services/social/WebSocialServices.h"

#include "core/Log.h"
#include "core/config/Device.h"
#include "core/config/URLConfig.h"
#include "core/net/URLUtil.h"
#include "core/utils/StringUtil.h"
#include "platform/basics/Codec.h"
#include "server/MobileConfigVO.h"

#include <nlohmann/json.hpp>

#include <algorithm>

namespace {

std::string filledIn(std::string address, const std::string& placeholder, const std::string& value) {
    // Only the first place is filled, and the value is encoded for use inside an address. An
    // address without the placeholder stays as it is.
    if (const size_t place = address.find(placeholder); place != std::string::npos)
        address.replace(place, placeholder.size(), encodeUrl(value));
    return address;
}

// The pairs are sorted by name and joined without a separator: b=2 and a=1 with the secret "x"
// give the MD5 of "a=1b=2x". It sorts a copy, so the caller's values keep their order.
std::string signatureOfCall(HttpValues values, const std::string& secret) {
    std::ranges::sort(values);
    std::string text;
    for (const auto& [name, value] : values)
        text += name + "=" + value;
    return md5(text + secret);
}

HttpValues valuesOf(const Posting& posting) {
    return {{"title", posting.title},
            {"message", posting.text},
            {"image", posting.imageURL},
            {"to", posting.recipient}};
}

Json postedAs(const std::string& id) {
    // An empty ID stands for each way a posting can fail, including a page that the player has
    // closed.
    return id.empty() ? Json{{"error", "not_posted"}} : Json{{"response", id}};
}

Json resultOfRequest(bool isSent, const SocialService::IDs& recipients) {
    // A failure names the recipients in one text, such as "1,2", while a success lists them in an
    // array.
    if (!isSent)
        return {{"failed", StringUtil::join(recipients, ",")}};
    return {{"sent", recipients}, {"soc_request_id", ""}};
}

}

WebSocialService::WebSocialService(SystemManager& systemManager, Dialect dialect, std::string secret)
    : _systemManager(systemManager),
      _dialect(dialect),
      _secret(std::move(secret)) {
    // A network out of reach says nothing of the game server.
    _requester.doNotGoOfflineOnNetwrorkError = true;
}

// ---- Pages

void WebSocialService::showPage(const std::string& address, const char* key,
                                std::function<void(const std::string&)> done) {
    const std::string redirect = URLConfig::getMobileSocialAuthCallbackURLBySocialNetwork(_dialect.network);
    // Without a callback address the end of the page couldn't be recognized. While another page is
    // open, a second one fails at once and the first goes on.
    if (redirect.empty() || _browser)
        return done("");
    // Each end of the page comes through here. The browser is gone before `done` runs, so `done`
    // may already ask for another page.
    auto finish = [this, done = std::move(done)](const std::string& value) {
        _locationListener.stop();
        _closedListener.stop();
        _browser.reset();
        done(value);
    };
    _browser = std::make_unique<MobileWebBrowser>(_systemManager);
    _closedListener = _browser->on(MobileWebBrowser::CLOSED, [finish] { finish(""); });
    // The first address holds the player's own words, which may well have "error" in them.
    _locationListener = _browser->on(MobileWebBrowser::LOCATION_CHANGED, [=](const std::string& reached) {
        // The error is looked for first, since a refusal may also arrive at the callback address,
        // as in "?error=denied".
        if (reached != address && reached.find("error") != std::string::npos)
            finish("");
        else if (reached.starts_with(redirect))
            finish(URLUtil::getParameter(reached, key));
    });
    // `show` returns false before it has told any event, so nothing else would answer the caller.
    if (!_browser->show(address))
        finish("");
}

void WebSocialService::logIn(std::function<void(const std::string&)> done) {
    const char* network = _dialect.network;
    const std::string page =
        filledIn(filledIn(URLConfig::getMobileSocialAuthURLBySocialNetwork(network), "%APP_ID%",
                          AppConfig::getSocialAppIDBySocialNetwork(network)),
                 "%REDIRECT_URL%", URLConfig::getMobileSocialAuthCallbackURLBySocialNetwork(network));
    showPage(page, "access_token", [this, done = std::move(done)](const std::string& accessToken) {
        // The token has to be in place before `done` runs, because `SocialManager` then asks for
        // the user at once, and `ask` sends it along. A failed login leaves it empty.
        _accessToken = accessToken;
        done(accessToken);
    });
}

void WebSocialService::post(const Posting& posting, Done done) {
    const char* network = _dialect.network;
    HttpValues values = valuesOf(posting);
    values.emplace_back("app_id", AppConfig::getSocialAppIDBySocialNetwork(network));
    values.emplace_back("redirect_uri", URLConfig::getMobileSocialAuthCallbackURLBySocialNetwork(network));
    // The posting travels in the page's address, and the ID of what was posted comes back as
    // "post_id" in the callback address.
    showPage(URLUtil::addGetParamsSuffix(AppConfig::text({"mobile_social_share_url", network}),
                                         encodeForm(values)),
             "post_id", [done = std::move(done)](const std::string& id) { done(postedAs(id)); });
}

// ---- Calls

void WebSocialService::ask(const std::string& method, HttpValues values, Done done, std::string url) {
    // An empty address means the network's usual one. If the settings have none either, the answer
    // is null, given before this returns.
    if (url.empty())
        url = AppConfig::text({"mobile_social_rest_url", _dialect.network});
    if (url.empty())
        return done(Json());
    values.insert(values.end(), {{"method", method},
                                 {"app_id", AppConfig::getSocialAppIDBySocialNetwork(_dialect.network)},
                                 {"access_token", _accessToken}});
    // The signature covers all values, so it's made after the last of them has been added. It
    // isn't part of itself.
    if (!_secret.empty())
        values.emplace_back("sig", signatureOfCall(values, _secret));
    auto answered = [method, done = std::move(done)](const HttpAnswer& answer) {
        std::string problem;
        const Json json =
            answer.isDecision() ? parseJson(answer.body, method, &problem).value_or(Json()) : Json();
        if (ObjectUtil::valueOf(json, "response").is_null())
            Log::warn(LOG, TypeKey::of<WebSocialService>(), "the network has not answered", method);
        // The whole object is passed on even without a "response", because `loadMe` looks for
        // "error" in it. Anything that is no object becomes null, so callers have a single sign of
        // failure.
        done(json.is_object() ? json : Json());
    };
    _requester.load({.http = {.url = StringUtil::substituteCustom(url, {{"method", method}}),
                              .post = true,
                              .form = std::move(values)},
                     .done = std::move(answered)});
}

// An error of the network is lost here: its answer has no "response", so the caller gets null,
// just as for no answer. `loadMe` needs the difference and uses `ask` instead.
void WebSocialService::call(const std::string& method, HttpValues values, Done done, std::string url) {
    ask(
        method, std::move(values),
        [done = std::move(done)](const Json& answer) { done(ObjectUtil::valueOf(answer, "response")); },
        std::move(url));
}

// Brings a network's record into the form that the game reads. For OK "uid" becomes "id" and
// "pic128x128" becomes "photo_square". The ID is given a second time as "token_origin".
Json WebSocialService::userOf(const Json& record) const {
    using ObjectUtil::text;
    return {{"id", text(record, _dialect.idKey)},
            {"token_origin", text(record, _dialect.idKey)},
            {"first_name", text(record, "first_name")},
            {"last_name", text(record, "last_name")},
            {"photo_square", text(record, _dialect.photoKey)},
            {"photo_big", text(record, _dialect.bigPhotoKey)},
            {"online", ObjectUtil::isTrue(ObjectUtil::valueOf(record, _dialect.onlineKey))}};
}

void WebSocialService::loadMe(Done done) {
    ask(_dialect.meMethod, {}, [this, done = std::move(done)](const Json& answer) {
        const Json& me = ObjectUtil::valueOf(answer, "response");
        // Any error counts as a refused login, upon which `restore` forgets the kept one. An
        // answer that is missing or has no object in it gives null, and the login holds.
        if (answer.contains("error"))
            return done({{"error", "login_refused"}});
        done(me.is_object() ? userOf(me) : Json());
    });
}

void WebSocialService::loadAppFriendIDs(Done done) {
    // Whatever is no list becomes null, so that `takeAppFriends` keeps the friends it knows.
    call("friends.getAppUsers", {},
         [done = std::move(done)](const Json& ids) { done(ids.is_array() ? ids : Json()); });
}

void WebSocialService::loadFriends(Done done) {
    // The list is taken by value because its records are rewritten in place.
    call("friends.get", {}, [this, done = std::move(done)](Json users) {
        if (!users.is_array())
            return done(Json());
        for (Json& user : users)
            user = userOf(user);
        done(users);
    });
}

// The message goes to the first recipient only, so the list must not be empty. For "1", "2" and
// "3" a success answers {"sent": ["1"]} and a failure {"failed": "1,2,3"}.
void WebSocialService::sendMessage(const char* method, const IDs& recipients, const std::string& message,
                                   Done done) {
    call(method, {{"uid", recipients.front()}, {"message", message}},
         [recipients, done = std::move(done)](const Json& response) {
             const bool isSent = !response.is_null();
             done(resultOfRequest(isSent, isSent ? IDs{recipients.front()} : recipients));
         });
}

// ---- The three networks

VKSocialService::VKSocialService(SystemManager& systemManager)
    : WebSocialService(systemManager,
                       {SocialNetwork::VK, "users.get", "id", "photo_100", "photo_200", "online"}, "") {}

// It is written on their walls.
void VKSocialService::friendsRequest(const IDs& recipients, const std::string& message, Done done) {
    // One posting page serves them all, with the recipients "1" and "2" given as "1,2". Its single
    // result therefore counts for the whole list.
    post({.text = message, .recipient = StringUtil::join(recipients, ",")},
         [recipients, done = std::move(done)](const Json& result) {
             done(resultOfRequest(!result.contains("error"), recipients));
         });
}

// The dialect is filled in by position, so the order of these names has to match that of its
// fields.
OKSocialService::OKSocialService(SystemManager& systemManager, const MobileConfigVO& config)
    : WebSocialService(
          systemManager,
          {SocialNetwork::OK, "users.getCurrentUser", "uid", "pic128x128", "pic190x190", "online"},
          config.socialOKSecretKey) {}

void OKSocialService::friendsRequest(const IDs& recipients, const std::string& message, Done done) {
    sendMessage("messages.send", recipients, message, std::move(done));
}

// Unlike the common `post` this opens no page. It's a signed call to an address of its own, and
// the "response" itself is the ID.
void OKSocialService::post(const Posting& posting, Done done) {
    call(
        "share.addLink", valuesOf(posting),
        [done = std::move(done)](const Json& id) { done(postedAs(ObjectUtil::toText(id))); },
        URLConfig::mobileShareOkURL());
}

MMSocialService::MMSocialService(SystemManager& systemManager, const MobileConfigVO& config)
    : WebSocialService(systemManager,
                       {SocialNetwork::MM, "users.getInfo", "uid", "pic", "pic_big", "is_online"},
                       config.socialMailruSecretKey) {}

// As for OK, one message goes out per request, and only its recipient is reported as "sent".
void MMSocialService::friendsRequest(const IDs& recipients, const std::string& message, Done done) {
    sendMessage("messages.post", recipients, message, std::move(done));
}
