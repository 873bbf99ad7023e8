// The game's own server manager. It answers as the server would, from the save on this device:
//
//     getController<MobileServerManager>()->answerOffline("heroes/get", [](const Json&, Json& save) {
//         return Json{{"data", {{"heroes", save["heroes"]}}}};
//     });
#pragma once

#include "server/GameServerManager.h"

class MobileServerManager : public GameServerManager {
public:
    static constexpr const char* LOG = "MobileServerManager";

    // {"data": {...}} or {"error": ...}. What is changed in the save is kept.
    using Emulation = std::function<Json(const Json& parameters, Json& save)>;

    explicit MobileServerManager(MobileConfigVO config);

    // Each feature brings its own methods. One that nobody brings is answered with an error.
    void answerOffline(std::string method, Emulation emulation);

protected:
    Json emulate(const std::string& method, const Json& parameters, Json& save) override;
    void countLives(Json& save) override;
    void onNewOfflineSaveCreated(Json& save) override;

private:
    std::map<std::string, Emulation, std::less<>> _emulations;
};
