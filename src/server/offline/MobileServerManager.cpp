#include "server/offline/MobileServerManager.h"

#include "core/Log.h"
#include "server/offline/Answers.h"

#include <nlohmann/json.hpp>

void MobileServerManager::answerOffline(std::string method, Emulation emulation) {
    _emulations[std::move(method)] = std::move(emulation);
}

Json MobileServerManager::emulate(const std::string& method, const Json& parameters, SaveEditor& save) {
    const auto found = _emulations.find(method);
    std::optional<Json> response = found != _emulations.end() ? found->second(parameters, save.sections())
                                                              : offline::answer(method, parameters, save);
    if (!response) {
        Log::log(LOG, this, "nothing answers offline to", method);
        return {{"error", "Server Response Empty"}};
    }
    if (const auto data = response->find("data"); data != response->end()) {
        data->update({{"_emulated_", true}, {"is_int", config().isInternational ? 1 : 0}});
        if (data->contains("time"))
            (*data)["time"] = save.now(); // the save only knows that of the last real answer
    }
    return *std::move(response);
}
