/*
 * Reads single values out of a level's json, converting loosely written ones and checking them
 * against limits. The readers look a key up with find, which treats null as missing, and then
 * return the converted value or a fallback. A value of the wrong kind or size ends in refuse,
 * which works out where it lies in the level and throws a LevelError with that path.
 */
#include "match3/board/LevelValues.h"

#include "match3/board/FieldEditorVO.h"

#include <charconv>
#include <cmath>

using Json = nlohmann::json;

// The names and places that lead to a part of the level; false where it is none.
static bool findPath(const Json& from, const Json& part, std::string& path, int depth = 10) {
    // Parts are compared by address, not by content, since equal values may occur in many places.
    // A copy of a value would not be found.
    if (&from == &part)
        return true;
    if (depth == 0)
        return false;
    const size_t length = path.size();
    for (const auto& [key, value] : from.items()) {
        if (!value.is_structured() && &value != &part)
            continue;
        // Names are joined by dots and indexes put in brackets, as in "boss.skillInfo.cells[2]".
        path += from.is_array() ? "[" + key + "]" : (path.empty() ? "" : ".") + key;
        if (findPath(value, part, path, depth - 1))
            return true;
        // Takes back the step that led nowhere. If the part is not found at all, the path ends as
        // it began.
        path.resize(length);
    }
    return false;
}

void LevelValues::refuse(const Json& place, std::string_view key, std::string_view reason) const {
    std::string path;
    // The search runs only once something has failed, so good levels do not pay for it. The key is
    // added separately because a missing value has no address to look for.
    findPath(_level, place, path);
    if (!key.empty())
        path += (path.empty() ? "" : ".") + std::string(key);
    throw LevelError(_id, path, reason);
}

const Json* LevelValues::find(const Json& object, const char* key) {
    // Something that is not an object has no keys, so callers get their fallback instead of an
    // error.
    if (!object.is_object())
        return nullptr;
    const auto found = object.find(key);
    return found == object.end() || found->is_null() ? nullptr : &*found;
}

int LevelValues::whole(const Json& value, int low, int high) const {
    // NaN fails both comparisons below, so whatever sets no number is refused.
    double number = std::nan("");
    if (value.is_number()) {
        // Fractions are cut off: 3.7 becomes 3.
        number = std::trunc(value.get<double>());
    } else if (value.is_boolean()) {
        number = value.get<bool>();
    } else if (value.is_string()) {
        const std::string& text = value.get_ref<const std::string&>();
        int parsed = 0;
        const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), parsed);
        // The text must be a number to its last character: "12" is read, "12a" and "1.5" are
        // refused.
        if (error == std::errc() && end == text.data() + text.size())
            number = parsed;
    }
    // The limits are tested on the double, since converting one that does not fit an int is
    // undefined.
    if (number >= low && number <= high)
        return static_cast<int>(number);
    std::string reason = "expected a whole number";
    if (low != std::numeric_limits<int>::min())
        reason += " of at least " + std::to_string(low);
    if (high != std::numeric_limits<int>::max())
        reason += " and at most " + std::to_string(high);
    refuse(value, "", reason);
}

int LevelValues::integer(const Json& object, const char* key, int fallback, int low, int high) const {
    const Json* value = find(object, key);
    // The fallback is returned without a check, so it may lie outside the limits, as a -1 for "not
    // given" can.
    return value ? whole(*value, low, high) : fallback;
}

bool LevelValues::flag(const Json& object, const char* key, bool fallback) const {
    const Json* value = find(object, key);
    if (!value)
        return fallback;
    // Numbers and numeric texts count as true unless they are 0.
    return value->is_boolean() ? value->get<bool>() : whole(*value) != 0;
}

std::string LevelValues::text(const Json& object, const char* key) const {
    const Json* value = find(object, key);
    if (!value)
        return {};
    if (!value->is_string())
        refuse(*value, "", "expected a text");
    return value->get<std::string>();
}

const Json& LevelValues::list(const Json& object, const char* key) const {
    // The empty list is static because a reference is returned, which must stay valid after the
    // call. Callers can loop over a missing list without a test.
    static const Json none = Json::array();
    const Json* value = find(object, key);
    if (value && !value->is_array())
        refuse(*value, "", "expected a list");
    return value ? *value : none;
}

const Json& LevelValues::object(const Json& object, const char* key) const {
    static const Json none = Json::object();
    const Json* value = find(object, key);
    if (value && !value->is_object())
        refuse(*value, "", "expected an object");
    return value ? *value : none;
}

std::vector<int> LevelValues::integers(const Json& object, const char* key) const {
    std::vector<int> values;
    for (const Json& value : list(object, key))
        values.push_back(whole(value));
    return values;
}

std::vector<double> LevelValues::weights(const Json& list) const {
    if (!list.is_array())
        refuse(list, "", "expected a list of numbers");
    std::vector<double> weights;
    for (const Json& value : list) {
        // Stricter than whole: a number written as a text is refused here. Negative numbers pass,
        // and readChances counts only those above 0.
        if (!value.is_number())
            refuse(value, "", "expected a number");
        weights.push_back(value.get<double>());
    }
    return weights;
}
