/*
 * Searches and reshapes JSON lists whose form nobody has checked. lengthOf turns whatever is not
 * an array into an empty list, so the loops find nothing there. Lookups by property return a copy
 * of the item, or null without a match; removeItemByProperty alone changes the list it is given.
 */
#include "core/utils/ArrayUtil.h"

#include "core/utils/ObjectUtil.h"

#include <nlohmann/json.hpp>

static int lengthOf(const Json& list) {
    return list.is_array() ? static_cast<int>(list.size()) : 0;
}

static bool hasValue(const Json& item, std::string_view property, const Json& value, bool isStrict) {
    // Without the contains test a search for null would also match items that lack the property,
    // as valueOf gives null for them.
    return item.contains(property) &&
           ObjectUtil::isEqual(ObjectUtil::valueOf(item, property), value, isStrict);
}

int ArrayUtil::getNearestNullIndex(const Json& list, int start) {
    start = std::max(start, 0);
    // A start behind the end is itself a free place, so an empty list gives 0 for a start of 0.
    if (list.is_array() && start >= lengthOf(list))
        return start;
    // At equal distance the later place wins: from 1 in [null, 5, null] the answer is 2, not 0.
    for (int distance = 0; distance < lengthOf(list); ++distance)
        for (int index : {start + distance, start - distance})
            if (index >= 0 && index < lengthOf(list) && list[index].is_null())
                return index;
    return -1;
}

Json ArrayUtil::getItemByProperty(const Json& list, std::string_view property, const Json& value) {
    for (int index = 0; index < lengthOf(list); ++index)
        if (hasValue(list[index], property, value, false))
            return list[index];
    return nullptr;
}

Json ArrayUtil::removeItemByProperty(Json& list, std::string_view property, const Json& value,
                                     bool isStrict) {
    // Searches from the end, so of several matches only the last one goes.
    for (int index = lengthOf(list) - 1; index >= 0; --index) {
        if (!hasValue(list[index], property, value, isStrict))
            continue;
        Json item = std::move(list[index]);
        list.erase(static_cast<size_t>(index));
        return item;
    }
    return nullptr;
}

Json ArrayUtil::getSubArrayByProperty(const Json& list, std::string_view property) {
    Json values = Json::array();
    for (int index = 0; index < lengthOf(list) && !property.empty(); ++index)
        values.push_back(ObjectUtil::valueOf(list[index], property));
    return values;
}

Json ArrayUtil::toArray(const Json& value) {
    if (!ObjectUtil::isTrue(value))
        return nullptr;
    // An object gives its values without their keys.
    return value.is_structured() ? Json::array_t(value.begin(), value.end()) : Json::array_t();
}
