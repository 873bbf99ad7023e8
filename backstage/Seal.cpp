/*
 * Derives every signature from one stored secret, so nothing handed out is listed anywhere: a
 * check computes the signature again and compares.
 */
#include "backstage/Seal.h"

#include "platform/basics/Codec.h"
#include "platform/machine/Files.h"

#include <cstring>
#include <random>

namespace backstage {

// A secret already in the folder is kept, because a new one would void all earlier tokens and
// receipts.
Seal::Seal(Folder& folder) : _secret(folder.readText("secret").value_or("")) {
    if (!_secret.empty())
        return;
    std::random_device chance;
    for (int part = 0; part < 8; ++part)
        _secret += std::to_string(chance());
    folder.write("secret", _secret);
    std::error_code ignored;
    std::filesystem::permissions(folder.root() / "secret",
                                 std::filesystem::perms::owner_read | std::filesystem::perms::owner_write,
                                 ignored);
}

std::string Seal::sign(const std::string& text) const {
    return sha1(_secret + sha1(_secret + text));
}

std::string Seal::accessToken(const std::string& network, const std::string& id) const {
    return sign("token;" + network + ";" + id);
}

// A hash can't be turned back into a name, so this signs each person's id in turn. A token for
// "fb" doesn't pass for "vk".
const Person* Seal::ownerOfToken(const std::string& network, const std::string& token) const {
    for (const Person& person : CAST)
        if (accessToken(network, person.id) == token)
            return &person;
    return nullptr;
}

const Person* Seal::ownerOfCookie(const std::string& cookie) const {
    return cookie.starts_with(COOKIE) ? ownerOfToken("browser", cookie.substr(std::strlen(COOKIE))) : nullptr;
}

}
