// Every answer that the game can give itself, for a guest or without a connection. Each is what the server
// would say, made from the save and changing it.
#pragma once

#include "server/offline/SaveEditor.h"

namespace offline {

// {"data": {...}} or {"error": ...}; none for a method that only a server can answer. Lists among the
// parameters are JSON lists, and numbers may be texts.
std::optional<Json> answer(std::string_view method, const Json& parameters, SaveEditor& save);

// A method that is called "get..." changes nothing, here or on a server.
bool onlyReads(std::string_view method);

// Does to the save what a server has done that answers with `data`. It need not tell what follows from the
// request and from the prizes that it names.
void carryOut(std::string_view method, const Json& parameters, const Json& data, SaveEditor& save);

// What a player begins with.
Json newSave(int64_t now);

}
