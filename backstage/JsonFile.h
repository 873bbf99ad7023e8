// Backstage keeps everything it knows in small files with one JSON object each.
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

}
