// Every answer that the game can give itself, for a guest or without a connection. Each is what the server
// would say, made from the save and changing it.
#pragma once

#include "server/offline/SaveEditor.h"

#include <functional>

namespace offline {

// {"data": {...}} or {"error": ...}; none for a method that only a server can answer. Lists among the
// parameters are JSON lists, and numbers may be texts.
std::optional<Json> answer(std::string_view method, const Json& parameters, SaveEditor& save);

// How the charges of skills change by a request that a server has heard, which need not repeat them; none
// where they don't. For use while the request and its answer are there.
std::function<void(SaveEditor& save)> chargesHeard(std::string_view method, const Json& parameters,
                                                   const Json& answer);

// What a player begins with.
Json newSave(int64_t now);

}
