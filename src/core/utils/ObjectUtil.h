// Plain data whose shape nobody guarantees, such as the configuration that a server sends. Wherever a whole
// document is read at once, JsonReader says better what is wrong with it.
#pragma once

#include "platform/basics/Json.h"

#include <initializer_list>
#include <typeinfo>

namespace ObjectUtil {

// Null where a level is missing.
const Json& getValueByKeys(const Json& value, std::initializer_list<std::string_view> keys);

int toInteger(const Json& value);                       // 0 for what is no number
bool isTrue(const Json& value);                         // all but null, false, 0 and ""
std::string toText(const Json& value);                  // "" for null; lists and objects as JSON
bool empty(const Json& value);                          // null, "", [] and {}
std::string treatClassName(const std::type_info& type); // without its namespaces
// For a log line: with a maximum, the middle of a long text is left out.
std::string stringify(const Json& value, int maximum = -1);

// What a record says under this key.
const Json& valueOf(const Json& record, std::string_view key);
int integer(const Json& record, std::string_view key);
std::string text(const Json& record, std::string_view key);

}
