// The servers of offers and of banners. They advertise a game that doesn't exist, so nobody ever earns their
// prize.
#pragma once

#include "platform/basics/Json.h"

namespace backstage {

// The call is "banner", "get/APP", "accept/APP" or "mob/complete/APP".
Json otherGames(const std::string& call, const Json& values, const std::string& address);

}
