// The languages that the game comes with.
#pragma once

#include <fstream>
#include <nlohmann/json.hpp>
#include <sstream>
#include <string>
#include <vector>

// The path is relative, so the program has to start in the folder above `content`. A list of
// "en,de" gives "en" and "de".
inline std::vector<std::string> languagesOfTheGame() {
    std::ifstream file("content/embedded/config.json");
    std::stringstream list(nlohmann::json::parse(file).at("lang_list").get<std::string>());
    std::vector<std::string> codes;
    for (std::string code; std::getline(list, code, ',');)
        codes.push_back(code);
    return codes;
}
