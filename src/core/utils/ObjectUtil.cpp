#include "core/utils/ObjectUtil.h"

#include "core/utils/StringUtil.h"

#include <nlohmann/json.hpp>

namespace ObjectUtil {

const Json& getValueByKeys(const Json& value, std::initializer_list<std::string_view> keys) {
    static const Json NONE;
    const Json* place = &value;
    for (std::string_view key : keys) {
        auto found = place->is_object() ? place->find(key) : place->end();
        if (found == place->end())
            return NONE;
        place = &*found;
    }
    return *place;
}

int toInteger(const Json& value) {
    double number = value.is_number()    ? value.get<double>()
                    : value.is_boolean() ? value.get<bool>()
                    : value.is_string()  ? std::strtod(value.get_ref<const std::string&>().c_str(), nullptr)
                                         : 0;
    return std::abs(number) <= std::numeric_limits<int>::max() ? static_cast<int>(number) : 0;
}

bool isTrue(const Json& value) {
    if (value.is_string())
        return !value.get_ref<const std::string&>().empty();
    return value.is_structured() || (!value.is_null() && value != 0 && value != false);
}

std::string toText(const Json& value) {
    return value.is_null() ? "" : value.is_string() ? value.get<std::string>() : ::toText(value);
}

bool empty(const Json& value) {
    return value.empty() || value == "";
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
