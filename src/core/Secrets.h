// What must not be read in a log: keys, tokens, passwords and the ids of people and devices.
#pragma once

#include <nlohmann/json_fwd.hpp>
#include <string>
#include <string_view>

namespace secrets {

// Whether a value of this name is one to hide: "access_token", "userID", "api_key".
bool isSecret(std::string_view name);

// The same data, with "***" in place of every secret value.
nlohmann::json masked(const nlohmann::json& data);

// The same address, with "***" in place of every secret parameter.
std::string maskedUrl(std::string_view url);

}
