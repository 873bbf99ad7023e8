/*
 * Flattens an event's fields into pairs of name and text and logs them through the phone's
 * Facebook bridge.
 */
#include "statistics/FacebookStatService.h"

#include "core/utils/ObjectUtil.h"
#include "platform/machine/Machine.h"

#include <nlohmann/json.hpp>

void FacebookStatService::track(const std::string& event, const Json& fields) {
    HttpValues values;
    for (const auto& [name, value] : fields.items())
        values.emplace_back(name, ObjectUtil::toText(value));
    Machine::current().phone.services.facebook->logEvent(event, values);
}
