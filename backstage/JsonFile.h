// How backstage reads its own files, each with one JSON object, and the game's content.
#pragma once

#include "platform/basics/Json.h"
#include "platform/machine/Files.h"

#include <nlohmann/json.hpp>

namespace backstage {

// An empty object where the file is missing or holds no object.
inline Json readJsonFile(const Folder& folder, const std::string& name) {
    const std::optional<Bytes> bytes = folder.read(name);
    const std::optional<Json> json = bytes ? parseJson(*bytes, name) : std::nullopt;
    return json && json->is_object() ? *json : Json::object();
}

// The content's folder for the devices that it was made for: "AND_HD".
inline std::string artFolder(const Folder& content) {
    for (const std::string& name : content.list("install/assets"))
        if (name.find('.') == name.npos)
            return name;
    return "";
}

}
