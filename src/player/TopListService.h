// Asks for the best scores of the player and their friends in a level.
#pragma once

#include "platform/basics/Json.h"

#include <functional>
#include <memory>

namespace TopListService {

inline constexpr const char* LOG = "toplistservice";

// [{"user_id", "score"}], the best first. Called at once where it is known, and never where the server
// doesn't say.
using Callback = std::function<void(std::shared_ptr<const Json> levelTop)>;
void downloadLevelTop(int level, Callback callback);
// The same for whoever may be about to play the level. What is known for five minutes is asked for anew, and
// the callback comes again when the server has answered.
void refreshLevelTop(int level, Callback callback);
// Without asking: none where it is not known.
std::shared_ptr<const Json> knownLevelTop(int level);

}
