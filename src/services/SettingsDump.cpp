/*
 * Turns the settings and the offline saves into a text short enough for the log. getSODump() takes
 * each record, masks its secrets and lets simplify() shorten the copy; empty records are left out.
 */
#include "services/SettingsDump.h"

#include "core/Secrets.h"
#include "core/utils/StringUtil.h"
#include "platform/machine/Machine.h"
#include "server/OfflineGameModel.h"

#include <nlohmann/json.hpp>

#include <algorithm>

// The keys of a record in the order of their numbers; none unless all of them are whole numbers.
static std::vector<std::string> numberedKeys(const Json& record) {
    std::vector<std::string> keys;
    for (const auto& [key, value] : record.items()) {
        if (key.empty() || key.find_first_not_of("0123456789") != key.npos)
            return {};
        keys.push_back(key);
    }
    // The keys come in the order of text, as 1, 10, 2. Sorting by length alone gives 1, 2, 10,
    // because the stable sort keeps the order among equally long ones.
    std::ranges::stable_sort(keys, {}, &std::string::size);
    return keys;
}

void ServerJSONResponceTracer::simplify(Json& data, const std::string& label) {
    constexpr size_t SHORT = 3;
    if (!data.is_structured())
        return;
    for (auto& [key, value] : data.items()) {
        if (key == "level_resources" || key == "podium")
            value = ".../" + std::to_string(toText(value).size()) + " chars/...";
        else
            simplify(value, StringUtil::upperCase(key));
    }
    // The children are shortened by now; up to three entries stay whole.
    if (data.size() <= SHORT)
        return;
    // Of ten entries labelled "LEVELS", the first two, "...(LEVELSx10)..." and the last remain. A
    // record with other than numbered keys keeps all its entries, since each name may matter.
    const std::string gap = "...(" + label + "x" + std::to_string(data.size()) + ")...";
    if (data.is_array())
        data = Json::array({data[0], data[1], gap, data.back()});
    else if (const auto keys = numberedKeys(data); !keys.empty())
        data = {{keys[0], data[keys[0]]},
                {keys[1], data[keys[1]]},
                {"_etc_", gap},
                {keys.back(), data[keys.back()]}};
}

std::string getSODump(OfflineGameModel& saves) {
    std::string text = "~~~~~~~~~~ SO DUMP ~~~~~~~~~~\n";
    auto add = [&](const std::string& name, const Json& data) {
        if (data.empty())
            return;
        // simplify() changes what it is given, so it works on the masked copy and the save stays
        // as it is.
        Json copy = secrets::masked(data);
        ServerJSONResponceTracer::simplify(copy);
        text += "=== " + name + " ===\n" + toText(copy) + "\n";
    };
    add("uinfo", Machine::current().store.group("uinfo").all());
    // Each network has a save of its own, so all are shown and not just that of the present
    // player.
    for (const std::string network : {"no", "vk", "fb", "ok", "mm"})
        add("offline/" + network, saves.loadSave(network));
    return text;
}
