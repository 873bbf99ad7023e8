// The link to the level editor, a program of its own on the same machine: a level that it sends takes the
// place of all others and starts at once.
//
//     editor: "roger"                  game: "hello"
//     editor: {"entities": ..., ...}   game: "ok"
#pragma once

#include "platform/machine/LocalConnection.h"

#include <nlohmann/json.hpp>

class SystemManager;

class LevelDesignerController {
public:
    static constexpr const char* LOG = "LevelDesignerController";
    static constexpr const char* FOLDER = "link"; // in the storage; the sockets of both programs lie there

    explicit LevelDesignerController(SystemManager& systemManager, const std::string& gameCode = "tovulor");

    void start(); // in a developer's build only
    void send(const Json& message);

private:
    void onIncomingData(const Json& message);
    bool takeLevel(Json record);
    void approachLevel();

    SystemManager& _systemManager;
    const std::string _name;
    LocalConnection _connection;
    bool _isListening = false;
    std::optional<Json> _nextLevel; // the latest one that was taken and hasn't started yet
    Listener _data, _status, _screenShown;
    bool _isScreenChanging = false;
};
