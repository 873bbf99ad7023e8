// The servers of offers and of banners. They advertise a game that doesn't exist, so whoever accepts its
// offer has earned the prize by the next start. That game then asks for a level of this one in return.
#pragma once

#include "platform/basics/Json.h"

class Folder;

namespace backstage {

// The call is "banner", "get/APP", "accept/APP" or "mob/complete/APP".
Json otherGames(const std::string& call, const Json& values, const std::string& address,
                const Folder& content, Folder& folder);

}
