// The players that the game server knows, each in a file of its own. A player's record has:
//
//     "save"     the sections that the game has too: "profile", "user_levels", "user_boosters", ...
//     "mail"     [{id, type, user_from, soc_request_id, back_reward, arrives, ends}]
//     "locks"    [{user_id, type, ends}]
//     "daily"    {day, opens}, "wheel" {rolls}, "chests" {location: opens}, "event" {level id: status}
//     "session"  a number; changing it makes the session's key invalid
//     "answers"  the latest ones, for requests that come again
//
// A guest's record has only the save, under the network "no" and the device's id.
#pragma once

#include "backstage/Cast.h"
#include "platform/basics/Json.h"

#include <map>
#include <nlohmann/json.hpp>

class Folder;

namespace backstage {

class Players {
public:
    Players(Folder& folder, const Folder& content);

    // Made anew for an unknown player. A member of the cast begins with the wins that led to their level.
    Json record(const std::string& id, const std::string& network = "fb");
    bool store(const Json& record, const std::string& id, const std::string& network = "fb");
    void change(const std::string& id, const std::function<void(Json& record)>& change,
                const std::string& network = "fb");

    // The records {level, score, stars} of all levels before this one. Each player has scores of their own.
    Json winsBefore(int level, const std::string& id = PLAYER);

    const Json& settings() const { return _settings; } // of the game's build
    const Json& config(const std::string& section);    // of the game's default configuration
    void changeConfig(const std::string& section, Json value);

private:
    Json newRecord(const std::string& id, const std::string& network);

    Folder& _folder;
    const Folder& _content;
    Json _settings, _configs = Json::object();
    std::map<int, std::vector<int>> _scoreTargets; // by level
};

}
