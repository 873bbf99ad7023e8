// Keeps a secret, such as a login's token, unreadable in a file. A desktop has no key store that a game can
// count on, so the key is made from the ids of the machine and of its user and is written nowhere. That
// protects a backup or a copy of the file, but not from a program on this machine that may read the file.
#pragma once

#include <optional>
#include <string>
#include <string_view>

// As Base64. None when the cipher fails.
std::optional<std::string> sealSecret(std::string_view secret);
// None when it was sealed on another machine or for another user, or has been changed.
std::optional<std::string> unsealSecret(std::string_view sealed);
