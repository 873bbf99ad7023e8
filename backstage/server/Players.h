// The players that the game server knows, each in a file of its own. A player's record has:
//
//     "save"     the sections that the game has too: "profile", "user_levels", "user_boosters", ...
//     "mail"     [{id, type, user_from, soc_request_id, back_reward, arrives, ends}]
//     "locks"    [{user_id, type, ends}]
//     "daily"    {day, opens}, "wheel" {rolls}, "chests" {location: opens}, "event" {level id: status}
//     "session"  a number; another one ends the session
//
// A guest's record has only the save, under the network "no" and the device's id.
#pragma once

#include "backstage/Cast.h"
#include "platform/basics/Json.h"

#include <map>
#include <nlohmann/json.hpp>

class Folder;

namespace backstage {

// An empty object where the file is missing or holds no object.
Json readJsonFile(const Folder& folder, const std::string& name);

class Players {
public:
    Players(Folder& folder, const Folder& content);

    // One of the cast comes with the wins that led to their level.
    Json record(const std::string& id, const std::string& network = "fb");
    bool store(const Json& record, const std::string& id, const std::string& network = "fb");
    void change(const std::string& id, const std::function<void(Json& record)>& change,
                const std::string& network = "fb");

    // The records {level, score, stars} of all levels before this one. Each player has scores of their own.
    Json winsBefore(int level, const std::string& id = PLAYER);

    const Json& settings() const { return _settings; } // of the game's build
    const Json& config(const std::string& section);    // of the game's default configuration

private:
    Json newRecord(const std::string& id, const std::string& network);

    Folder& _folder;
    const Folder& _content;
    Json _settings, _configs = Json::object();
    std::map<int, std::vector<int>> _scoreTargets; // by level
};

}
