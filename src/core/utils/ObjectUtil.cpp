/*
 * Reads loosely shaped JSON without failing. valueOf, integer and text all go through
 * getValueByKeys, which answers null for whatever is missing; toInteger and toText then make 0 or
 * "" of that null. The references it returns point into the caller's value, which must therefore
 * outlive them.
 */
#include "core/utils/ObjectUtil.h"

#include "core/utils/StringUtil.h"
#include "platform/basics/Demangle.h"

#include <nlohmann/json.hpp>

namespace ObjectUtil {

const Json& getValueByKeys(const Json& value, std::initializer_list<std::string_view> keys) {
    // Static, because a reference to it leaves the function.
    static const Json NONE;
    const Json* place = &value;
    for (std::string_view key : keys) {
        // What is no object has no keys, so its end stands for "not found". Without any keys the
        // value itself is returned.
        auto found = place->is_object() ? place->find(key) : place->end();
        if (found == place->end())
            return NONE;
        place = &*found;
    }
    return *place;
}

// A text that only begins like a number, such as "7f3a", is none.
static double numberIn(const std::string& text) {
    char* end = nullptr;
    const double number = std::strtod(text.c_str(), &end);
    // Only blanks may follow the number: "12 " is 12, but "7f3a" leaves "f3a" and becomes 0.
    return std::string_view(end).find_first_not_of(" \t\r\n") == std::string_view::npos ? number : 0;
}

int toInteger(const Json& value) {
    double number = value.is_number()    ? value.get<double>()
                    : value.is_boolean() ? value.get<bool>()
                    : value.is_string()  ? numberIn(value.get_ref<const std::string&>())
                                         : 0;
    // The check comes before the cast, which is undefined for numbers out of range. Those become
    // 0, and so does NaN, as it fails every comparison. Fractions are cut off: 3.9 is 3 and -3.9
    // is -3.
    return std::abs(number) <= std::numeric_limits<int>::max() ? static_cast<int>(number) : 0;
}

bool isTrue(const Json& value) {
    if (value.is_string())
        return !value.get_ref<const std::string&>().empty();
    // Lists and objects count as true even when they have nothing in them, unlike in empty. The
    // text "0" is true as well.
    return value.is_structured() || (!value.is_null() && value != 0 && value != false);
}

std::string toText(const Json& value) {
    // The leading colons pick the global toText; without them this function would call itself
    // without end.
    return value.is_null() ? "" : value.is_string() ? value.get<std::string>() : ::toText(value);
}

bool empty(const Json& value) {
    // The library's own empty is false for every string, so "" needs its own comparison.
    return value.empty() || value == "";
}

std::string treatClassName(const std::type_info& type) {
    const std::string name = demangled(type.name());
    // Without a colon rfind gives npos, and npos + 1 wraps to 0, which keeps the whole name.
    return name.substr(name.rfind(':') + 1);
}

std::string stringify(const Json& value, int maximum) {
    const std::string text = ::toText(value);
    return maximum < 0 ? text : StringUtil::limitDebugString(text, static_cast<size_t>(maximum));
}

const Json& valueOf(const Json& record, std::string_view key) {
    return getValueByKeys(record, {key});
}

int integer(const Json& record, std::string_view key) {
    return toInteger(valueOf(record, key));
}

std::string text(const Json& record, std::string_view key) {
    return toText(valueOf(record, key));
}

}
