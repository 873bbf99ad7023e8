// Reads single values of a level file and refuses the level, with the place of the culprit, where one is
// wrong.
#pragma once

#include <limits>
#include <nlohmann/json.hpp>
#include <string>
#include <string_view>
#include <vector>

class LevelValues {
public:
    using Json = nlohmann::json;

    LevelValues(const Json& level, int id) : _level(level), _id(id) {}

    // `place` is any part of the level; `key` the name in it that is wrong.
    [[noreturn]] void refuse(const Json& place, std::string_view key, std::string_view reason) const;

    // Missing values and null count as absent. Fractions are cut.
    static const Json* find(const Json& object, const char* key);
    int whole(const Json& value, int low = std::numeric_limits<int>::min(),
              int high = std::numeric_limits<int>::max()) const;
    int integer(const Json& object, const char* key, int fallback, int low = std::numeric_limits<int>::min(),
                int high = std::numeric_limits<int>::max()) const;
    bool flag(const Json& object, const char* key, bool fallback) const;
    std::string text(const Json& object, const char* key) const;
    // An absent list is empty.
    const Json& list(const Json& object, const char* key) const;
    const Json& object(const Json& object, const char* key) const;
    std::vector<int> integers(const Json& object, const char* key) const;
    std::vector<double> weights(const Json& list) const;

private:
    const Json& _level;
    int _id;
};
