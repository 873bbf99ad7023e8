// The lands of the map, each with a run of levels, as "locations.json" lists them.
#pragma once

#include "platform/basics/Json.h"

#include <optional>
#include <string>
#include <vector>

struct LocationVO {
    int locId = 0; // counted from 1
    int from = 0, to = 0;
    int x = 0, y = 0; // where its map begins
    int id = 0;
    bool lock = false; // friends would have to unlock it
};

struct LocationList {
    std::vector<LocationVO> locations;
    int finalLevel = -1; // that the map offers

    // None, with the reason in `problem`, for a wrong list.
    static std::optional<LocationList> read(const Json& file, std::string& problem);
    // What a land's drawing and its pack are called, by its place in the list.
    static std::string packOf(int index) { return "Location" + std::to_string(index + 1); }
};
