// Signs what backstage hands out (tokens, session keys, receipts), so that it can tell them from forged ones.
#pragma once

#include "backstage/Cast.h"

#include <string>

class Folder;

namespace backstage {

class Seal {
public:
    // The secret is made at the first start and kept in the folder, where all windows find it.
    explicit Seal(Folder& folder);

    std::string sign(const std::string& text) const;

    std::string accessToken(const std::string& network, const std::string& id) const;
    const Person* ownerOfToken(const std::string& network, const std::string& token) const;

    // What the phone's web view sends. No page from elsewhere can make one up.
    std::string cookie(const std::string& id) const { return COOKIE + accessToken("browser", id); }
    const Person* ownerOfCookie(const std::string& cookie) const;

private:
    static constexpr const char* COOKIE = "user=";
    std::string _secret;
};

}
