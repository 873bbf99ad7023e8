/*
 * Decides by name which values are secret and replaces them in copies of JSON data and of URLs.
 * Both maskers ask `isSecret`, so a word added to its tables takes effect in both. The input is
 * left unchanged.
 */
#include "core/Secrets.h"

#include <nlohmann/json.hpp>

#include <algorithm>

namespace secrets {

namespace {

constexpr const char* MASK = "***";

// Matched anywhere in the reduced name, so "access_token" is caught by "token". Entries must be
// lower-case letters and digits only, since the name is reduced to these before it is compared.
constexpr std::string_view SECRET_WORDS[] = {
    "token",    "secret",        "password", "passwd",     "signature", "session",
    "authkey",  "apikey",        "appkey",   "privatekey", "publickey", "userid",
    "socialid", "deviceid",      "playerid", "viewerid",   "networkid", "facebookid",
    "udid",     "advertisingid", "email",    "userto",     "userfrom",  "friendslist",
};
// These must equal the whole reduced name. Matched as parts, "sign" would also hide "design" and
// "key" would hide "monkey".
constexpr std::string_view SECRET_NAMES[] = {"key",       "sig",    "sign",  "uid", "login",
                                             "character", "tovuid", "advid", "gsid"};

}

bool isSecret(std::string_view name) {
    // "userID", "user_id" and "user-id" are one name.
    std::string plain;
    for (char letter : name)
        if (std::isalnum(static_cast<unsigned char>(letter)))
            plain += static_cast<char>(std::tolower(static_cast<unsigned char>(letter)));
    return std::find(std::begin(SECRET_NAMES), std::end(SECRET_NAMES), plain) != std::end(SECRET_NAMES) ||
           std::any_of(std::begin(SECRET_WORDS), std::end(SECRET_WORDS),
                       [&](std::string_view word) { return plain.find(word) != std::string::npos; });
}

nlohmann::json masked(const nlohmann::json& data) {
    if (!data.is_structured())
        return data;
    nlohmann::json result = data;
    for (auto& [key, value] : result.items()) {
        // Null and booleans stay readable even under a secret name. An object or array under such
        // a name is replaced whole, without a look inside.
        bool hidden = data.is_object() && isSecret(key) && !value.is_null() && !value.is_boolean();
        // The recursion reaches secrets inside nested objects and arrays; it ends at plain values,
        // which are returned as they are.
        value = hidden ? nlohmann::json(MASK) : masked(value);
    }
    return result;
}

std::string maskedUrl(std::string_view url) {
    size_t query = url.find('?');
    if (query == std::string_view::npos)
        return std::string(url);
    std::string result(url.substr(0, query + 1));
    for (size_t start = query + 1; start < url.size();) {
        // `min` turns "not found" into the end of the text, so the last pair needs no "&" behind
        // it.
        size_t end = std::min(url.find('&', start), url.size());
        std::string_view pair = url.substr(start, end - start);
        size_t equals = pair.find('=');
        // A part without "=" is kept as it is. "a?uid=5&x=1&b" becomes "a?uid=***&x=1&b".
        bool hidden = equals != std::string_view::npos && isSecret(pair.substr(0, equals));
        result += hidden ? std::string(pair.substr(0, equals + 1)) + MASK : std::string(pair);
        if (end < url.size())
            result += '&';
        start = end + 1;
    }
    return result;
}

}
