// What the player has typed after the program's name.
#pragma once

#include "backstage/Cast.h"
#include "platform/basics/Json.h"
#include "platform/display/Stage.h"

#include <filesystem>
#include <nlohmann/json.hpp>

struct Options {
    StageSetup stage;
    double seconds = 0;      // until the game ends by itself; 0 is never
    bool isLogShown = false; // all of it, not only what went wrong
    bool isAlone = false;
    std::string user = backstage::PLAYER;
    Json launchParameters = Json::object(); // what a phone would start the game with
    bool hasOwnServer() const { return launchParameters.contains("config_url"); } // that the player has named

    // One line that says what is wrong, or nothing. The built content tells which levels there are.
    std::string read(const std::vector<std::string>& words, const std::filesystem::path& content);

private:
    std::string readValue(const std::string& option, const std::string& value);
};
