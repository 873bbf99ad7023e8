/*
 * Plays three social networks with one piece of code, which takes the names that differ from a
 * table of dialects. A page checks its values and redirects to "done" with the result behind a
 * "#"; the access token from "login" is what later calls must bring. A call is checked for
 * network, token, app and method, and signature, in this order, before its method is looked at.
 */
#include "backstage/server/OtherNetworks.h"

#include "core/utils/ObjectUtil.h"
#include "platform/basics/Codec.h"

#include <nlohmann/json.hpp>

namespace backstage {

namespace {

// Each network has its own words for the same things.
struct Dialect {
    std::string_view code;
    // The secret is the key under which the settings hold it, not the secret itself. Null means
    // that calls carry no signature, and a null messageMethod that the network takes no messages.
    const char *secret, *userMethod, *messageMethod;
    const char *id, *photo, *bigPhoto, *online;
};

constexpr Dialect DIALECTS[] = {
    {"vk", nullptr, "users.get", nullptr, "id", "photo_100", "photo_200", "online"},
    {"ok", "ok_secret", "users.getCurrentUser", "messages.send", "uid", "pic128x128", "pic190x190", "online"},
    {"mm", "mailru_secret", "users.getInfo", "messages.post", "uid", "pic", "pic_big", "is_online"},
};

// Null for a network that isn't in the table, which both page and call test first.
const Dialect* dialectOf(std::string_view network) {
    const auto found = std::ranges::find(DIALECTS, network, &Dialect::code);
    return found == std::end(DIALECTS) ? nullptr : found;
}

Json userRecord(const Person& person, const Dialect& dialect, const std::string& address) {
    const std::string face = person.faceAddress(address);
    return {{dialect.id, person.id},  {"first_name", person.firstName},
            {dialect.photo, face},    {"last_name", person.lastName},
            {dialect.bigPhoto, face}, {dialect.online, person.trait == Person::ONLINE}};
}

// Joins the pairs without anything between them: a = "x" and b = "y" give the md5 of "a=xb=y" and
// the secret. The signature can't cover itself, so "sig" is left out.
std::string signatureOf(const Json& values, const std::string& secret) {
    std::string text;
    for (const auto& [name, value] : values.items())
        if (name != "sig")
            text += name + "=" + ObjectUtil::toText(value);
    return md5(text + secret);
}

Json networkError(const std::string& why) {
    return {{"error", why}};
}

}

std::optional<std::string> OtherNetworks::page(const std::string& network, const std::string& name,
                                               const Json& values, const std::string& cookie) const {
    if (!dialectOf(network) || (name != "login" && name != "share" && name != "done"))
        return std::nullopt;
    if (name == "done")
        return "<p>This window may be closed.</p>";

    // The redirect_uri must equal this text exactly, and the redirect goes here even when it
    // doesn't, with the error as its result.
    const std::string done = _address + "/" + network + "/done";
    const Person* user = _seal.ownerOfCookie(cookie);
    std::string result;
    // The first check that fails names the error, so a wrong app_id hides a missing cookie.
    if (ObjectUtil::text(values, "app_id") != APP_ID)
        result = "error=app_id";
    else if (ObjectUtil::text(values, "redirect_uri") != done)
        result = "error=redirect_uri";
    else if (!user)
        result = "error=access_denied";
    else if (name == "login")
        result = "access_token=" + _seal.accessToken(network, user->id);
    else
        result = ObjectUtil::text(values, "message").empty() ? "error=message" : "post_id=1";
    // A browser keeps what follows the "#" to itself, so the result can be read in the window but
    // isn't sent on to the server.
    return R"(<meta http-equiv="refresh" content="0; url=)" + done + "#" + result + "\">";
}

Json OtherNetworks::call(const std::string& network, const std::string& method, const Json& values) const {
    const Dialect* dialect = dialectOf(network);
    if (!dialect)
        return networkError("unknown network: " + network);
    const Person* user = _seal.ownerOfToken(network, ObjectUtil::text(values, "access_token"));
    if (!user)
        return networkError("wrong access_token");
    // The method stands both in the address and among the values, and the two have to agree; the
    // signature covers the second.
    if (ObjectUtil::text(values, "app_id") != APP_ID || ObjectUtil::text(values, "method") != method)
        return networkError("wrong app_id or method");
    if (dialect->secret &&
        ObjectUtil::text(values, "sig") != signatureOf(values, ObjectUtil::text(_settings, dialect->secret)))
        return networkError("wrong sig");

    if (method == dialect->userMethod)
        return {{"response", userRecord(*user, *dialect, _address)}};
    if (method == "friends.get" || method == "friends.getAppUsers") {
        Json friends = Json::array();
        // "friends.get" gives full records of everybody else, "friends.getAppUsers" only the ids
        // of those who play. The player is left out by comparing addresses, so the user has to
        // point into CAST itself.
        for (const Person& person : CAST) {
            if (&person != user && method == "friends.get")
                friends.push_back(userRecord(person, *dialect, _address));
            else if (&person != user && person.plays())
                friends.push_back(person.id);
        }
        return {{"response", friends}};
    }
    // The null test comes first, because a string must not be compared with a null pointer.
    const bool isMessage = dialect->messageMethod && method == dialect->messageMethod;
    if (!isMessage && !(network == "ok" && method == "share.addLink"))
        return networkError("unknown method: " + method);
    // Only a message needs a receiver; a shared link does with its text.
    if (isMessage && !findPerson(ObjectUtil::text(values, "uid")))
        return networkError("wrong uid");
    return ObjectUtil::text(values, "message").empty() ? networkError("no message") : Json{{"response", "1"}};
}

}
