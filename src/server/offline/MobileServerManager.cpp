/*
 * Answers a request from its parameters and the save, and marks the data of the answer as
 * emulated. A method that has no offline answer yields an object with "error" instead, without
 * that mark.
 */
#include "server/offline/MobileServerManager.h"

#include "core/Log.h"
#include "server/offline/Answers.h"

#include <nlohmann/json.hpp>

Json MobileServerManager::emulate(const std::string& method, const Json& parameters, SaveEditor& save) {
    std::optional<Json> response = offline::answer(method, parameters, save);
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
