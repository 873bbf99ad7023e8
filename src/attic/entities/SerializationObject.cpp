/*
 * Moves values between a JSON record and the members of an object through a table of keys.
 * property() stores a getter and a setter for a key, and hooks may be added beside them. modify()
 * walks the members of the record and looks each one up in the table, while serialize() walks the
 * names it is given. Both pass over keys that the table doesn't have.
 */
#include "attic/entities/SerializationObject.h"

#include <cmath>
#include <nlohmann/json.hpp>

// Decides what serialize() writes. NaN is dropped along with 0, but an empty array or object
// counts as true and is written.
static bool countsAsTrue(const Json& value) {
    if (value.is_number())
        return value != 0 && !std::isnan(value.get<double>());
    return !value.is_null() && value != false && value != "";
}

template <class Value> void SerializationObject::property(const std::string& key, Value& member) {
    _keys[key].get = [&member] { return Json(member); };
    _keys[key].assign = [key, &member](const JsonReader& record) {
        // Limited while still a double, because casting a value outside the range of int is
        // undefined: 3000000000 becomes 2147483647. A fraction is cut, so 2.7 becomes 2.
        if constexpr (std::is_same_v<Value, int>)
            member = static_cast<int>(std::clamp<double>(record.number(key, 0), INT32_MIN, INT32_MAX));
        else if constexpr (std::is_same_v<Value, double>)
            member = record.number(key, 0);
        else if constexpr (std::is_same_v<Value, bool>)
            member = record.flag(key, false);
        else
            member = record.text(key, "");
    };
}

// The template's body is visible in this file alone, so a member of another type needs its own
// line here to link.
template void SerializationObject::property(const std::string&, int&);
template void SerializationObject::property(const std::string&, double&);
template void SerializationObject::property(const std::string&, bool&);
template void SerializationObject::property(const std::string&, std::string&);

std::vector<std::string> SerializationObject::modify(const JsonReader& data) {
    if (data.json().is_null())
        return {};
    // The record may be the very one that was kept.
    const auto previous = std::exchange(_baseData, std::make_shared<Json>(data.json()));
    if (_isManualParse) {
        modifyInternal(data);
        return {};
    }
    std::vector<std::string> applied;
    modifyInternalBefore(data);
    // Keys absent from the record aren't visited, so their members keep their values.
    for (const auto& [name, value] : data.members())
        if (apply(data, name, value))
            applied.push_back(name);
    modifyInternalAfter(data);
    return applied;
}

bool SerializationObject::apply(const JsonReader& data, const std::string& name, const JsonReader& value) {
    const auto key = _keys.find(name);
    if (key == _keys.end())
        return false;
    // A hook gets just the value, whereas a setter gets the whole record and finds its key there
    // itself.
    if (key->second.deserialize)
        key->second.deserialize(value);
    else if (key->second.assign && !_skipList.contains(name))
        key->second.assign(data);
    else
        return false;
    return true;
}

Json SerializationObject::serialize(const std::vector<std::string>& names) const {
    Json record = Json::object();
    for (const std::string& name : names) {
        const auto key = _keys.find(name);
        if (key == _keys.end())
            continue;
        // A key with nothing but a reading hook has no writer at all. It yields null and is left
        // out.
        const Writer& write = key->second.serialize ? key->second.serialize : key->second.get;
        if (Json value = write ? write() : Json(); countsAsTrue(value))
            record[name] = std::move(value);
    }
    return record;
}
