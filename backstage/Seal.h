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

private:
    std::string _secret;
};

}
