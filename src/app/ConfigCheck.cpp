/*
 * Judges the shape of a configuration and puts the outcome into one line. The root must be an
 * object before anything inside it can be looked up; the later checks all report to one reader,
 * whose problem is the result.
 */
#include "app/ConfigCheck.h"

#include "core/utils/FileUtil.h"
#include "platform/machine/Files.h"

#include <nlohmann/json.hpp>

static bool isStorageFolder(const Json& value) {
    if (!value.is_string())
        return false;
    std::string_view path = value.get_ref<const std::string&>();
    if (path.starts_with(FileUtil::APP_STORAGE_URL_PREFIX))
        path.remove_prefix(FileUtil::APP_STORAGE_URL_PREFIX.size());
    // An empty path, or the bare storage prefix, passes. Any other needs its final slash, so
    // "assets" fails.
    return path.empty() || (path.ends_with('/') && !insideName(path).value_or("").empty());
}

std::string findConfigProblem(const Json& config) {
    if (!config.is_object())
        return "the configuration: expected an object";
    const JsonReader reader(config, "the configuration");
    if (config.value("result", Json()) == "error")
        reader.refuse("result", "anything but \"error\"");
    // A missing list becomes null here, which is no string, so it is refused as well.
    if (const Json languages = config.value("lang_list", Json()); !languages.is_string() || languages == "")
        reader.refuse("lang_list", "the codes of the languages");
    for (const char* folder : {"mobile_assets_dir_path", "mobile_language_dir"})
        if (reader.has(folder) && !isStorageFolder(config[folder]))
            reader.refuse(folder, "a folder in the storage, such as \"assets/\"");
    return reader.problem();
}
